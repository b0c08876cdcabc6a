// Starts the game. Without a display, or with --demo, it plays by itself and leaves pictures.
#include <unistd.h>

#include <cstring>
#include <exception>

#include "engine/object/World.h"
#include "engine/platform/Build.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/play/Program.h"
#include "game/selfplay/SelfPlay.h"
#include "game/services/LocalPeer.h"
#include "game/services/ServiceCards.h"

namespace {
void Play(Program& program) {
  UsePlayersFolder();
  if (!Build::Flag("online")) UseLocalPeer();
  ShowServicesInWindow();
  World::LoadScene("Loding");
  while (program.Frame()) {
  }
}
}  // namespace

int main(int count, char** texts) {
  const bool demo = count > 1 && std::strcmp(texts[1], "--demo") == 0;
  try {
    SetLogLevel(Build::Flag("developer") ? LogLevel::Debug : LogLevel::Warn);
    Program program("Box Squad", demo ? Program::Sight::Memory : Program::Sight::Window);
    if (!program.IsInSight()) return PlayAlone(program, count > 2 ? texts[2] : "");
    Play(program);
  } catch (const std::exception& failure) {
    Error("main", "the game has to end: {}", failure.what());
    if (!demo) Program::TellPlayer(failure.what());
    return 1;
  }
  if (Requests().restart) execv("/proc/self/exe", texts);
  return 0;
}
