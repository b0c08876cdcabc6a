// Photographs bosses at their skills, seen as the player sees them, and tells what is to be seen
// where.
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/play/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/bosses/pieces/BuffSkills.h"
#include "game/bosses/pieces/FireBallSkill.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"
#include "game/profile/RolesDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"
#include "tools/Options.h"
#include "tools/Record.h"
#include "tools/Sheet.h"

namespace {

constexpr int kWidth = 270, kHeight = 480, kColumns = 9;
constexpr int64_t kMuch = 1'000'000'000'000;
constexpr float kNear = 12, kFar = 21;  // units from the captain: some skills are for far prey
constexpr float kPatience = 20;         // seconds
constexpr int kReloads = 3013, kDoubles = 3073;  // skills without a clip: seen by what they bring
constexpr int kTrail = 3063;  // lies behind its boss: seen when he comes from the side
constexpr std::array kHarmless = {71,   91,   102,  103,      3033,    3041,
                                  3063, 3092, 3093, kReloads, kDoubles};

constexpr const char* kHelp =
    R"(bosses 1 11 -o strip.png     boss 1 casts skill 11 of the skill table
bosses 1 -o skills.png       each of its skills, a strip below the other, and its end
bosses -o sheet.png          every skill of every boss at its peak: where it first hurts
bosses falls=1 -o falls.png  how each of them falls, a strip below the other; falls.ogg: its sound

shots=8    length of a strip, from the wind-up to the end
every=0.2  its pictures are so many seconds apart instead
crowd=30   so many zombies join
)";

Options options{.values = {{"shots", 8}, {"every", 0}, {"crowd", 0}, {"falls", 0}},
                .file = "bosses.png"};

Pixels Shoot() { return drive::Screenshot({kWidth, kHeight}, 4); }

// The weakest row of each boss.
std::map<int, DataStruct::MosterBaseAttribute> Bosses() {
  std::map<int, DataStruct::MosterBaseAttribute> bosses;
  for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic)
    if (row.Type == DataStruct::MonsterType::Boss) bosses.emplace(row.Key, row);
  return bosses;
}

int64_t Life() {
  int64_t life = 0;
  for (const RoleController* hero : SoldierMgr::Squad()) life += hero->_role_hp;
  return life;
}

// A quiet street with a squad that only stands there, and a boss who knows this one skill.
Ref<MonsterBase> Meet(DataStruct::MosterBaseAttribute row, int skill, float away,
                      float degrees = 0) {
  trial::Enter({.stage = 1005, .scene = "Scene_city_02"});
  drive::Until([] { return MonsterManage::_instance && SoldierMgr::_instance->_captain; }, 5);
  drive::Frames(5);
  MonsterManage::_instance->StopAllRoutines();
  trial::HoldFire();
  for (RoleController* hero : SoldierMgr::Squad()) hero->_role_hp = hero->_role_max_hp = kMuch;
  auto& skills = ReadBossSkillTable::_Instance->AllBossSkillDataDic;
  if (skill == kReloads || skill == kDoubles) {  // they need the first one
    for (const int other : row.AllowLoadSkillID.Clone())
      skills[other].HP_Pro = other == row.AllowLoadSkillID[0] ? 1 : 0;
    skills[row.AllowLoadSkillID[0]].CD_Time = 2;
  } else {
    row.AllowLoadSkillID = {};
    row.AllowLoadSkillID.Add(skill);
  }
  skills[skill].HP_Pro = 1;
  row.Attack_Rate = 100;  // one plain blow at most
  row.HP = kMuch;
  ReadMonsterTable::_Instance->AllMonsterDataDic[row.ID] = row;
  const SceneObject* source = LoadTemplate(fmt::format("Prefab/Monster/Boss/Boss_{}", row.Key));
  const vec3 captain = SoldierMgr::_instance->_captain->object->Position();
  const vec3 up = glm::cross(Camera::Main()->object->Right(), kUp);  // on the screen
  for (int i = 0; i < options.Whole("crowd"); i++)
    MonsterManage::_instance->CreateMonsterByType(0, captain);
  return MonsterManage::_instance
      ->Send(source, captain + AngleAxis(degrees, kUp) * up * away, row.ID)
      ->Get<MonsterBase>();
}

// The conjurer's small copy, none yet.
bool HasCopy(const MonsterBase& boss) {
  return std::ranges::any_of(World::AllWithTag("MonsterBoss"), [&](const SceneObject* other) {
    return other != boss.object && other->Get<BossNew::FireBallSkill>();
  });
}

bool IsCasting(const MonsterBase& boss, int skill) {
  if (skill == kReloads) return boss.Get<BossNew::ResetCDBuff>();
  if (skill == kDoubles) return HasCopy(boss);
  const std::string clip = boss.boss_Animator->State();
  const bool isGone = !boss.object->HasTag("MonsterBoss");  // the bride, before her clip begins
  return isGone || clip.find("kill") != clip.npos || clip == "Sprint";
}

// The archer's other skills need what his first one brings.
void DrawSword(const MonsterBase& archer) {
  drive::Until([&] { return archer.boss_Animator->State() == "Idle"; }, kPatience);
  archer.boss_Animator->Play("Skill1");
  archer.boss_Animator->Complete();
}

std::vector<Pixels> Film(int count, float every) {
  std::vector<Pixels> shots;
  for (int shot = 0; shot < count; shot++) {
    if (shot) drive::Seconds(every);
    shots.push_back(Shoot());
  }
  return shots;
}

