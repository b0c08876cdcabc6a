#include "game/battle/drops/DropItemData.h"

#include <limits>

#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/battle/drops/DropKind.h"
#include "game/battle/hud/PickupControl.h"
#include "game/foundation/Distance.h"
#include "game/foundation/Walls.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/Prey.h"

REGISTER(DropItemData, Component)

namespace {

constexpr int kArcPoints = 30;
constexpr float kFlight = 3;  // of its way a second
constexpr float kSparks = 2;  // seconds that it stays for its pickup effect
constexpr float kBlinks = 3;  // seconds before it has gone bad
constexpr float kReach = 5;   // of others than the leader, for what is used where it lies
constexpr int kMeal = 10;     // percent of a hero's life

}  // namespace

void DropItemData::SetDataByType(DropType type, int number) {
  _drop_type = type;
  _drop_number = number;
  _is_can_time = Kind().rests;
  _is_can_get = _is_can_time == 0;
}

const DropKind& DropItemData::Kind() const { return DropKind::Of(_drop_type); }

void DropItemData::Started() {
  if (!_target_obj) _target_obj = Captain();
}

// Hops out in an arc, to one side or straight up and down.
Routine DropItemData::MoveByBeizer(bool spread) {
  const vec3 start = object->Position();
  vec3 away{0};
  if (spread) away = {Chance::Float(.1f, 3), 0, Chance::Float(.1f, 3)};
  if (Chance::Int(0, 2)) away.x = -away.x;
  if (Chance::Int(0, 2)) away.z = -away.z;
  away = ClearOfWalls(start, away);  // nobody would see it in a house
  const vec3 top = start + away * .5f + kUp * (spread ? 5.f : 3.f);
  for (int i = 1; i <= kArcPoints; i++) {
    object->SetPosition(Bezier(start, top, start + away, static_cast<float>(i) / kArcPoints));
    co_await Seconds(.016f);
  }
  _start_point = start + away;
  is_bezier_over = true;
  if (_down_effect) _down_effect->Show(true);
  CallLater(&DropItemData::ShowBuffEffect, .5f);
}

void DropItemData::ShowBuffEffect() {
  if (_buff_effect && !is_to_target) _buff_effect->Show(true);
}

void DropItemData::Update() {
  if (!is_bezier_over || is_move_over) return;
  if (!_is_can_get) _is_can_get = CountDown(_is_can_time);
  if (!_target_obj) _target_obj = Captain();
  if (!_target_obj) return;
  object->Turn(kUp, 5);
  if (is_to_target)
    Fly();
  else
    Lie();
}

void DropItemData::Fly() {
  if (Kind().use) return Finish(true);
  _move_pro += kFlight * Time::delta;
  object->SetPosition(Lerp(_start_point, _target_obj->Position(), _move_pro));
  if (_move_pro >= 1) Finish(true);
}

void DropItemData::Lie() {
  const auto range = static_cast<float>(Kind().range);
  is_to_target =
      _is_can_get && Distance2(_target_obj->Position(), object->Position()) < range * range;
  if (RulesNow().dropsStay) return;
  const bool isTime = CountDown(_time_cd), spoils = Kind().spoils;
  if (spoils && _time_cd <= kBlinks && !_is_blink) StartRoutine(&DropItemData::Starblink);
  if (isTime) Finish(!spoils);
}

Routine DropItemData::Starblink() {
  _is_blink = true;
  for (bool on = false; !is_move_over; on = !on) {
    _get_obj->Show(on);
    co_await Seconds(.2f);
  }
}

void DropItemData::Finish(bool rewarded) {
  is_move_over = true;
  if (rewarded)
    RewardDrop();
  else if (DropItemManage::_instance)
    DropItemManage::_instance->RemoveDrop(object);
  World::Destroy(object, rewarded && Kind().sparkles ? kSparks : 0);
}

void DropItemData::SetTargetAndGet(SceneObject* collector) {
  if (Kind().use) {
    if (!is_move_over && Distance2(collector->Position(), object->Position()) < kReach * kReach)
      Finish(true);
  } else if (!_is_change_target) {
    _is_change_target = true;
    if (is_to_target) ShowFlight(object, object->Position());
    _target_obj = collector;
    is_to_target = true;
  }
}

// ------------------------------------------------------------------------------------- rewards
int64_t DropItemData::Credit(DropType type, int64_t number) {
  StageDataManage* battle = StageDataManage::_instance;
  const auto count = DropKind::Of(type).count;
  return battle && count ? count(*battle, number) : number;
}

void DropItemData::Collect(DropType type, int64_t number) {
  const int64_t worth = Credit(type, number);
  if (PickupControl::_instence) PickupControl::_instence->DropTip(type, worth);
  PlaySoundNamed("金币_小");  // in a battle only: the last ones arrive on the way home
}

void DropItemData::RewardDrop() {
  if (_is_receive) return;
  _is_receive = true;
  if (DropItemManage::_instance) DropItemManage::_instance->RemoveDrop(object);
  if (Kind().sparkles) {
    if (_get_obj) _get_obj->Show(false);
    if (_get_effect) _get_effect->Show(true);
  }
  if (const auto use = Kind().use) return use(*this);
  Collect(_drop_type, _drop_number);
}

void DropItemData::GameOverDrop() {
  if (_is_receive) return;
  _is_receive = true;
  Credit(_drop_type, _drop_number);
}

// Feeds the hero who needs it most.
void DropItemData::RestoreHPByOne() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::吃鸡腿);
  if (!SoldierMgr::_instance) return;
  RoleController* weakest = nullptr;
  double least = 1;
  for (Soldier* soldier : SoldierMgr::_instance->_soldiers) {
    RoleController* hero = soldier ? soldier->Get<RoleController>() : nullptr;
    if (!hero || hero->_role_max_hp <= 0) continue;
    const double left =
        static_cast<double>(hero->_role_hp) / static_cast<double>(hero->_role_max_hp);
    if (left >= least) continue;
    least = left;
    weakest = hero;
  }
  if (!weakest) return;
  weakest->RestoreHP(kMeal);
  ShowEffectOn(*weakest->object, _get_effect, 1);
}
