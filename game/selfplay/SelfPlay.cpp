#include "game/selfplay/SelfPlay.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/play/Program.h"
#include "engine/time/Time.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"

namespace {
namespace fs = std::filesystem;

class Tour {
 public:
  Tour(Program& program, fs::path folder) : program_(program), folder_(std::move(folder)) {}

  void Arrive(const std::string& station) {
    const std::string file = fmt::format("{:02}-{}.png", ++stations_, station);
    program_.Draw();
    const bool saved = program_.SavePicture((folder_ / file).string());
    if (!saved) missing_++;
    fmt::print("{:6.1f} s  {:<24} {}\n", Time::unscaledNow, station, saved ? file : "(no picture)");
    std::fflush(stdout);
  }
  int MissingPictures() const { return missing_; }

 private:
  Program& program_;
  fs::path folder_;
  int stations_ = 0, missing_ = 0;
};
}  // namespace

int PlayAlone(Program& program, const std::string& wanted) {
  const fs::path folder =
      wanted.empty() ? MakeTemporaryFolder(fs::temp_directory_path() / "box-squad-pictures")
                     : fs::path(wanted);
  fmt::print("No window: the game plays by itself and leaves its pictures in {}\n",
             folder.string());
  fs::create_directories(folder);
  trial::NewPlayer();
  LogRecorder log;
  Tour tour(program, folder);
  const Newcomer player{[&](const std::string& station) { tour.Arrive(station); }};
  const bool played = player.PlayFirstEvening() && player.LeaveAndComeBack();
  const int errors = log.Count("", LogLevel::Error), missing = tour.MissingPictures();
  const bool well = played && errors == 0 && missing == 0;
  if (well)
    fmt::print("All went well\n");
  else
    fmt::print("{}, {} errors, {} pictures missing: see above\n",
               played ? "Played to the end" : "Got stuck", errors, missing);
  return well ? 0 : 1;
}
