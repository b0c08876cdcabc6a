#include "game/battle/escape/EscapeGameRule.h"

#include <algorithm>
#include <set>
#include <sstream>

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/battle/escape/EscapeMonstersGroup.h"
#include "game/battle/escape/EscapeRide.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/Prey.h"

REGISTER(EscapeGameRule, MonsterManage)
REGISTER(EscapeMonstersGroup, Component)
REGISTER(SleepingZone, EscapeMonstersGroup)
REGISTER(LeapingZone, EscapeMonstersGroup)

namespace {

constexpr float kOpensByItself = 60;  // seconds
constexpr float kBossWakesAt = 23;    // units from the middle of his zone
constexpr float kBetweenLeaps = .1f;  // seconds
constexpr float kToTheWindow = .3f;   // seconds from the leap to the crash
constexpr float kHighFloor = 2;       // whoever leaps from above it comes through a window

std::vector<int> AllOf(const std::vector<List<int>>& groups) {
  std::vector<int> ids;
  for (const List<int>& group : groups) ids.insert(ids.end(), group.begin(), group.end());
  return ids;
}

SceneObject* Part(const char* root, const std::string& name) {
  const SceneObject* parent = World::Find(root);
  SceneObject* part = parent ? parent->Child(name) : nullptr;
  if (!part) Error("EscapeGameRule", "the scene has no {}/{}", root, name);
  return part;
}

SceneObject* Part(const char* root, int number) {  // from 1; a row writes 0 for none
  const SceneObject* parent = World::Find(root);
  if (parent && number >= 1 && number <= parent->ChildCount()) return parent->Child(number - 1);
  if (number != 0) Error("EscapeGameRule", "the scene has no point {} of {}", number, root);
  return nullptr;
}

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void EscapeGameRule::Init(int stageId) {
  _stage_id = stageId;
  _stage_data = ReadStageStaticData::_instance->GetDataByID(stageId);
  MendBadExit();
  FindTheWay();
  LayOutPickups();
  for (int point : _stage_data._landing_point_list)
    if (const SceneObject* place = Part("RoleLandPoints", point))
      SoldierMgr::_instance->InitLandRoleByPoint(place->Position());
  CountZones("ZombieKenShi", _stage_data._normal_point_list, _stage_data._time_list,
             "啃食僵尸数据点序列超出数量序列");
  CountZones("ZombieYouZou", _stage_data._move_point_list, _stage_data._move_time_list,
             "游荡僵尸数据点序列超出数量序列");
  CountZones("ZombieTiaoLou", _stage_data._jump_point_list, _stage_data._jump_time_list,
             "跳跃僵尸数据点序列超出数量序列");
  CloseStreets();
  AddNormalMonster();
  AddEliteMonster();
  AddBOSSMonster();
  if (GamingUI::_instance) GamingUI::_instance->InitGameUI();
}

// In place of an exit that the scene lacks: its first one, with every street open.
void EscapeGameRule::MendBadExit() {
  if (Part("EndCheck", _stage_data.End_Index)) return;
  if (const SceneObject* first = Part("EndCheck", 1)) _stage_data.End_Index = first->name;
  _stage_data.Obstacle = "";
}

void EscapeGameRule::FindTheWay() {
  if (const SceneObject* start = Part("PlayerSpawn", _stage_data.Start_Index)) {
    m_StartPoint = start->Position() * vec3(1, 0, 1);
    SoldierMgr::_instance->_BirthPoint = m_StartPoint;
  }
  m_End = Part("EndCheck", _stage_data.End_Index);
  if (!m_End) return;
  m_End->Show(true);
  m_EndPoint = m_End->Position();
  if (m_FXEndPoint) {
    m_FXEndPoint->SetPosition(m_EndPoint);
    m_FXEndPoint->Show(true);
  }
  if (SceneObject* rescue = Part("EndBuilding", _stage_data.End_Index)) {
    rescue->Show(true);
    ride_ = rescue->Below<EscapeRide>();
  }
  ways_out_ = Part("EndSoldiers", _stage_data.End_Index);
  if (!ways_out_) return;
  for (const SceneObject* place : ways_out_->Children())
    if (Soldier* friendly = SoldierMgr::_instance->InitEndPointRoleByPoint(place->Position()))
      m_EndSoldierList.push_back(friendly);
}

// The last child of a group stays free, unless it is the only one.
void EscapeGameRule::LayOutPickups() {
  const auto& rewards = _stage_data._reward_list;
  for (int i = 0; i < std::min(_stage_data._reward_point_list.Count(), rewards.Count()); i++) {
    const SceneObject* group = Part("PickPoints", _stage_data._reward_point_list[i]);
    if (!group || group->ChildCount() == 0 || !DropItemManage::_instance) continue;
    const int places = std::max(group->ChildCount() - 1, 1);
    for (int drop = 0; drop < rewards[i]._number; drop++)
      DropItemManage::_instance->DropItemByType(static_cast<DropType>(rewards[i]._type),
                                                rewards[i]._price,
                                                group->Child(drop % places)->Position());
  }
}

void EscapeGameRule::CountZones(const char* root, const Zones& zones,
                                const List<DataStruct::StageTime>& counts, const char* tooFew) {
  for (int i = 0; i < zones.Count(); i++) {
    SceneObject* zone = Part(root, zones[i]);
    if (i >= counts.Count())
      Warn("EscapeGameRule", "{}", tooFew);
    else if (zone)
      zone->Get<EscapeMonstersGroup>()->counts = counts[i];
  }
}

void EscapeGameRule::CloseStreets() {
  const SceneObject* blocks = World::Find("Roadblock");
  std::istringstream names(_stage_data.Obstacle);
  for (std::string name; std::getline(names, name, '|');) {
    if (SceneObject* block = blocks ? blocks->Child(name) : nullptr)
      block->Show(true);
    else
      Warn("EscapeGameRule", "路障数据超出场景路障上限");
  }
}

void EscapeGameRule::AddNormalMonster() {
  AddTemplates(AllOf(_stage_data._monster_list), "Prefab/Monster/Monster_", _n_monster);
}
void EscapeGameRule::AddEliteMonster() {
  AddTemplates(AllOf(_stage_data._elite_list), "Prefab/Monster/Elite/Elite_", _e_monster);
}
void EscapeGameRule::AddBOSSMonster() {
  AddTemplates(AllOf(_stage_data._boss_list), "Prefab/Monster/Boss/Boss_", _b_monster);
}

// ------------------------------------------------------------------------------------- a frame
void EscapeGameRule::Update() {
  if (!m_MoveMiddleEndFlag) m_MoveMiddleEndFlag = IsDue(m_StartTime, kOpensByItself);
  if (const SceneObject* captain = Captain(); captain && GamingUI::_instance)
    GamingUI::_instance->UpdataKillText(
        static_cast<int>(glm::distance(captain->Position(), m_EndPoint)) + 1, false);
  for (const Ref<Soldier>& friendly : m_EndSoldierList)  // they look out for us
    if (friendly && m_End && !friendly->Get<RoleController>()->_look_target_obj)
      friendly->object->LookAt(m_EndPoint);
}

// ------------------------------------------------------------------------------------- the dead
void EscapeGameRule::Fill(EscapeMonstersGroup& group, bool strolls) {
  SleepingZone& zone = *group.Get<SleepingZone>();
  const SceneObject* points = &*zone.SpawnPoints;
  auto [zombies, elites, bosses, heroes] = zone.counts;
  if (points->ChildCount() == 0) return;
  const auto add = [&](const Templates& kinds, vec3 place) {
    if (kinds.empty()) return;
    SceneObject* enemy = Make(Chance::Pick(kinds), place);
    if (!enemy) return;
    if (auto zombie = enemy->Get<CommonMonsterBase>()) {
      zombie->is_walk_state = strolls;
      enemy->SetEuler({0, static_cast<float>(Chance::Int(0, 360)), 0});
    }
    zone.m_Monsters.push_back(enemy);
  };
  const auto next = [&, &zombies = zombies, &elites = elites] {
    return points->Child((zombies + elites) % points->ChildCount())->Position();
  };
  while (zombies + elites > 0) {
    if (zombies > 0) {
      add(_n_monster, next());
      zombies--;
    }
    if (elites > 0) {
      add(_e_monster, next());
      elites--;
    }
  }
  if (bosses <= 0) return;
  zone.AttackTrigger->radius = kBossWakesAt;
  add(_b_monster, zone.BossPoint->Position());
}

void EscapeGameRule::ActiveMonster(EscapeMonstersGroup& zone) {
  bool isWarned = false;
  for (SceneObject* enemy : zone.m_Monsters) {
    if (!enemy) continue;
    Wake(enemy);
    if (enemy->Get<CommonMonsterBase>() || std::exchange(isWarned, true) || !GamingUI::_instance)
      continue;
    GamingUI::_instance->InitRedWarning();
  }
}

void EscapeGameRule::CreateJumpMonster(EscapeMonstersGroup& zone) {
  StartRoutine(&EscapeGameRule::Leap, Ref<LeapingZone>(zone.Get<LeapingZone>()));
}

Routine EscapeGameRule::Leap(Ref<LeapingZone> zone) {
  const Ref<SceneObject> starts = zone->starts, ends = zone->ends;
  if (starts->ChildCount() == 0 || ends->ChildCount() == 0) co_return;
  std::set<const SceneObject*> broken;
  for (int left = zone->counts._normal_number; left > 0; left--) {
    const SceneObject* from = Chance::Pick(starts->Children());
    const vec3 to = ends->Child((left - 1) % ends->ChildCount())->Position();
    SendLeaping(from->Position(), to);
    if (broken.insert(from).second)
      CallLater([this, at = from->Position(), to] { BreakOut(at, to); }, kToTheWindow);
    co_await Seconds(kBetweenLeaps);
  }
}

void EscapeGameRule::BreakOut(vec3 from, vec3 to) {
  const bool isWindow = std::abs(from.y - to.y) > kHighFloor;
  EffectSoundManager::PlaySingleMusic(isWindow ? EffectSoundType::破碎_玻璃
                                               : EffectSoundType::破碎_门板);
  ShowEffect(m_FXJump, from, 3, LookRotation((to - from) * vec3(1, 0, 1)));
}
