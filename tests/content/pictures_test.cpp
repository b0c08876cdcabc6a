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
  for (int hero = 1; hero <= 14; hero++)
    for (int level = 1; level <= 10; level++) {
      const std::string path = fmt::format("UI/Weapon/{:03}_{:02}_02", hero, level);
      EXPECT_NE(Load<Sprite>(path), nullptr) << path;
    }
}

}  // namespace
