// Starts the game. Without a display, or with --demo, it plays by itself and leaves pictures.
#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string_view>

#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/platform/Build.h"
#include "engine/platform/DesktopWindow.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"
#include "engine/play/MessageBox.h"
#include "engine/play/Program.h"
#include "game/foundation/tables/ReadTables.h"
#include "game/menus/Activity.h"
#include "game/profile/DamagedSaves.h"
#include "game/rewards/PublicSettlement.h"
#include "game/selfplay/SelfPlay.h"
#include "game/services/LastWords.h"
#include "game/services/LocalPeer.h"
#include "game/services/NetworkCheck.h"
#include "game/services/SdkHolder.h"
#include "game/services/ServiceCards.h"

namespace {
constexpr const char* kTitle = "Box Squad";
constexpr const char* kHelp = R"(Box Squad: a squad of toys against tin zombies

  box-squad                  play
  box-squad --demo [FOLDER]  let the game play by itself and leave pictures in FOLDER
  box-squad --version

In the game: mouse, finger, arrow keys or gamepad walk, F11 fills the screen. Escape pauses a
battle; in the menu it asks whether to quit.
BOX_SQUAD_CONTENT names another folder with the game's content, BOX_SQUAD_BUILD a file with
settings that replace some of its build.json.
)";

// The next start finishes what a slow disk has not written by then.
constexpr std::chrono::milliseconds kTimeToSave{200};

// A launcher may have closed them. The display or a save would get such a number then, and the log
// with it.
void KeepPlaceForLog() {
  int file = 0;
  while (file >= 0 && file <= STDERR_FILENO) file = open("/dev/null", O_RDWR);
  if (file > STDERR_FILENO) close(file);
}

void LookForContent() {
  if (!std::filesystem::exists(ContentPath("build.json")))
    throw std::runtime_error("Box Squad does not find its content in " + ContentPath().string());
}

// With wrong ones nothing would be saved, or what was saved would be refused.
void LookForSettings() {
  const LogRecorder log;
  Build::Reset();
  if (const auto errors = log.Lines(); !errors.empty())
    throw CannotPlay("ContentDamaged", errors[0].source + ": " + errors[0].text);
  constexpr std::string_view text = "{}";
  if (DecipherSave(EncipherSave(text).value_or("")) != text)
    throw CannotPlay("ContentDamaged", "saveKey: it needs 32 characters, none of them a blank");
}

// Without one of these the window would stay empty for ever.
void LookForScenes() {
  for (const std::string scene : {"Scene/Loding", "UIPrefab/Title", "Scene/MainUIScene"})
    if (!HasTemplate(scene)) throw CannotPlay("ContentDamaged", ContentPath(scene + ".xml"));
}

void Play(Program& program, char** texts) {
  savesWait = false;
  const std::string damage = BringBackDamagedSaves();
  program.RememberWindow();  // reads the settings
  program.activity = ActivityOfGame;
  if (!Build::Flag("online")) UseLocalPeer();
  ShowServicesInWindow();
  World::LoadScene("Loding");
  while (program.Frame() && World::SceneName().empty()) {
  }
  if (!damage.empty()) TellInWindow(damage);
  whenSavesFail = [] { TellInWindow("CannotSave"); };
  program.whenLeft = SdkHolder::SendNews;
  program.whenBack = [] {
    if (NetworkCheck::_instance) NetworkCheck::_instance->LookAgain();
  };
  program.whenOver = [texts, &program] {
    PublicSettlement::SettleBeforeQuitting();
    program.Hide();
    SdkHolder::SendNewsAndWait();
    if (WaitUntilSaved(kTimeToSave)) LeavePlayersFolder();
    LeaveProgram(texts);
  };
  try {
    while (program.Frame()) {
    }
  } catch (const std::exception&) {  // a battle that it interrupts is paid as on any other way out
    PublicSettlement::SettleBeforeQuitting();
    WaitUntilSaved(kTimeToSave);
    throw;
  }
  program.Close();
}
}  // namespace

int main(int count, char** texts) {
  KeepPlaceForLog();
  const std::string_view wish = count > 1 ? texts[1] : "";
  const bool demo = wish == "--demo";
  if (!wish.empty() && !demo && wish != "--version") {
    const bool asked = wish == "--help" || wish == "-h";
    fmt::print(asked ? stdout : stderr, "{}", kHelp);
    return asked ? 0 : 2;
  }
  IntroduceProgram(kTitle);
  try {
    LookForContent();
    if (wish == "--version") {
      fmt::print("Box Squad {}\n", Build::Text("version"));
      return 0;
    }
    LookForSettings();
    std::signal(SIGPIPE, SIG_IGN);  // nobody has to read the log
    SetLogLevel(Build::Flag("developer") ? LogLevel::Debug : LogLevel::Warn);
    // Who double-clicks starts two: the second shows him the first, and opens no window.
    if (!demo && Program::HasDisplay() && !UsePlayersFolder(RaiseWindowOf)) return 0;
    ReadTables();
    LookForScenes();
    Program program(kTitle, demo ? Program::Sight::Memory : Program::Sight::Window);
    if (!program.IsInSight()) {
      LeavePlayersFolder();
      return PlayAlone(program, count > 2 ? texts[2] : "");
    }
    Play(program, texts);
  } catch (const std::exception& failure) {
    Error("main", "the game has to end: {}", failure.what());
    if (!demo) ShowMessage(kTitle, LastWords(failure));
    return 1;
  }
}
