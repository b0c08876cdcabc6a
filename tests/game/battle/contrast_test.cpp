// In every street one sees at a glance who is dead, where one's heroes are, what will hurt and what
// is worth something. It is drawn once with and once without them: where the two pictures differ,
// their mean colours lie apart. Usually one street for each sky and each look of the dead. This
// tells how far it is in every fourth street, and keeps a picture of each:
//   EVERY=4 ALBUM=folder build/tests --gtest_filter='*Contrast*'
#include <fmt/format.h>

#include <cmath>
#include <set>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Figure.h"
#include "engine/render/Gpu.h"
#include "engine/render/Marks.h"
#include "game/battle/scenery/ChapterLook.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/Soldier.h"
#include "game/selfplay/Newcomer.h"
#include "tests/support/Battle.h"

namespace {

using DataStruct::RoleType;

constexpr glm::ivec2 kPicture{270, 480};

// CIELAB: equal distances look equally large.
vec3 Lab(vec3 color) {
  const auto linear = [](float c) {
    return c <= .04045f ? c / 12.92f : std::pow((c + .055f) / 1.055f, 2.4f);
  };
  const auto bent = [](float t) { return t > .008856f ? std::cbrt(t) : 7.787f * t + 4.f / 29; };
  const vec3 c(linear(color.r), linear(color.g), linear(color.b));
  const float x = bent(glm::dot(c, vec3(.4124f, .3576f, .1805f)) / .9505f);
  const float y = bent(glm::dot(c, vec3(.2126f, .7152f, .0722f)));
  const float z = bent(glm::dot(c, vec3(.0193f, .1192f, .9505f)) / 1.0888f);
  return {116 * y - 16, 500 * (x - y), 200 * (y - z)};
}

float Apart(const Pixels& one, const Pixels& other) {
  constexpr int kHardlySeen = 30;  // of 765: the rims of shadows
  vec3 here(0), there(0);
  float pixels = 0;
  for (int y = 0; y < one.height; y++)
    for (int x = 0; x < one.width; x++) {
      const uint8_t *a = one.At(x, y), *b = other.At(x, y);
      if (std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]) <= kHardlySeen)
        continue;
      here += vec3(a[0], a[1], a[2]);
      there += vec3(b[0], b[1], b[2]);
      pixels += 255;
    }
  return pixels > 0 ? glm::distance(Lab(here / pixels), Lab(there / pixels)) : 0;
}

// How far each is from the ground that it hides.
struct Contrasts {
  float zombies = 0, heroes = 0, danger = 0, loot = 0;
};

struct Land {
  const char* name;
  int type;  // of its streets
};
void PrintTo(const Land& land, std::ostream* out) { *out << land.name; }

class Contrast : public BattleTest, public testing::WithParamInterface<Land> {
 protected:
  static std::vector<int> Streets() {
    const auto looks = LoadTemplate("Prefab/Scene/Battle")->Below<ChapterLook>();
    std::vector<int> streets;
    std::set<std::pair<int, const StageLook*>> seen;
    int number = 0;
    for (const auto& [id, row] : ReadStageStaticData::_instance->StageDataList) {
      if (row.Play_Type != DataStruct::PlayType::NORMAL) continue;
      const bool isFourth = every_ && number++ % every_ == 0;
      if (row.Type != GetParam().type) continue;
      if (every_ ? isFourth : seen.emplace(row.Brightness, looks->LookOf(id)).second)
        streets.push_back(id);
    }
    return streets;
  }

  static Contrasts Look(int street) {
    Chance::Seed(7);
    trial::BringTo(street, {RoleType::Role_MachineGun, RoleType::Role_Medic, RoleType::Role_Shotgun,
                            RoleType::Role_Doc, RoleType::Role_Magicboy});
    trial::Enter({.stage = street});
    EXPECT_TRUE(drive::Until(HasBattleBegun, 5));
    trial::ProtectSquad();
    AwaitHorde();

    const Pixels all = drive::Screenshot(kPicture);
    if (const char* album = std::getenv("ALBUM")) all.Save(fmt::format("{}/{}.png", album, street));
    Contrasts apart{.zombies = Without(World::AllWithTag("Monster"), all)};
    const std::vector<RoleController*> squad = SoldierMgr::Squad();
    for (const RoleController* hero : squad)
      apart.heroes += Without({hero->object->Parent()}, all) / static_cast<float>(squad.size());
    apart.danger = With("Prefab/Effect/Danger");
    apart.loot = With("Prefab/Drop/Gold");
    return apart;
  }

