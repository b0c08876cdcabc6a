/*
 * Gives a shield hit points of its own and an end in time. Each frame Update takes over the hit
 * noted in the hero's controller, then breaks the shield if its points or its time have run out.
 * Breaking ends the hero's invincibility, slows the enemies and removes the object a little later.
 * The shield must hang below the hero's controller.
 */
#include "game/heroes/kinds/Hudun_Logic.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "game/bosses/BossBlood.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/kinds/FrozenLogic.h"

REGISTER(Hudun_Logic, Component)

namespace {
constexpr float kPiecesFly = .5f;    // seconds
constexpr float kShareOfHit = .05f;  // of what the hero has: a hit below 0 stands for that
}  // namespace

void Hudun_Logic::Started() {
  _data = object->Above<RoleController>();
  _data->GetTmpHP();  // what hit him before does not count
  Max_hp = cur_hp = ToInt64(FrozenLogic::hp_Translate_Rate * static_cast<float>(_data->_role_hp));
  m_Blood = object->Add<BossBlood>();
  m_Blood->InitBlood(Max_hp, false, m_BloodUI, 0);
  ends_ = Time::now + FrozenLogic::_hfz_time;
}

void Hudun_Logic::Update() {
  if (broken_) return;
  TakeHits();
  if (cur_hp <= 0 || Time::now > ends_) Hudun_Destroy();
}

void Hudun_Logic::TakeHits() {
  const auto [hit, isNew] = _data->GetTmpHP();
  if (!isNew) return;
  // With 1000 points in _role_hp, a hit below 0 costs the shield 50.
  const int64_t taken = hit >= 0 ? hit : ToInt64(kShareOfHit * static_cast<float>(_data->_role_hp));
  cur_hp = Add(cur_hp, -taken);
  m_Blood->ReduceBlood(taken, false, vec3(0));
}

void Hudun_Logic::Hudun_Destroy() {
  // The object lives on for half a second while the pieces fly; the flag keeps Update from
  // breaking it again.
  broken_ = true;
  _data->_invincible_time_hd = 0;
  _shell->Show(false);
  m_Blood->HideBlood();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::破碎_护盾);
  ShowEffect(Hudunpolie, object->Position(), 2);
  DownSpeed();
  World::Destroy(object, kPiecesFly);
}

void Hudun_Logic::DownSpeed() {
  // The circle is drawn around the hero, not the bubble.
  for (SceneObject* enemy : LiveEnemiesWithin(_data->object->Position(), SlowRange))
    SlowEnemy(*enemy, SlowValue, EffectSustainTime, _buffeffect_obj);
}
