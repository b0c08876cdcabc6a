/*
 * Takes a monster from a hit to its end. MonsterBeHit cuts the life, then either shows the hit and
 * may start a knock-back, or drops loot and hands over to MonsterDie, which reports the death and
 * lets it burst or fall. EnemyRepel and SetflyPoint only set a start and an end; BeKnockedBack and
 * FlyBack move the object one step per call, and both keep their progress in _repel_pro.
 */
#include "engine/animation/ClipPlayer.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/render/Figure.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/battle/hud/EnemyDirectTip.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/GM.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/Loot.h"

using DataStruct::RoleType;

namespace {

constexpr float kShareOfLife = .08f;      // that a negative attack takes
constexpr float kZombieSparkPause = .5f;  // seconds
constexpr float kZombieChest = 1.5f;      // height of the sparks
constexpr float kFlashLasts = .09f;       // seconds: a burst of fire makes it flicker, not vanish
constexpr float kFlashStrength = .6f;
constexpr float kBursts = .7f;      // of all deaths
constexpr int kKillsForAMeal = 20;  // with a cook in the squad
constexpr float kGone = 3;          // seconds after death

bool AreSparksHidden() { return GM::_instance && GM::_instance->m_HideHitEffect(); }

}  // namespace

// _is_death is set before the loot and MonsterDie, so a further hit is turned away at the top. A
// blow of 0 shows no number but still flashes and may push.
void CommonMonsterBase::MonsterBeHit(int64_t _attack_hp, RoleType _type, float _repel_number) {
  if (_no_attack_time > 0 || _is_death) return;
  const int64_t blow = Felt(_attack_hp);
  // The share is of the life left, not of the full life: at 1000 a negative blow takes 80, and the
  // next one is reckoned from 920.
  const int64_t wound = blow < 0 ? ToInt64(static_cast<float>(_hp) * kShareOfLife) : blow;
  _hp = Add(_hp, -wound);
  if (wound > 0) ShowWound(wound);
  if (_hp <= 0) {
    _is_death = true;
    if (StageDataManage::_instance && StageDataManage::_instance->_is_monster_drop) DropItem();
    MonsterDie(_type, false);
    return;
  }
  if (KindOf(_type).pushesBack) EnemyRepel(_repel_number);
  ShowHit();
}

void CommonMonsterBase::ShowHit() {
  Flash();
  if (Time::now <= BeHitTimePass) return;
  BeHitTimePass = Time::now + kZombieSparkPause;
  ShowSpark(3);
}

void CommonMonsterBase::ShowSpark(float seconds) {
  if (!AreSparksHidden()) ShowEffect(_hit_effect, object->Position() + kUp * kZombieChest, seconds);
}

void CommonMonsterBase::Flash() {
  // A hit during a flash neither prolongs it nor makes the figure reel again: after hits at 0 and
  // .05 seconds the flash still ends at .09.
  if (IsCallPending(&CommonMonsterBase::EndFlash)) return;
  _figure->SetValue("_HitBoss", vec4(kFlashStrength));
  if (_target_obj) _figure->Reel(object->Position() - _target_obj->Position());
  CallLater(&CommonMonsterBase::EndFlash, kFlashLasts);
}

void CommonMonsterBase::EndFlash() { _figure->SetValue("_HitBoss", vec4(0)); }

void CommonMonsterBase::DropItem() {
  DropLoot(ReadMonsterTable::_Instance->GetDataByID(_monster_id), object->Position());
}

// -------------------------------------------------------------------------------- knock-back
void CommonMonsterBase::EnemyRepel(float _repel) {
  // One push at a time: is_Repel bars a second while it moves, and _repel_time, which
  // BeKnockedBack counts down only after the push, bars it a while longer.
  if (_is_death || !_target_obj || is_Repel || _repel_time > 0) return;
  is_Repel = true;
  _repel_pro = 0;
  _repel_time = 1;
  _repel_startPoint = object->Position();
  // The target's distance plays no part, as the direction is normalized: from z 0, with the target
  // at z 5, a repel of 2 ends at z -2.
  _repel_point =
      _repel_startPoint - Normalized(_target_obj->Position() - _repel_startPoint) * _repel;
  _mesh_agent->isStopped = true;
}

void CommonMonsterBase::BeKnockedBack() {
  if (!is_Repel) {
    CountDown(_repel_time);
    return;
  }
  // Progress goes by calls, not by seconds: about ten of them finish the push and let the agent
  // walk again.
  _repel_pro += .1f;
  object->SetPosition(Lerp(_repel_startPoint, _repel_point, _repel_pro));
  if (_repel_pro < 1) return;
  is_Repel = false;
  _mesh_agent->isStopped = false;
}