  static bool IsLedBy(const DataStruct::StageStaticStruct& street, int key) {
    for (const List<int>& wave : street._boss_list)
      for (const int boss : wave)
        if (boss > 0 && ReadMonsterTable::_Instance->GetDataByID(boss).Key == key) return true;
    return false;
  }

  static float LookAtBoss(int street, int key) {
    constexpr float kBefore = 10;  // units
    Chance::Seed(7);
    trial::Enter({.stage = street});
    EXPECT_TRUE(drive::Until(HasBattleBegun, 5));
    const vec3 up = glm::cross(Camera::Main()->object->Right(), kUp);
    const vec3 place = SoldierMgr::_instance->_captain->object->Position() + up * kBefore;
    const auto boss = LoadTemplate(fmt::format("Prefab/Monster/Boss/Boss_{}", key));
    SceneObject* toy =
        World::Instantiate(boss->Below<Figure>(true)->object, place, LookRotation(-up));
    if (Animator* rules = toy->Get<Animator>()) World::Destroy(rules);  // he only stands there
    drive::Frames(2);
    return Without({toy}, drive::Screenshot(kPicture));
  }

  static inline const int every_ = Setting("EVERY", 0);

 private:
  static void AwaitHorde() {
    constexpr float kComes = 18;  // seconds
    constexpr int kSome = 6;
    constexpr float kRim = .15f;  // of the picture's height
    const double begun = Time::now;
    const auto isThere = [&] {
      return Time::now >= begun + kComes && Newcomer::DeadInSight(kRim) >= kSome;
    };
    drive::Until([&] { return Newcomer::Watch() || isThere(); }, 2 * kComes);
  }

  static float Without(const std::vector<SceneObject*>& these, const Pixels& all) {
    std::vector<Figure*> toys;
    for (const SceneObject* one : these)
      for (Figure* toy : one->AllBelow<Figure>())
        if (toy->IsRunning()) toys.push_back(toy);
    for (Figure* toy : toys) toy->Enable(false);
    const float apart = Apart(all, drive::Screenshot(kPicture));
    for (Figure* toy : toys) toy->Enable(true);
    return apart;
  }

  static float With(const char* thing) {  // six of it around the captain
    constexpr float kAway = 7;
    const Pixels bare = drive::Screenshot(kPicture);
    const vec3 captain = SoldierMgr::_instance->_captain->object->Position();
    for (float degrees = 0; degrees < 360; degrees += 60) {
      const vec3 place = captain + AngleAxis(degrees, kUp) * vec3(0, .1f, kAway);
      const SceneObject* one = World::Instantiate(LoadTemplate(thing), place);
      if (const auto zone = one->Get<Zone>()) zone->reach = 6, zone->filled = .5f;
    }
    return Apart(drive::Screenshot(kPicture), bare);
  }
};

TEST_P(Contrast, WhatCountsStandsOutFromTheGround) {
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  const std::vector<int> streets = Streets();
  ASSERT_FALSE(streets.empty());
  for (const int street : streets) {
    const Contrasts apart = Look(street);
    EXPECT_GE(apart.zombies, 15) << street;
    EXPECT_GE(apart.heroes, 6) << street;
    EXPECT_GE(apart.danger, 10) << street;
    EXPECT_GE(apart.loot, 5) << street;
    if (every_)
      fmt::print("{} zombies {:.1f} heroes {:.1f} danger {:.1f} loot {:.1f}\n", street,
                 apart.zombies, apart.heroes, apart.danger, apart.loot);
  }
}

// Many of his streets are purple, and so are those whom he leads.
TEST_P(Contrast, TheGravediggerStandsOutFromTheGround) {
  constexpr int kGravedigger = 309;
  const auto context = gpu::Context::Offscreen();
  ASSERT_TRUE(context);
  int streets = 0;
  for (const auto& [id, row] : ReadStageStaticData::_instance->StageDataList)
    if (row.Type == GetParam().type && IsLedBy(row, kGravedigger)) {
      EXPECT_GE(LookAtBoss(id, kGravedigger), 9.5f) << id;
      streets++;
    }
  EXPECT_GT(streets, 0);
}

INSTANTIATE_TEST_SUITE_P(Streets, Contrast,
                         testing::Values(Land{"city", 1}, Land{"forest", 2}, Land{"desert", 3}),
                         testing::PrintToStringParamName());

}  // namespace
