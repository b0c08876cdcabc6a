// Photographs a running scene, without a display.
#include <fmt/format.h>

#include <map>
#include <string>
#include <vector>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/play/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "engine/time/Chance.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"

namespace {
constexpr const char* kHelp =
    "film SCENE [stage=1001] [from=5] [every=0.5] [shots=8] [columns=8] [width=270] [height=480]\n"
    "     [far=24] [seed=7] [play=0: nobody moves] [heroes=5: so many kinds] [level=12: theirs]\n"
    "     [TEMPLATE ...: comes into the scene, like Prefab/Role/Squad] [-o film.png]\n";
}

int main(int count, char** texts) {
  std::string file = "film.png";
  std::vector<std::string> words;
  std::map<std::string, float> wishes = {
      {"stage", 1001}, {"from", 0}, {"every", .5f}, {"shots", 8}, {"width", 270}, {"height", 480},
      {"columns", 8},  {"seed", 7}, {"far", 0},     {"play", 1},  {"heroes", 2},  {"level", 1}};
  for (int i = 1; i < count; i++) {
    const std::string word = texts[i];
    const size_t equals = word.find('=');
    if (word == "-o" && i + 1 < count)
      file = texts[++i];
    else if (equals == word.npos && !word.starts_with('-'))
      words.push_back(word);
    else if (wishes.contains(word.substr(0, equals)))
      wishes[word.substr(0, equals)] = std::stof(word.substr(equals + 1));
    else
      return fmt::print(kHelp), 2;
  }
  if (words.empty()) return fmt::print(kHelp), 2;
  const auto context = gpu::Context::Offscreen();
  if (!context) return 1;

  trial::NewPlayer();
  Chance::Seed(static_cast<uint64_t>(wishes["seed"]));
  trial::StartForBattles();
  for (int hero : {5, 2, 6, 12, 4, 7})
    if (RolesDataManage::_instance->GetUnlockRole(0).Count() < wishes["heroes"])
      RolesDataManage::_instance->UnlockRoleByType(static_cast<DataStruct::RoleType>(hero));
  for (auto hero : RolesDataManage::_instance->GetUnlockRole(0))
    RolesDataManage::_instance->GetRoleDataByType(hero)->_role_level =
        static_cast<int>(wishes["level"]);
  const auto pass = [&](float seconds) {
    if (wishes["play"] == 0)
      drive::Seconds(seconds);
    else
      drive::Until([end = Time::unscaledNow +
                          seconds] { return Newcomer::Steer(), Time::unscaledNow >= end; },
                   seconds + 1);
  };
  trial::Enter({.stage = static_cast<int>(wishes["stage"]), .scene = words[0]});
  for (size_t i = 1; i < words.size(); i++) World::Instantiate(LoadTemplate(words[i]));
  if (auto* rig = World::First<CameraRig>(); rig && wishes["far"] > 0)
    rig->distance = wishes["far"];
  pass(wishes["from"]);

  const int width = static_cast<int>(wishes["width"]), height = static_cast<int>(wishes["height"]);
  const int shots = static_cast<int>(wishes["shots"]),
            columns = std::min(shots, static_cast<int>(wishes["columns"]));
  Pixels strip(width * columns, height * ((shots + columns - 1) / columns));
  const gpu::Canvas canvas(width, height, 4);
  for (int shot = 0; shot < shots; shot++) {
    if (shot) pass(wishes["every"]);
    canvas.Bind();
    DrawFrame({width, height});
    strip.Paste(canvas.Read(), width * (shot % columns), height * (shot / columns));
  }
  return strip.Save(file) ? 0 : 1;
}
