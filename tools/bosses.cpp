// Photographs bosses at their skills, seen as the player sees them:
//   bosses 1 11 -o strip.png     boss 1 casts skill 11 of the skill table
//   bosses 1 -o skills.png       each of its skills, a strip below the other, and its end
//   bosses -o sheet.png          every skill of every boss at its peak: where it first hurts
// shots=8 every=0.2 are the pictures of a strip. What is to be seen where is told as text.
#include <fmt/format.h>

#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/play/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"
#include "game/profile/RolesDataManage.h"
#include "game/selfplay/Trial.h"

namespace {

constexpr int kWidth = 270, kHeight = 480, kColumns = 9;
constexpr int64_t kMuch = 1'000'000'000'000;
constexpr float kNear = 12, kFar = 21;  // units from the captain: some skills are for far prey
constexpr float kPatience = 12;         // seconds

std::map<std::string, float> wishes = {{"shots", 8}, {"every", .2f}};

Pixels Shoot() {
  static const auto& canvas = *new gpu::Canvas(kWidth, kHeight, 4);  // outlives its context
  canvas.Bind();
  DrawFrame({kWidth, kHeight});
  return canvas.Read();
}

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
  for (RoleController* hero : SoldierMgr::Squad()) {
    hero->_role_hp = hero->_role_max_hp = kMuch;
    hero->_is_no_attack = true;
    hero->StopAttackMoster();
  }
  row.AllowLoadSkillID = {};
  row.AllowLoadSkillID.Add(skill);
  row.Attack_Rate = 100;  // one plain blow at most
  row.HP = kMuch;
  ReadMonsterTable::_Instance->AllMonsterDataDic[row.ID] = row;
  ReadBossSkillTable::_Instance->AllBossSkillDataDic[skill].HP_Pro = 1;
  const SceneObject* source = LoadTemplate(fmt::format("Prefab/Monster/Boss/Boss_{}", row.Key));
  const vec3 captain = SoldierMgr::_instance->_captain->object->Position();
  const vec3 up = glm::cross(Camera::Main()->object->Right(), kUp);  // on the screen
  return MonsterManage::_instance
      ->Send(source, captain + AngleAxis(degrees, kUp) * up * away, row.ID)
      ->Get<MonsterBase>();
}

bool IsCasting(const MonsterBase& boss) {
  const std::string clip = boss.boss_Animator->State();
  return clip.find("kill") != clip.npos || clip == "Sprint";
}

// The archer's other skills need what his first one brings.
void DrawSword(const MonsterBase& archer) {
  drive::Until([&] { return archer.boss_Animator->State() == "Idle"; }, kPatience);
  archer.boss_Animator->Play("Skill1");
  archer.boss_Animator->Complete();
}

std::vector<Pixels> Film(int count) {
  std::vector<Pixels> shots;
  for (int shot = 0; shot < count; shot++) {
    if (shot) drive::Seconds(wishes["every"]);
    shots.push_back(Shoot());
  }
  return shots;
}

std::vector<Pixels> Cast(const DataStruct::MosterBaseAttribute& row, int skill, bool onlyPeak) {
  const auto casts = [&](float away, float degrees) {
    const Ref<MonsterBase> boss = Meet(row, skill, away, degrees);
    if (boss && row.Key == 9 && skill != row.AllowLoadSkillID.Clone().front()) DrawSword(*boss);
    return boss && drive::Until([&] { return IsCasting(*boss); }, kPatience);
  };
  // From above, or from where no house is in the way.
  if (!casts(kNear, 0) && !casts(kFar, 0) && !casts(kFar, 180) && !casts(kFar, 40)) {
    fmt::print("boss {} does not cast skill {}\n", row.Key, skill);
    return {};
  }
  if (!onlyPeak) return Film(static_cast<int>(wishes["shots"]));
  drive::Until([before = Life()] { return Life() < before; }, 3);
  drive::Frames(4);
  return Film(1);
}

std::vector<Pixels> Die(const DataStruct::MosterBaseAttribute& row) {
  const Ref<MonsterBase> boss = Meet(row, 0, kNear);
  drive::Seconds(3);
  boss->UpdateHp(-boss->TotleHp);
  return Film(static_cast<int>(wishes["shots"]));
}

}  // namespace

int main(int count, char** texts) {
  std::string file = "bosses.png";
  std::vector<int> numbers;  // a boss, a skill
  for (int i = 1; i < count; i++) {
    const std::string word = texts[i];
    if (const size_t equals = word.find('='); equals != word.npos)
      wishes[word.substr(0, equals)] = std::stof(word.substr(equals + 1));
    else if (word == "-o" && i + 1 < count)
      file = texts[++i];
    else
      numbers.push_back(std::stoi(word));
  }
  const auto context = gpu::Context::Offscreen();
  if (!context) return 1;
  trial::NewPlayer();
  Chance::Seed(7);
  trial::StartForBattles();

  std::vector<std::vector<Pixels>> rows;
  for (const auto& [key, row] : Bosses()) {
    if (!numbers.empty() && numbers[0] != key) continue;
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
  size_t columns = 0;
  for (const auto& row : rows) columns = std::max(columns, row.size());
  if (columns == 0) return 1;
  Pixels sheet(kWidth * static_cast<int>(columns), kHeight * static_cast<int>(rows.size()));
  for (size_t row = 0; row < rows.size(); row++)
    for (size_t column = 0; column < rows[row].size(); column++)
      sheet.Paste(rows[row][column], kWidth * static_cast<int>(column),
                  kHeight * static_cast<int>(row));
  return sheet.Save(file) ? 0 : 1;
}
