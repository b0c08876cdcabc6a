#include <algorithm>
#include <cmath>

#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/time/Chance.h"
#include "engine/time/Tween.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/services/SdkHelper.h"

namespace {

constexpr float kNearest = 10, kFarthest = 15;     // units from the captain at which heroes drop in
constexpr float kApart = 2;                        // ... and from who waits there
constexpr float kLeaps = .28f, kStarsFade = .6f;   // seconds
constexpr float kChest = 1.4f, kLeapsHigh = 2.5f;  // units

// -8 to -5, one time in three 5 to 8
float BesideTheTower() {
  const float distance = Chance::Float(5, 8);
  return Chance::Int(0, 3) == 2 ? distance : -distance;
}

bool MayMerge(const Soldier& a, const Soldier& b) {
  const RoleController *one = a.Get<RoleController>(), *other = b.Get<RoleController>();
  return one->_role_type == other->_role_type &&
         one->_role_synthesis_level == other->_role_synthesis_level &&
         one->_role_synthesis_level < 3;
}

// The rules are done with who goes: his likeness leaps into who grows by him.
void LeapInto(const SceneObject& who, const SceneObject& comrade) {
  const Figure* figure = who.Below<Figure>();
  if (!figure) return;
  const vec3 from = who.Position();
  SceneObject* stars = ShowEffect(LoadTemplate("Prefab/Effect/MergeStars"), from + kUp * kChest,
                                  kLeaps + kStarsFade);
  SceneObject* twin = World::New(who.name, stars);
  Figure* seen = twin->Add<Figure>();
  seen->LookLike(*figure);
  seen->clips = "fall:20";
  twin->SetForward(comrade.Position() - from);
  auto leap = [=, size = who.Scale(), to = Ref(&comrade),
               end = comrade.Position()](float way) mutable {
    if (to) end = to->Position();  // he runs on
    stars->SetPosition(Lerp(from, end, way) + kUp * (kChest + 4 * kLeapsHigh * way * (1 - way)));
    const float left = way < 1 ? 1 - std::pow(way, 4.f) * .6f : 0;
    twin->SetScale(size * left);
    twin->SetLocalPosition(-kUp * (kChest * left));
  };
  leap(0);
  CountTo(stars, 0, 1, kLeaps, leap).Ease(Linear);
}

}  // namespace

bool SoldierMgr::IsShowcase() const {
  const int stage = UIDatamManager::_instance ? UIDatamManager::_instance->Now_Select_Map->_id : 0;
  return SdkHelper::GetIsbCashActorForFaLL() && (stage == 0 || (stage >= 1001 && stage <= 1003));
}

// ----------------------------------------------------------------------------------- dropping in
void SoldierMgr::UpdateRoleCreatePoint() {
  _role_create_point.clear();
  const MonsterManage* spawner = MonsterManage::_instance;
  if (!spawner) return;
  if (IsTowerBattle()) {
    const float x = BesideTheTower();
    _role_create_point.push_back(spawner->object->Position() + vec3(x, 0, BesideTheTower()));
    return;
  }
  const vec3 captain = HandleOnGetCaptainPosition();
  for (const vec3 point : spawner->_monster_create_point) {
    const float away2 = glm::dot(point - captain, point - captain);
    if (away2 > kNearest * kNearest && away2 < kFarthest * kFarthest)
      _role_create_point.push_back(point);
  }
}

// None when there is no free place, or nobody to come for him: who is waiting for a revive.
Soldier* SoldierMgr::DropSomewhere() {
  if (!_captain) return nullptr;
  UpdateRoleCreatePoint();
  if (_role_create_point.empty()) return nullptr;
  const vec3 point = Chance::Pick(_role_create_point);
  for (const Ref<Soldier>& waiting : _land_solid_list)
    if (waiting && glm::distance(waiting->object->Position(), point) < kApart) return nullptr;
  return NewLandingUnit(point);
}

Soldier* SoldierMgr::NewLandingUnit(vec3 point) {
  Soldier* soldier = NewUnit(point, static_cast<int>(_land_solid_list.size()));
  _land_solid_list.push_back(soldier);
  soldier->Get<RoleController>()->SetLandData(point);
  Listen(soldier);
  return soldier;
}

