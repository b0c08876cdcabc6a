// Photographs a running scene, without a display.
#include <fmt/format.h>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/play/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/time/Chance.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"
#include "tools/Options.h"
#include "tools/Sheet.h"

namespace {
constexpr const char* kHelp =
    "film SCENE [stage=1001] [from=5] [every=0.5] [shots=8] [columns=8] [width=270] [height=480]\n"
    "     [far=24] [seed=7] [play=0: nobody moves] [heroes=5: so many kinds] [level=12: theirs]\n"
    "     [TEMPLATE ...: comes into the scene, like Prefab/Role/Squad] [-o film.png]\n";
}

int main(int count, char** texts) {
  Options options{.values = {{"stage", 1001},
                             {"from", 0},
                             {"every", .5f},
                             {"shots", 8},
                             {"width", 270},
                             {"height", 480},
                             {"columns", 8},
                             {"seed", 7},
                             {"far", 0},
                             {"play", 1},
                             {"heroes", 2},
                             {"level", 1}},
                  .file = "film.png"};
  if (!options.Read(count, texts) || options.words.empty()) return fmt::print(kHelp), 2;
  const auto context = gpu::Context::Offscreen();
  if (!context) return 1;

  trial::NewPlayer();
  Chance::Seed(static_cast<uint64_t>(options["seed"]));
  trial::StartForBattles();
  for (int hero : {5, 2, 6, 12, 4, 7})
    if (RolesDataManage::_instance->GetUnlockRole().Count() < options["heroes"])
      RolesDataManage::_instance->UnlockRoleByType(static_cast<DataStruct::RoleType>(hero));
  for (auto hero : RolesDataManage::_instance->GetUnlockRole())
    RolesDataManage::_instance->GetRoleDataByType(hero)->_role_level = options.Whole("level");
  const auto pass = [&](float seconds) {
    if (options["play"] == 0)
      drive::Seconds(seconds);
    else
      drive::Until([end = Time::unscaledNow +
                          seconds] { return Newcomer::Steer(), Time::unscaledNow >= end; },
                   seconds + 1);
  };
  trial::Enter({.stage = options.Whole("stage"), .scene = options.words[0]});
  for (size_t i = 1; i < options.words.size(); i++)
    World::Instantiate(LoadTemplate(options.words[i]));
  if (auto* rig = World::First<CameraRig>(); rig && options["far"] > 0)
    rig->distance = options["far"];
  pass(options["from"]);

  const int width = options.Whole("width"), height = options.Whole("height");
  const int shots = options.Whole("shots"), columns = options.Whole("columns");
  Pixels strip;
  for (int shot = 0; shot < shots; shot++) {
    if (shot) pass(options["every"]);
    PutOn(strip, drive::Screenshot({width, height}, 4), shot % columns, shot / columns);
  }
  return strip.Save(options.file) ? 0 : 1;
}
