#include "game/selfplay/SelfPlay.h"

#include <fmt/format.h>

#include <chrono>
#include <filesystem>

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
    fmt::print("{:6.1f} s  {:<24} {}\n", Time::unscaledNow, station, saved ? file : "(no picture)");
    std::fflush(stdout);
  }

 private:
  Program& program_;
  fs::path folder_;
  int stations_ = 0;
};

}  // namespace

int PlayAlone(Program& program, const std::string& wanted) {
  const fs::path folder =
      wanted.empty() ? fs::temp_directory_path() / "box-squad-pictures" : fs::path(wanted);
  fmt::print("No window: the game plays by itself and leaves its pictures in {}\n",
             folder.string());
  fs::create_directories(folder);
  trial::NewPlayer();
  LogRecorder log;
  Tour tour(program, folder);
  const Newcomer player{[&](const std::string& station) { tour.Arrive(station); }};
  const bool played = player.PlayFirstEvening() && player.LeaveAndComeBack();
  const int errors = log.Count("", LogLevel::Error);
  if (played && errors == 0)
    fmt::print("All went well\n");
  else
    fmt::print("{} errors: see above\n", errors);
  return played && errors == 0 ? 0 : 1;
}