struct Take {
  std::vector<Pixels> shots;
  size_t peak = 0;
};

// Until the boss begins. What a player saw just before is the first picture of a strip.
bool AwaitSkill(const MonsterBase& boss, int skill, Pixels* before) {
  constexpr float kLook = .3f;  // seconds
  for (float waited = 0; waited < kPatience; waited += kLook) {
    if (before) *before = Shoot();
    if (drive::Until([&] { return IsCasting(boss, skill); }, kLook)) return true;
  }
  return false;
}

// All of a skill: until its clip is over and somebody was hurt, or nobody will be. His plain blows
// are no part of it.
Take FilmSkill(const MonsterBase& boss, int skill) {
  constexpr float kStep = .1f, kWaits = 2.5f, kGoesOn = .5f, kLongest = 6;  // seconds
  const bool harmless = std::ranges::find(kHarmless, skill) != kHarmless.end();
  Take take;
  float calm = 0;  // since the clip was over
  for (int64_t before = Life(); take.shots.size() * kStep < kLongest;) {
    if (boss.boss_Animator->State() == "Attack" && !harmless) {
      if (Life() < before) break;
      before = Life();
    }
    take.shots.push_back(Shoot());
    const bool hurt = Life() < before, casts = IsCasting(boss, skill);
    if (harmless ? casts : take.peak == 0 && hurt) take.peak = take.shots.size();
    calm = casts ? 0 : calm + kStep;
    if (calm > (hurt && !harmless ? kGoesOn : kWaits)) break;
    drive::Seconds(kStep);
  }
  take.peak = std::min(take.peak, take.shots.size() - 1);
  return take;
}

std::vector<Pixels> Cast(const DataStruct::MosterBaseAttribute& row, int skill, bool onlyPeak) {
  Ref<MonsterBase> boss;
  Pixels before;
  const auto casts = [&](float away, float degrees) {
    boss = Meet(row, skill, away, degrees);
    if (boss && row.Key == 9 && skill != row.AllowLoadSkillID.Clone().front()) DrawSword(*boss);
    return boss && AwaitSkill(*boss, skill, onlyPeak ? nullptr : &before);
  };
  // From above, or from where no house is in the way.
  if (!(skill == kTrail && casts(kNear, 60)) && !casts(kNear, 0) && !casts(kFar, 0) &&
      !casts(kFar, 180) && !casts(kFar, 40)) {
    fmt::print("boss {} does not cast skill {}\n", row.Key, skill);
    return {};
  }
  const int count = options.Whole("shots");
  if (!onlyPeak && options["every"] > 0) return Film(count, options["every"]);
  Take take = FilmSkill(*boss, skill);
  if (!onlyPeak) take.shots.insert(take.shots.begin(), std::move(before));
  std::vector<Pixels> shots;
  if (onlyPeak) {
    shots.push_back(std::move(take.shots[take.peak]));
  } else {
    for (int i = 0; i < count; i++)
      shots.push_back(take.shots[(take.shots.size() - 1) * i / std::max(count - 1, 1)]);
  }
  return shots;
}

std::vector<Pixels> Die(const DataStruct::MosterBaseAttribute& row) {
  const Ref<MonsterBase> boss = Meet(row, 0, kNear);
  drive::Seconds(3);
  boss->UpdateHp(-2 * boss->TotleHp);  // twice: large numbers are rounded
  return Film(options.Whole("shots"), options["every"] > 0 ? options["every"] : .2f);
}

}  // namespace

int main(int count, char** texts) {
  if (!options.Read(count, texts)) return fmt::print(kHelp), 2;
  std::vector<int> numbers;  // a boss, a skill
  for (const std::string& word : options.words) {
    numbers.push_back(std::atoi(word.c_str()));
    if (numbers.back() <= 0) return fmt::print(kHelp), 2;
  }
  const auto context = gpu::Context::Offscreen();
  if (!context) return 1;
  trial::NewPlayer();
  Chance::Seed(7);
  const bool falls = options["falls"] > 0;
  falls ? trial::Start() : trial::StartForBattles();  // which has no sound
  if (falls) Newcomer::Graduate();                    // or lessons cover them

  std::optional<Record> record;
  if (falls) record.emplace(std::filesystem::path(options.file).replace_extension("ogg"));
  std::vector<std::vector<Pixels>> rows;
  for (const auto& [key, row] : Bosses()) {
    if (!numbers.empty() && numbers[0] != key) continue;
    if (falls) {
      rows.push_back(Die(row));
      fmt::print("row {}: boss {}\n", rows.size(), key);
      continue;
    }
    for (const int skill : row.AllowLoadSkillID.Clone()) {
      if (numbers.size() > 1 && numbers[1] != skill) continue;
      std::vector<Pixels> shots = Cast(row, skill, numbers.empty());
      if (!numbers.empty() || rows.empty() || rows.back().size() == kColumns) rows.emplace_back();
      for (Pixels& shot : shots) rows.back().push_back(std::move(shot));
      fmt::print("row {}, column {}: boss {}, skill {}\n", rows.size(),
                 numbers.empty() ? rows.back().size() : 1, key, skill);
    }
    if (numbers.size() == 1) rows.push_back(Die(row));
  }
  Pixels sheet;
  for (int row = 0; row < std::ssize(rows); row++)
    for (int column = 0; column < std::ssize(rows[row]); column++)
      PutOn(sheet, rows[row][column], column, row);
  const bool isHeard = !record || record->Save();
  return isHeard && sheet.width > 0 && sheet.Save(options.file) ? 0 : 1;
}
