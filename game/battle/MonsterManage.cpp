#include "game/battle/MonsterManage.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/scenery/ChapterLook.h"
#include "game/foundation/Distance.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/MonsterBase.h"
#include "game/rewards/PublicSettlement.h"

using DataStruct::MonsterType;

REGISTER(MonsterManage, Component)

namespace {

constexpr float kNear = 13, kFar = 30;             // units from the leader
constexpr float kSummonNear = 4, kSummonFar = 20;  // from whoever calls
constexpr float kNearbyChance = .3f;               // that a zombie comes out close by

}  // namespace

void MonsterManage::Created() {
  _instance = this;
  VesselPool::Instance().battle = this;
  _monster_parent = World::Find("Monster");
  for (SceneObject* point : object->Children()) _monster_create_point.push_back(point->Position());
}

void MonsterManage::Started() {
  if (SoldierMgr::_instance) _target_obj = SoldierMgr::_instance->_captain;
}

// A copy of its own for each monster, so that two of one model keep their own numbers.
void MonsterManage::AddTemplates(const std::vector<int>& ids, const std::string& path,
                                 Templates& templates) {
  std::vector<int> known{0};
  for (int id : ids) {
    if (std::find(known.begin(), known.end(), id) != known.end()) continue;
    known.push_back(id);
    const std::string model = std::to_string(ReadMonsterTable::_Instance->GetDataByID(id).Key);
    SceneObject* copy = LoadOwn(path + model);
    if (!copy) {
      Error("MonsterManage", "monster {} stays away: there is no {}{}", id, path, model);
      continue;
    }
    auto zombie = copy->Get<CommonMonsterBase>();
    copy->name = zombie ? "Monster_" + model : std::to_string(id);
    if (zombie) zombie->_monster_id = id;
    templates.push_back(copy);
  }
}

int MonsterManage::IdOf(const SceneObject* source) {
  const auto zombie = source->Get<CommonMonsterBase>();
  return zombie ? zombie->_monster_id : std::stoi(source->name);
}

void MonsterManage::UpdateCreatePoint() {
  if (!_target_obj && SoldierMgr::_instance) _target_obj = SoldierMgr::_instance->_captain;
  if (!_target_obj) return;
  _monster_point_near.clear();
  _monster_point_far.clear();
  const vec3 leader = _target_obj->object->Position();
  for (vec3 point : _monster_create_point) {
    const float distance2 = Distance2(point, leader);
    if (distance2 > kFar * kFar)
      _monster_point_far.push_back(point);
    else if (distance2 > kNear * kNear && distance2 < kFar * kFar)
      _monster_point_near.push_back(point);
  }
}

std::optional<vec3> MonsterManage::FarPlace() const {
  for (const auto* points : {&_monster_point_far, &_monster_point_near, &_monster_create_point})
    if (!points->empty()) return Chance::Pick(*points);
  return {};
}

std::optional<vec3> MonsterManage::AnyPlace(float nearbyChance) const {
  const bool isNearby = Chance::Unit() < nearbyChance && !_monster_point_near.empty();
  return isNearby ? Chance::Pick(_monster_point_near) : FarPlace();
}

SceneObject* MonsterManage::Make(const SceneObject* source, std::optional<vec3> place, int id) {
  if (!source || !place) return nullptr;
  SceneObject* enemy = World::Instantiate(source, *place, kNoTurn, _monster_parent);
  if (auto zombie = enemy->Get<CommonMonsterBase>()) {
    if (id)
      zombie->SetMonsterData(id);
    else
      zombie->SetMonsterData();
  } else if (auto elite = enemy->Get<MonsterBase>()) {
    elite->InitAttribute(id ? id : IdOf(source));
  } else {
    Error(enemy->name, "is no enemy");
    World::Destroy(enemy);
    return nullptr;
  }
  if (ChapterLook::_instance) ChapterLook::_instance->Paint(*enemy);
  _monster_life_number++;
  return enemy;
}

void MonsterManage::Wake(SceneObject* enemy) { enemy->Get<Enemy>()->ActivationMonster(); }

SceneObject* MonsterManage::Send(const SceneObject* source, std::optional<vec3> place, int id) {
  SceneObject* enemy = Make(source, place, id);
  if (enemy) Wake(enemy);
  return enemy;
}

SceneObject* MonsterManage::Summon(const SceneObject* source, std::optional<vec3> place, int id) {
  SceneObject* enemy = Send(source, place, id);
  UpdateNumberText();
  return enemy;
}

