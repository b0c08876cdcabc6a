#include "game/heroes/HeroArrival.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/time/Timers.h"
#include "engine/time/Tween.h"
#include "game/battle/Mode.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/Layers.h"
#include "game/foundation/Walls.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(HeroArrival, HeroAim)

namespace {

constexpr float kFallHeight = 40, kHitsTheGround = 8;  // units; a second
constexpr float kSways = 1.4f, kSwings = 1.25f;        // units to each side; there and back
constexpr float kGetsUp = .35f;                        // seconds
constexpr float kJoinDistance = 5;
constexpr float kParachuteStays = 2.5f;        // seconds on the ground
constexpr float kBlowsOff = 5.7f, kCloth = 4;  // units; its width
constexpr int kHighestMerge = 3;
constexpr float kGrows = 1.2f, kSeenToGrow = .25f;  // by each; seconds
constexpr float kBounces = .7f, kWhite = .3f;       // seconds; part of them
constexpr float kFlat = .42f, kSwingsBack = 1.5f;   // of his height; times

}  // namespace

// ------------------------------------------------------------------------------------- landing
void HeroArrival::SetLandData(vec3 point) {
  _is_join = false;
  _is_land = true;
  _end_land_point = point;
  _start_land_point = point + vec3(0, kFallHeight, 0);
}

void HeroArrival::SetSurviveEndPointState() {
  _is_can_join = false;
  ShowIfThere(_parachute_obj, false);
}

void HeroArrival::StartLanding() {
  _role_move->canMove = false;
  _role_base->SetRoleAction(RoleAnimationType::StartParachute);
  if (_is_no_attack) WaitForCaptain();
  if (_parachute_obj) {
    const vec3 blowsOff = _parachute_obj->Right() * kBlowsOff;
    _parachute_obj->SetForward(ClearOfWalls(_end_land_point, blowsOff, kCloth));
    _parachute_obj->Show(_is_can_join);
    _parachute_obj->SetPosition(_role_obj->Position());
  }
  if (_is_can_join && _is_show_arrow && ArrowUITipControl::_instance)
    ArrowUITipControl::_instance->AddRoleIconTip(_role_obj, _role_type);
}

void HeroArrival::WaitForCaptain() {
  object->SetTag("Untagged");  // enemies let him wait
  object->SetLayer(Layer::Default);
  FacePlayer();
}

void HeroArrival::FacePlayer() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  object->SetForward(glm::cross(kUp, camera->object->Right()));
  _role_obj->SetRotation(object->Rotation());
}

// His canopy brakes him, he swings below it, and the ground stops him.
bool HeroArrival::Land() {
  if (!_is_land) return false;
  _land_time = std::min(_land_time + Time::delta, 1.f);
  const float left = 1 - _land_time;
  const float height = kHitsTheGround * left + (kFallHeight - kHitsTheGround) * std::pow(left, 5.f);
  const float aside = kSways * left * std::sin(left * kSwings * glm::two_pi<float>());
  _role_obj->SetPosition(_end_land_point + kUp * height + object->Right() * aside);
  if (_parachute_obj) _parachute_obj->SetPosition(_role_obj->Position());
  if (_land_time >= 1) TouchDown();
  return true;
}

void HeroArrival::TouchDown() {
  _is_land = false;
  _role_move->canMove = false;
  StartRoutine(&HeroArrival::DetectionEnemy);
  _role_base->SetRoleAction(RoleAnimationType::StopParachute);
  if (_parachute_obj) {
    _parachute_obj->SetParent(nullptr);
    if (auto animator = _parachute_obj->Get<Animator>()) animator->Play("Down");
    World::Destroy(_parachute_obj, kParachuteStays);
  }
  getsUp_ = kGetsUp;
  if (_is_can_join) {
    Unfold(_synthesis_range);
    FacePlayer();
    if (_role_base->_animator) _role_base->_animator->Hail(true);
  }
  if (_is_show_sos) ShowIfThere(_sos_obj, true);
  if (_is_no_attack) Unfold(_no_attack_effect);
}

