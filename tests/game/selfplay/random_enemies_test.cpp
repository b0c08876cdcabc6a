// Whatever heroes and machines do to an enemy for a while, in any order and at any moment: when all
// of it is over, it hunts as before, and nothing on it tells otherwise. An error names the seed.
//   SEEDS=100 build/tests --gtest_filter='RandomEnemies.*'
#include <fmt/format.h>

#include <set>

#include "game/heroes/Enemies.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/Common.h"
#include "tests/support/Street.h"

namespace {

using DataStruct::MonsterType;
using DataStruct::RoleType;

constexpr float kLongest = 3;              // seconds that anything lasts
constexpr float kOver = 2 * kLongest + 2;  // a slow waits until its stun is over
constexpr float kHuntsAgain = 20;          // seconds
constexpr int kBurstsAtOnce = 1023;        // a row

class RandomEnemies : public StreetOfWounds, public testing::WithParamInterface<int> {
 protected:
  // One of each kind.
  static std::vector<const DataStruct::MosterBaseAttribute*> Kinds() {
    std::vector<const DataStruct::MosterBaseAttribute*> kinds;
    std::set<std::pair<MonsterType, int>> seen;
    for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic)
      if (row.Key != kBurstsAtOnce && seen.insert({row.Type, row.Key}).second)
        kinds.push_back(&row);
    return kinds;
  }

  // Out of the ground, or in a leap.
  static SceneObject* Comes(const DataStruct::MosterBaseAttribute& row) {
    const SceneObject* kind = LoadTemplate(row.Template());
    const vec3 place = CaptainPlace() + vec3(0, 0, 14);
    if (!kind->Get<CommonMonsterBase>() || Chance::Int(0, 2))
      return Spawner().Send(kind, place, row.ID);
    SceneObject* made =
        World::Instantiate(kind, place + vec3(0, 8, 9), kNoTurn, World::Find("Monster"));
    auto& zombie = *made->Get<CommonMonsterBase>();
    zombie.SetTargetAndMove(place);
    zombie.SetMonsterData(row.ID);
    zombie.ActivationMonster();
    Spawner()._monster_life_number++;
    return made;
  }

  void SomethingHappensTo(SceneObject& enemy) {
    Enemy& who = *enemy.Get<Enemy>();
    const float seconds = Chance::Float(.05f, kLongest);
    const vec3 beside = enemy.Position() + vec3(Chance::Float(-1, 1), 0, Chance::Float(-1, 1));
    switch (Chance::Int(0, 8)) {
      case 0:
        return Stun(enemy, seconds);
      case 1:
        return who.Repel(beside, 2, sign_);
      case 2:
        return SlowEnemy(enemy, Chance::Int(0, 2) * .5f, seconds, sign_);
      case 3:
        return who.DeepenDamage(2, seconds);
      case 4:
        shocked_ = shocked_ > 0 ? 0 : seconds;
        return shocked_ > 0 ? who.SleepMonster() : who.ActivationMonster();
      case 5:
        return Lure(enemy);
      default:
        HitEnemy(enemy, {1, static_cast<RoleType>(Chance::Int(1, 15)), 1});
    }
  }

  void Lure(SceneObject& enemy) {
    if (lure_) return World::Destroy(lure_);
    lure_ = World::New("Lure");
    lure_->SetPosition(enemy.Position() + vec3(10, 0, 0));
    if (const auto zombie = enemy.Get<CommonMonsterBase>())
      zombie->SetOnlyOneTarget(lure_);
    else if (enemy.Get<MonsterBase>()->baseAttribute.Type == MonsterType::Elite)
      enemy.Get<MonsterBase>()->SetOnlyOneTarget(lure_);
  }

  void ALotHappensTo(SceneObject& enemy) {
    for (int deeds = Chance::Int(5, 30); deeds > 0; deeds--) {
      if (IsLiveEnemy(enemy)) SomethingHappensTo(enemy);
      drive::Frames(Chance::Int(0, 40));
      const auto zombie = enemy.Get<CommonMonsterBase>();
      if (zombie && zombie->_only_one_target && zombie->IsAwake())
        EXPECT_TRUE(World::Find("Attract(Clone)")) << "nothing tells that it is lured";
    }
  }

  static std::string Marks() {
    std::string found;
    for (const char* mark : {"Sign(Clone)", "lightning(Clone)", "Attract(Clone)"})
      if (World::Find(mark)) found += mark;
    return found;
  }

  void Calm(Enemy& enemy) {
    if (lure_) World::Destroy(lure_);
    if (std::exchange(shocked_, 0) > 0) enemy.ActivationMonster();
  }

  Ref<SceneObject> sign_, lure_;
  float shocked_ = 0;
};

TEST_P(RandomEnemies, HuntAgainWhenAllIsOverAndDieWithTheirMarks) {
  Chance::Seed(GetParam());
  sign_ = World::New("Sign");
  const vec3 home = CaptainPlace();
  for (const DataStruct::MosterBaseAttribute* row : Kinds()) {
    SCOPED_TRACE(fmt::format("SEED={}, {}", GetParam(), row->Template()));
    Captain().object->SetPosition(home);  // this street has no walls: blows push him out of it
    const Ref<SceneObject> enemy = Comes(*row);
    drive::Seconds(Chance::Float(0, 6));
    ALotHappensTo(*enemy);
    Calm(*enemy->Get<Enemy>());
    drive::Seconds(kOver);
    EXPECT_EQ(Marks(), "");
    EXPECT_GE(enemy->Get<Enemy>()->Pace(), 1);  // some bosses make themselves faster
    const int64_t life = Captain()._role_hp;
    EXPECT_TRUE(drive::Until([&] { return Captain()._role_hp < life; }, kHuntsAgain));
    ALotHappensTo(*enemy);
    const auto falls = [&] { return HitEnemy(*enemy, {kMuch, RoleType::No_Role}); };
    EXPECT_TRUE(drive::Until(falls, 2));  // the bride may just have vanished
    drive::Seconds(1);
    EXPECT_FALSE(IsLiveEnemy(*enemy));
    EXPECT_EQ(Marks(), "");
    World::Destroy(enemy);
    if (lure_) World::Destroy(lure_);
    drive::Seconds(1);
  }
}

INSTANTIATE_TEST_SUITE_P(, RandomEnemies, testing::Range(0, Setting("SEEDS", 3)),
                         testing::PrintToStringParamName());

}  // namespace