SceneObject* MonsterManage::SendAny(const Templates& kinds, std::optional<vec3> place) {
  if (kinds.empty()) return nullptr;
  const auto weightOf = [this](const SceneObject* kind) {
    const auto known = weights_.find(IdOf(kind));
    return known == weights_.end() ? 1 : known->second;
  };
  int sum = 0;
  for (const SceneObject* kind : kinds) sum += weightOf(kind);
  int rest = Chance::Int(0, sum);
  for (const SceneObject* kind : kinds)
    if ((rest -= weightOf(kind)) < 0) return Send(kind, place);
  return Send(kinds.front(), place);  // all weigh nothing
}

void MonsterManage::CreateNormalMonster() {
  _n_number--;
  SendAny(_n_monster, AnyPlace(kNearbyChance));
}

void MonsterManage::CreateEliteMonster() {
  _e_number--;
  SendAny(_e_monster, FarPlace());
}

void MonsterManage::CreateBossMonster() {
  _b_number--;
  SendAny(_b_monster, FarPlace());
}

void MonsterManage::CreateOneOfEach() {
  if (_n_number > 0) CreateNormalMonster();
  if (_e_number > 0) CreateEliteMonster();
  if (_b_number > 0) CreateBossMonster();
  if (_down_number > 0) CreateDownPlayer();
}

void MonsterManage::SendLeaping(vec3 from, vec3 to) {
  if (_n_monster.empty()) return;
  SceneObject* enemy = World::Instantiate(Chance::Pick(_n_monster), from, kNoTurn, _monster_parent);
  if (ChapterLook::_instance) ChapterLook::_instance->Paint(*enemy);
  auto& zombie = *enemy->Get<CommonMonsterBase>();
  zombie.SetTargetAndMove(to);
  zombie.SetMonsterData();
  zombie.ActivationMonster();
  _monster_life_number++;
}

SceneObject* MonsterManage::CreateMonsterByID(int id) {
  const auto& row = ReadMonsterTable::_Instance->GetDataByID(id);
  if (row.Type == MonsterType::Elite) return nullptr;
  const bool isBoss = row.Type == MonsterType::Boss;
  SceneObject* enemy = Summon(LoadTemplate(row.Template()), FarPlace(), row.ID);
  if (enemy && isBoss)
    if (auto boss = enemy->Get<MonsterBase>()) boss->_is_vanish = true;
  return enemy;
}

SceneObject* MonsterManage::CreateMonsterByType(int kind, vec3 point) {
  return kind == 0 ? CreateMonsterByNormal(point) : nullptr;
}

SceneObject* MonsterManage::CreateMonsterByNormal(vec3 point) {
  std::vector<vec3> places;
  for (vec3 place : _monster_create_point) {
    const float distance2 = Distance2(place, point);
    if (distance2 > kSummonNear * kSummonNear && distance2 < kSummonFar * kSummonFar)
      places.push_back(place);
  }
  Templates kinds;
  for (SceneObject* kind : _n_monster) {
    const auto zombie = kind ? kind->Get<CommonMonsterBase>() : nullptr;
    if (zombie && zombie->_may_be_summoned) kinds.push_back(kind);
  }
  if (places.empty() || kinds.empty()) return nullptr;
  return Summon(Chance::Pick(kinds), Chance::Pick(places));
}

void MonsterManage::CreateDownPlayer() {
  if (SoldierMgr::_instance && SoldierMgr::_instance->InitLandRole()) _down_number--;
}

bool MonsterManage::IsBattleOver() {
  return PublicSettlement::IsOver() || StageDataManage::IsOver();
}

bool MonsterManage::MayCome() const {
  // Where there is no point at all nobody comes, and the battle still ends.
  const bool areAllTooClose =
      !_monster_create_point.empty() && _monster_point_near.empty() && _monster_point_far.empty();
  return _monster_life_number < _monster_max_number && !areAllTooClose;
}

void MonsterManage::PointAtAll() const {
  if (!_monster_parent || !ArrowUITipControl::_instance) return;
  for (SceneObject* enemy : _monster_parent->Children()) {
    const CommonMonsterBase* zombie =
        enemy->HasTag("Monster") ? enemy->Get<CommonMonsterBase>() : nullptr;
    if (zombie && !zombie->_is_death)
      ArrowUITipControl::_instance->AddArrowTip(enemy, ArrowUITipControl::kZombie);
  }
}

void MonsterManage::UpdateNumberText() {
  const int stillToKill =
      static_cast<int>(_all_create_number - _create_number) + _monster_life_number;
  if (GamingUI::_instance) GamingUI::_instance->UpdataKillText(stillToKill, false);
}