// ------------------------------------------------------------------------------------- joining
// True: he merged into a comrade, and this unit is gone.
bool HeroArrival::JoinCaptain() {
  SoldierMgr* squad = SoldierMgr::_instance;
  if (_is_join || !_is_can_join || !squad || !squad->_captain) return false;
  if (getsUp_ > 0 && !CountDown(getsUp_)) return false;
  const vec3 away = _role_obj->Position() - squad->_captain->object->Position();
  if (glm::dot(away, away) >= kJoinDistance * kJoinDistance) return false;

  FoldUp(_synthesis_range);
  if (_role_base->_animator) _role_base->_animator->Hail(false);
  _is_join = _role_base->_is_join = true;
  _role_move->canMove = true;
  squad->JoinRole(object);
  Debug("heroes", "<color=green>==========join==========</color>");
  if (IsTowerBattle()) {
    DefenseStaticHelper::UpdateTimesAirDrop();
    Debug("heroes", "<color=green>守塔模式更新空投数量</color>");
  }
  if (IsGone()) return true;
  if (object->HasTag("Untagged")) {  // he waited idly; a stun goes on
    _is_no_attack = false;
    object->SetTag("Player");
    object->SetLayer(Layer::Player);
    FoldUp(_no_attack_effect);
  }
  ShowIfThere(_sos_obj, false);
  return false;
}

// ------------------------------------------------------------------------------------- merging
void HeroArrival::RoleSynthesis(float later) {
  if (_role_synthesis_level >= kHighestMerge) return;
  _role_synthesis_level++;
  object->SetScale(object->Scale() * kGrows);
  _grown /= kGrows;
  GrowHealth(1.5f);
  if (_role_base) {
    _role_base->_role_data.Attack =
        ToInt64(static_cast<float>(_role_base->_role_data.Attack) * 1.8f);
    _role_base->_role_data.Attack_Rate /= 1.25f;
  }
  CallLater(&HeroArrival::ShowMerge, later);
}

void HeroArrival::ShowMerge() {
  CountTo(this, _grown, 1, kSeenToGrow, [this](float part) { _grown = part; }).Ease(OutBack);
  CountTo(this, 0, 1, kBounces, [this](float part) { Bounce(part); }).Ease(Linear);
  ShowIfThere(_star_2_effect, _role_synthesis_level == 2);
  ShowIfThere(_star_3_effect, _role_synthesis_level == 3);
  _is_show_star = true;
  if (_synthesis_effect) _synthesis_effect->Play();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::士兵合成);
  EffectSoundManager::PlaySingleMusic(KindOf(_role_type).voice.merges);
}

// The other one leaps into him: he is white for a moment, pressed flat, then long.
void HeroArrival::Bounce(float part) {
  const float swing = std::cos(part * kSwingsBack * glm::two_pi<float>());
  const float tall = 1 - kFlat * (1 - part) * swing, wide = 1 / std::sqrt(tall);
  _squash = {wide, tall, wide};
  Flash("_HitBoss", 2 * Clamp01(1 - part / kWhite));
}

// His signs close where he stood.
void HeroArrival::RoleSynthesisDisappear() {
  constexpr float kCloses = .3f;
  for (SceneObject* sign : {_synthesis_range.get(), _no_attack_effect.get()}) {
    if (!sign || !sign->IsVisible()) continue;
    sign->SetParent(nullptr);
    FoldUp(sign);
    World::Destroy(sign, kCloses);
  }
  World::Destroy(object->Parent());
}

void HeroArrival::TurnStars() {
  const Camera* camera = _is_show_star ? Camera::Main() : nullptr;
  if (!camera) return;
  for (const auto& star : {_star_2_effect, _star_3_effect})
    if (star) star->LookAt(camera->object->Position());
}
