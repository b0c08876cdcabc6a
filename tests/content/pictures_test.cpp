#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/content/Blueprint.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Effect.h"
#include "engine/render/Particles.h"
#include "engine/ui/Sprite.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/menus/heroes/RoleModelControl.h"

namespace {

TEST(InterfaceContent, TheGalleryShowsEveryEffect) {
  std::set<std::string> shown;
  for (const char* page :
       {"Gallery/models", "Gallery/boss_effects", "Gallery/tower", "Gallery/airdrops"})
    for (const Particles* one : LoadTemplate(page)->AllBelow<Particles>(true))
      shown.insert(one->effect);
  for (const std::string& effect : Effect::Names()) EXPECT_TRUE(shown.contains(effect)) << effect;
  World::Reset();
}

// The rules put picture paths together from numbers of the tables.
TEST(InterfaceContent, EveryRowOfTheTablesHasItsPicture) {
  const auto rows = [](const std::string& table, const char* column) {
    std::ifstream file(ContentFolder() + "/Json/" + table + ".json");
    std::vector<std::string> values;
    const auto read = nlohmann::json::parse(file);
    for (const auto& row : read.front()) {
      const auto& value = row.at(column);
      values.push_back(value.is_string() ? value.get<std::string>() : value.dump());
    }
    return values;
  };
  const struct {
    const char *table, *column, *path;
  } cases[] = {{"chestData", "ID", "UI/公用/宝箱/{}"},
               {"chestData", "ID", "UI/公用/宝箱/{}开"},
               {"role_eq", "ID", "UI/RoleEquipIcon/{}"},
               {"role_eq", "ID", "UI/RoleSkillEqIcon/eq_{}"},
               {"MilitaryRankData", "ID", "UI/MilitaryRank/{}"},
               {"ChapterData", "Icon", "UI/ChapterBG/{}"},
               {"ChapterData", "Icon", "UI/ChapterBG/Boss_{}"},
               {"AchievementData", "Icon", "UI/成就icon/{}"}};
  for (const auto& c : cases)
    for (const std::string& value : rows(c.table, c.column)) {
      const std::string path = fmt::format(fmt::runtime(c.path), value);
      EXPECT_NE(Load<Sprite>(path), nullptr) << path;
    }
}

TEST(InterfaceContent, EveryHeroHasHisPicturesAndHisToy) {
  const auto expect = [](const std::string& path) {
    EXPECT_NE(Load<Sprite>(path), nullptr) << path;
  };
  for (int hero = 1; hero <= DataStruct::kHeroNumber; hero++) {
    const auto type = static_cast<DataStruct::RoleType>(hero);
    const std::string name = KindOf(type).portrait;
    for (const std::string& kind : {"1/" + name, "2/" + name + "初级", "3/" + name + "进阶"})
      expect("UI/RoleIcon/" + kind);
    for (int level = 1; level <= 10; level++)
      expect(fmt::format("UI/Weapon/{:03}_{:02}_02", hero, level));
    const Maybe<SceneObject> toy = LoadTemplate("parts/herotoys")->Child(hero - 1);
    ASSERT_TRUE(toy) << "hero " << hero;
    EXPECT_EQ(toy->Get<RoleModelControl>()->roleType, type);
    EXPECT_TRUE(LoadTemplate(fmt::format("Prefab/Role/Player/Rank0/role_{}", hero)));
  }
  World::Reset();
}

}  // namespace