// -------------------------------------------------------------------------------------- death
void CommonMonsterBase::ReportDeath(RoleType killer) const {
  StageDataManage& battle = *StageDataManage::_instance;
  switch (ReadMonsterTable::_Instance->GetDataByID(_monster_id).Type) {
    case DataStruct::MonsterType::Elite:
      return battle.Kill_ELITE();
    case DataStruct::MonsterType::Boss:
      return battle.Kill_BOSS();
    case DataStruct::MonsterType::Normal:
      return battle.Kill_NORMAL(killer);
  }
}

// Returns whether it burst, which an override can build on. The report comes before DropMeal,
// which reads the number of kills from the same StageDataManage. The object stays for kGone
// seconds either way.
bool CommonMonsterBase::MonsterDie(RoleType _type, bool _no_boom) {
  if (MonsterManage::_instance) MonsterManage::_instance->MonsterDeath();
  if (StageDataManage::_instance) ReportDeath(_type);
  DropMeal();
  EndBuffs();
  if (_temporary_effect) World::Destroy(_temporary_effect);
  if (_shadow) _shadow->Show(false);
  if (auto mark = Get<EnemyDirectTip>()) mark->DestroyDirect();
  _cap_col->Enable(false);

  const bool bursts = !_no_boom && !AreSparksHidden() && Chance::Float(0, 1) <= kBursts;
  ShowSpark(2);
  if (bursts)
    Burst();
  else
    Fall(_type);
  World::Destroy(object, kGone);
  return bursts;
}

// The cook makes something of every twentieth.
void CommonMonsterBase::DropMeal() {
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (!squad || !squad->InspectRoleType(RoleType::Role_Cook) || !StageDataManage::_instance ||
      !DropItemManage::_instance)
    return;
  const int kills = StageDataManage::_instance->GetAllKillNumber();
  if (kills > 0 && kills % kKillsForAMeal == 0)
    DropItemManage::_instance->DropItemByType(DropType::MEAT, 1, object->Position());
}

void CommonMonsterBase::Burst() {
  if (Chance::Int(0, 2) == 0)
    EffectSoundManager::PlaySingleMusic3D(EffectSoundType::僵尸爆浆, _audio);
  ShowEffect(_monster_die_effect, object->Position(), 2, object->LocalRotation());
  _figure->Enable(false);
  _mesh_agent->Enable(false);  // nobody walks round what has gone
}

void CommonMonsterBase::Fall(RoleType killer) {
  if (Chance::Int(0, 5) == 0)
    EffectSoundManager::PlaySingleMusic3D(
        Chance::Int(0, 3) == 0 ? EffectSoundType::僵尸_死亡2 : EffectSoundType::僵尸_死亡1, _audio);
  std::string_view clip = KindOf(killer).fells;
  // Tested before _falls replaces the clip, so a monster with its own fall is still thrown when
  // the killer's clip is Die3.
  if (clip == "Die3") {
    SetflyPoint();
    _is_fly = _target_obj != nullptr;
  }
  if (!_falls.empty()) clip = _falls;
  _animation->Restart(clip);
  CallRepeating(&CommonMonsterBase::DieSink, 1, .1f);
  object->SetLayer(Layer::Grounds);
  StopMove();
}

void CommonMonsterBase::DieSink() {
  _mesh_agent->Enable(false);
  object->Move({0, -.05f, 0});
}

// Heavy weapons throw it away from whom it was after.
void CommonMonsterBase::SetflyPoint() {
  _mesh_agent->isStopped = true;
  _cap_col->Enable(false);
  if (!_target_obj) return;
  _fly_start_point = object->Position();
  _fly_end_point = _fly_start_point - Normalized(_target_obj->Position() - _fly_start_point) *
                                          float(Chance::Int(2, 8));
  // Keeps the flight level. Height still counts in the direction: with the target 3 units off and
  // 4 above, a draw of 5 carries it only 3 units along the ground.
  _fly_end_point.y = _fly_start_point.y;
}

bool CommonMonsterBase::FlyBack() {
  if (!_is_fly) return false;
  const bool begins = object->Position() == _fly_start_point;
  // The flight goes on from where a knock-back left _repel_pro. A monster never pushed starts at 0
  // and needs about twenty calls; after a completed push it starts near 1 and finishes in the
  // first call, which is when FlyFrom is used.
  _repel_pro += .05f;
  object->SetPosition(Lerp(_fly_start_point, _fly_end_point, _repel_pro));
  if (begins && _repel_pro > .1f) _figure->FlyFrom(_fly_start_point);  // it was knocked back before
  _is_fly = _repel_pro < 1;
  return true;
}