// Of the line-up, among those who have a model.
SoldierMgr::RoleType SoldierMgr::RandomHero() const {
  std::vector<RoleType> heroes =
      RolesDataManage::_instance->GetUnlockRole(RolesDataManage::LineUp).Items();
  std::erase_if(heroes, [&](RoleType type) { return !_solid_list.contains(type); });
  return heroes.empty() ? RoleType::No_Role : Chance::Pick(heroes);
}

bool SoldierMgr::InitLandRole() {
  if (_solid_list.empty()) return false;
  Soldier* soldier = DropSomewhere();
  if (!soldier) return false;
  RoleController* hero = soldier->Get<RoleController>();
  constexpr RoleType kShowcase[] = {RoleType::Role_Signalman, RoleType::Role_Ninja,
                                    RoleType::Role_Doc};
  if (IsShowcase() && LandRoleInt < 3) hero->SetRoleModel2(kShowcase[LandRoleInt++]);
  if (!hero->_role_create_obj) hero->SetRoleModel(RandomHero());
  hero->_is_no_attack = true;
  return true;
}

void SoldierMgr::InitLandRoleInDefense() {
  if (!IsTowerBattle()) return;
  const RoleType type = RolesDataManage::_instance->GetUnLockRoleButNotBattle();
  if (!_solid_list.contains(type)) return;
  Soldier* soldier = DropSomewhere();
  if (!soldier) return;
  DefenseStaticHelper::AddBattledRole(type);
  soldier->Get<RoleController>()->SetRoleModel(type);
  soldier->Get<RoleController>()->_is_no_attack = true;
}

void SoldierMgr::InitLandRoleByPoint(vec3 point) {
  if (_solid_list.empty()) return;
  RoleController* hero = NewLandingUnit(point)->Get<RoleController>();
  hero->SetRoleModel(RandomHero());
  hero->_is_show_arrow = false;
}

Soldier* SoldierMgr::InitEndPointRoleByPoint(vec3 point) {
  if (_solid_list.empty()) return nullptr;
  Soldier* soldier = NewUnit(point, 0);
  RoleController* hero = soldier->Get<RoleController>();
  hero->_escape_rule_role = true;
  hero->SetLandData(point);
  hero->SetRoleModel(RandomHero());
  hero->SetSurviveEndPointState();
  hero->StopUsedSkill();
  Listen(soldier);
  return soldier;
}

// ------------------------------------------------------------------------------ joining, merging
void SoldierMgr::JoinRole(SceneObject* unit) {
  Soldier* newcomer = unit->Get<Soldier>();
  const auto match =
      std::find_if(_soldiers.begin(), _soldiers.end(),
                   [&](const Ref<Soldier>& member) { return MayMerge(*member, *newcomer); });
  if (match != _soldiers.end()) {
    Merge(*match, newcomer);
    RoleSynthesis(unit->Get<RoleController>()->_role_type);
  } else {
    std::erase(_land_solid_list, Ref<Soldier>(newcomer));
    _soldiers.push_back(newcomer);
  }
  Renumber();
  _onFormationChange(FormationType::Surround);
  if (TaskDataManage::_instance)
    TaskDataManage::_instance->CompleteTask(DataStruct::TaskType::JoIn_In_Number, 1, 0, true);
  if (AchievementManager::_instance)
    AchievementManager::_instance->CompleteAchievementByType(
        DataStruct::AchievementType::JoIn_In_Number, 1, 0, true);
  ShowAndHide();
}

// After a merge two of the next level may stand side by side. One merge a call.
void SoldierMgr::RoleSynthesis(RoleType type) {
  for (size_t i = 0; i < _soldiers.size(); i++) {
    if (_soldiers[i]->Get<RoleController>()->_role_type != type) continue;
    for (size_t k = i + 1; k < _soldiers.size(); k++)
      if (MayMerge(*_soldiers[i], *_soldiers[k])) return Merge(_soldiers[i], _soldiers[k]);
  }
}

void SoldierMgr::Merge(Soldier* stays, Soldier* goes) {
  Forget(goes);
  RoleController &hero = *stays->Get<RoleController>(), &comrade = *goes->Get<RoleController>();
  if (hero._role_base && comrade._role_base) hero._role_base->TakeOver(*comrade._role_base);
  LeapInto(*comrade._role_obj, *hero.object);
  hero.RoleSynthesis(kLeaps);
  comrade.RoleSynthesisDisappear();
}

void SoldierMgr::UpStarAllRole() {
  for (const Ref<Soldier>& soldier : _soldiers)
    if (soldier) soldier->Get<RoleController>()->RoleSynthesis();
}
