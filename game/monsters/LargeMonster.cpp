/*
 * Gives the common hunter a boss's life bar, a roar and a slam in place of the bite. Bite runs the
 * slam from warning ring to recovery and calls Crush at the moment of impact. Wounds are summed in
 * lost_ and reach the bar in batches through TellLoss.
 */
#include "game/monsters/LargeMonster.h"

#include <utility>

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "engine/time/Chance.h"
#include "engine/time/Tween.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/bosses/BossBlood.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/AnySound.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/Prey.h"

REGISTER(LargeMonster, CommonMonsterBase)

namespace {

constexpr float kComesDown = .55f;  // part of the leap
constexpr float kFeltWithin = 16;   // units
constexpr float kGather = .25f;     // seconds: a burst of shots makes one number
constexpr float kFlash = .3f;       // many shots hit it at once: it stays in its colours

// The ground trembles under the squad.
void ShakeNear(vec3 place) {
  const SceneObject* captain = Captain();
  if (captain && glm::distance(captain->Position(), place) < kFeltWithin)
    SoldierMgr::_instance->DOShakePosition();
}

}  // namespace

void LargeMonster::Created() {
  CommonMonsterBase::Created();
  // Added here because StartDetectionPlayer, MonsterDie and TellLoss use life_ without a check.
  life_ = object->Add<BossBlood>();
  if (MonsterManage::_instance && ArrowUITipControl::_instance)  // not when it poses in the menu
    ArrowUITipControl::_instance->AddArrowTip(object, ArrowUITipControl::kBoss);
}

void LargeMonster::StartDetectionPlayer() {
  CommonMonsterBase::StartDetectionPlayer();
  life_->InitBlood(_max_hp, false, bar, 0);
  ShowEffect(_roar_effect, object->Position(), 2);
  ShakeNear(object->Position());
}

void LargeMonster::MonsterBeHit(int64_t _attack_hp, RoleType _type, float _repel_number) {
  // Remembered so that only a hit that really took life makes it flash.
  const int64_t before = _hp;
  CommonMonsterBase::MonsterBeHit(_attack_hp, _type, 0);  // nobody pushes it
  if (!_is_death && _hp < before) _figure->SetValue("_HitBoss", vec4(kFlash));
}

void LargeMonster::ShowWound(int64_t wound) {
  // The first wound starts the timer and later ones only add to the sum: 30, 20 and 50 within a
  // quarter of a second show as one 100.
  lost_ = Add(lost_, wound);
  if (!IsCallPending(&LargeMonster::TellLoss)) CallLater(&LargeMonster::TellLoss, kGather);
}

void LargeMonster::TellLoss() {
  // Taking the sum also clears it, so the next batch starts from 0. After death nothing is told,
  // since MonsterDie has destroyed the bar.
  if (!_is_death) life_->ReduceBlood(std::exchange(lost_, 0), false, object->Position());
}

bool LargeMonster::MonsterDie(RoleType _type, bool _no_boom) {
  // The ring goes at once, without waiting for Bite to notice the death.
  danger->Show(false);
  life_->DestroyBlood();
  ShowEffect(_slam_effect, object->Position(), 3);
  EffectSoundManager::PlaySingleMusic(
      AnySound(EffectSoundType::boss死亡1, EffectSoundType::boss死亡2));
  ShakeNear(object->Position());
  return CommonMonsterBase::MonsterDie(_type, _no_boom);
}

Routine LargeMonster::Bite(Ref<SceneObject> target) {
  _is_can_attack = false;
  StopMove();
  _animation->Restart("slam");
  danger->Show(true);
  // Three ways out: death, a clip broken off, or 55% of the leap.
  co_await Until([this] {
    return _is_death || !_animation->IsPlaying("slam") || _animation->Progress() >= kComesDown;
  });
  danger->Show(false);
  // If another clip has cut the slam short, the blow is dropped and nobody is hurt.
  if (!_is_death && _animation->IsPlaying("slam")) Crush();
  co_await Until([this] { return _is_death || !_animation->IsPlaying("slam"); });
  // Released only once the clip is over, so the recovery after the impact still belongs to the
  // attack.
  is_attack = false;
  _target_obj = target;
}

void LargeMonster::Crush() {
  const vec3 place = object->Position();
  // The radius is read from the ring itself, so the area that hurts is the one that was shown.
  for (SceneObject* hero : PreyIn(Circle{place, danger->Get<Decal>()->radius}))
    Hurt(*hero, _attack_number);
  ShowEffect(_slam_effect, place, 3);
  EffectSoundManager::PlaySingleMusic3D(
      AnySound(EffectSoundType::boss重击1, EffectSoundType::boss重击2), _audio);
  ShakeNear(place);
}
