#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <clocale>
#include <filesystem>
#include <fstream>
#include <locale>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/content/Blueprint.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/play/Driver.h"
#include "engine/render/Effect.h"
#include "engine/render/Gpu.h"
#include "engine/render/Particles.h"
#include "engine/ui/Sprite.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/menus/heroes/RoleModelControl.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"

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

struct Comma : std::numpunct<char> {
  char do_decimal_point() const override { return ','; }
  char do_thousands_sep() const override { return '.'; }
  std::string do_grouping() const override { return "\3"; }
};

// As a library may do for the whole program. The file is what localedef writes of such a country.
void WriteNumbersWithComma() {
  constexpr char kNumbers[] =
      "\x14\x11\x03\x20\6\0\0\0\x20\0\0\0\x22\0\0\0\x24\0\0\0\x28\0\0\0\x2c\0\0\0\x30\0\0\0"
      ",\0.\0\3\3\0\0,\0\0\0.\0\0\0ANSI_X3.4-1968";
  const std::filesystem::path countries = PrivateFolder();
  std::filesystem::create_directories(countries / "comma");
  std::ofstream(countries / "comma/LC_NUMERIC") << std::string_view(kNumbers, sizeof kNumbers);
  setenv("LOCPATH", countries.c_str(), 1);
  if (!setlocale(LC_NUMERIC, "comma")) _exit(2);
  std::locale::global(std::locale(std::locale::classic(), new Comma));
}

TEST(InterfaceContent, LooksTheSameWhereNumbersAreWrittenWithAComma) {
  UseThrowAwayFolder();
  const std::filesystem::path album = PrivateFolder();
  for (const std::string sign : {"point", "comma"}) {
    const pid_t player = fork();
    if (player == 0) {
      [&]() noexcept {
        UsePrivateFolder(album / (sign + "-saves"));
        if (sign == "comma") WriteNumbersWithComma();
        const auto context = gpu::Context::Offscreen();
        const auto shoot = [&](const char* name) {
          drive::Screenshot({360, 640}).Save(album / (sign + name));
        };
        trial::Start();
        Newcomer::Graduate();
        drive::Load("MainUIScene");
        drive::Seconds(2);
        shoot("-menu");
        trial::Enter({.stage = 1010});
        drive::Seconds(2);
        shoot("-battle");
      }();
      _exit(0);
    }
    int status = 0;
    waitpid(player, &status, 0);
    ASSERT_EQ(status, 0) << sign;
  }
  for (const std::string place : {"-menu", "-battle"})
    EXPECT_TRUE(ReadFile(album / ("point" + place)) == ReadFile(album / ("comma" + place)))
        << place;
}

}  // namespace
