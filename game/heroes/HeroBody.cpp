#include "game/heroes/HeroBody.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Particles.h"
#include "engine/render/Visual.h"
#include "engine/time/Timers.h"
#include "engine/time/Tween.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/Walls.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleBlood.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/GM.h"

REGISTER(HeroBody, Component)

namespace {

constexpr float kFlashSeconds = 0.2f;
constexpr float kShieldOpens = 0.25f;  // seconds, and as long to close

}  // namespace

// --------------------------------------------------------------------------------------- hits
void HeroBody::GetMaterials() {
  m_Materials.clear();
  for (Visual* visual : _role_obj->AllBelow<Visual>()) m_Materials.push_back(visual);
}

RoleBlood* HeroBody::Bar() const { return _role_obj ? _role_obj->Get<RoleBlood>() : nullptr; }

int64_t HeroBody::WoundOf(int64_t damage) const {
  const int64_t wound = ToInt64(_harm_reduction_pro * static_cast<float>(damage));
  return wound >= 0 ? wound : ToInt64(0.05f * static_cast<float>(_role_hp));
}

bool HeroBody::IsSafe() const {
  if (!HasStarted()) return true;  // he has no health yet
  const bool isShielded = (_invincible_time > 0 || _invincible_time_hd > 0) && !_is_revive;
  const bool isCheating = GM::_instance && GM::_instance->m_RoleInvincible();
  return !_is_can_join || isShielded || StageDataManage::IsOver() || isCheating || _is_death;
}

void HeroBody::HitPlayer(int64_t damage, bool playSound) {
  tmp_hp = damage;
  attack_new = true;
  if (_invincible_time > 0 && _bounce_effect && !_bounce_effect->IsPlaying())
    _bounce_effect->Play();
  if (IsSafe()) return;
  const int64_t wound = WoundOf(damage);
  if (RoleBlood* bar = Bar()) bar->ReduceBlood(wound);
  _role_hp = Add(_role_hp, -wound);
  if (!_is_revive) ShowBlow(wound);  // who comes back is weak, not hit
  if (_role_hp < 0) return Fall();
  if (_is_revive) return;
  if (GM::_instance && GM::_instance->m_HideHitEffect()) return;
  StopRoutine(&HeroBody::SetHitColor);
  StartRoutine(&HeroBody::SetHitColor);
  if (!playSound) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::玩家受击);
  if (SoldierMgr::IsCaptain(*object)) PlaySoundNamed("captain_hurt");
}

// Onto his back, where no house stands.
void HeroBody::Fall() {
  constexpr float kTall = 2.6f;  // units
  _is_death = true;
  const vec3 back = _role_obj->Forward() * -kTall;
  _role_obj->SetForward(-ClearOfWalls(_role_obj->Position(), back));
  if (_role_base) {
    _role_base->SetRoleAction(RoleAnimationType::StartDie);
    _role_base->StopAttack();
  }
  Death();
}

void HeroBody::ShowBlow(int64_t wound) {
  constexpr float kHeavy = .12f;  // of his life: bosses strike so
  if (GM::_instance && GM::_instance->m_HideHitEffect()) return;
  const bool isHeavy = static_cast<float>(wound) > kHeavy * static_cast<float>(_role_max_hp);
  if (isHeavy && _role_base && _role_base->_animator) _role_base->_animator->Stagger();
  if (auto figure = _role_obj->Below<Figure>(true)) figure->Reel(-_role_obj->Forward());
  if (_hit_effect && !_hit_effect->IsPlaying()) _hit_effect->Play();
}

std::pair<int64_t, bool> HeroBody::GetTmpHP() { return {tmp_hp, std::exchange(attack_new, false)}; }

void HeroBody::Flash(const char* how, float on) {
  for (const Ref<Visual>& visual : m_Materials)
    if (visual) visual->SetValue(how, vec4(on, 0, 0, 0));
}

void HeroBody::Disabled() {  // his model may still be seen
  for (const char* how : {"_HitRole", "_HitBoss"}) Flash(how, 0);
}

Routine HeroBody::SetHitColor() {
  Flash("_HitRole", 1);
  co_await Seconds(kFlashSeconds);
  Flash("_HitRole", 0);
}

void HeroBody::ContinuousDamage(float seconds, int64_t damage) {
  _continuous_all_time = seconds;
  _continuous_attack = damage;
}

// ------------------------------------------------------------------------------------- healing
void HeroBody::Heal(int64_t amount) {
  _role_hp = std::min(_role_max_hp, Add(_role_hp, amount));
  if (RoleBlood* bar = Bar()) bar->AddBlood(amount);
}

void HeroBody::RestoreHP(int64_t percent) {
  Heal(Add(Multiply(_role_max_hp / 100, percent), Multiply(_role_max_hp % 100, percent) / 100));
}

void HeroBody::RestoreHPbyVal(int64_t amount) { Heal(amount); }

void HeroBody::GrowHealth(float factor) {
  const int64_t more = ToInt64(static_cast<float>(_role_max_hp) * factor) - _role_max_hp;
  _role_max_hp = Add(_role_max_hp, more);
  _role_hp = Add(_role_hp, more);
  if (RoleBlood* bar = Bar()) bar->InitBlood(_role_max_hp, true);
}

// --------------------------------------------------------------------------------------- buffs
void HeroBody::Hudun(float seconds) {
  _invincible_time_hd = seconds;
  if (shield) GrowBubble(shield, 0.1f, seconds);
}

void HeroBody::Protect(const SceneObject* bubble, float seconds) {
  _invincible_time = std::max(_invincible_time, seconds);
  GrowBubble(bubble, 1.53f, seconds);
}

void HeroBody::GrowBubble(const SceneObject* effect, float height, float seconds) {
  const vec3 here = object->Position();
  const Ref<SceneObject> bubble =
      World::Instantiate(effect, vec3(here.x, height, here.z), kNoTurn, object);
  bubble->SetScale(0.1f);
  bubble->Show(true);
  signs_.push_back(bubble);
  Sequence()
      .Append(ScaleTo(bubble, 1, kShieldOpens).Ease(OutBack))
      .Wait(seconds)
      .Append(ScaleTo(bubble, 0.1f, kShieldOpens))
      .Call(bubble, [bubble] { World::Destroy(bubble.get()); });
}

vec3 HeroBody::SeenAt() const {
  const auto body = _role_obj ? _role_obj->Get<Figure>() : nullptr;
  return object->Position() + (body ? body->Flight() * vec3(1, 0, 1) : vec3(0));
}

void HeroBody::CarrySigns() {
  std::erase_if(signs_, [](const auto& sign) { return !sign; });
  for (SceneObject* sign : signs_) {
    const vec3 at = SeenAt();
    sign->SetPosition({at.x, sign->Position().y, at.z});
  }
}

void HeroBody::SlowDownBySpeed(float seconds, float factor) {
  _continuous_speed_all_time = seconds;
  _continuous_speed_scale = factor;
  ShowIfThere(_jia_shu_effect, factor > 1);
}

void HeroBody::AddBuffByObj(const SceneObject* effect, float seconds) {
  if (SceneObject* sign = ShowEffectOn(*object, effect, seconds)) signs_.push_back(sign);
}

void HeroBody::VertigoState(const SceneObject* effect, float seconds) {
  AddBuffByObj(effect, seconds);
  SlowDownBySpeed(seconds, 0);
  _is_no_attack = true;
  CancelCalls(&HeroBody::RecoveryNoAttackState);  // the end of an earlier one
  CallLater(&HeroBody::RecoveryNoAttackState, seconds);
}

// --------------------------------------------------------------------------------------- pulls
void HeroBody::MoveToPointByTime(vec3 end, float seconds) {
  _move_role_star_point = object->Position();
  _move_role_end_point = end;
  _move_role_all_time = seconds;
  _move_role_used_time = 0;
  _move_role_state = true;
}

bool HeroBody::BePulled() {
  if (!_move_role_state) return false;
  _move_role_used_time += Time::delta;
  const float part = _move_role_used_time / _move_role_all_time;
  object->SetPosition(Lerp(_move_role_star_point, _move_role_end_point, part));
  _role_obj->SetPosition(object->Position());
  if (part >= 1) _move_role_state = false;
  return true;
}

// ----------------------------------------------------------------------------- steps of a frame
void HeroBody::CutRevived() {
  if (!_is_revive) return;
  HitPlayer(ToInt64((1 - _revive_scale) * static_cast<float>(_role_max_hp)), false);
  _is_revive = false;
  if (_role_base && _role_base->_animator) _role_base->_animator->GetUp();
}

void HeroBody::RecoverFromShields() {
  for (float* left : {&_invincible_time, &_invincible_time_hd}) CountDown(*left);
}

void HeroBody::SufferAndRecover() {
  if (_continuous_all_time > 0) {
    CountDown(_continuous_all_time);
    if (IsDue(_continuous_time, _continuous_cd)) HitPlayer(_continuous_attack, true);
  }
  if (_continuous_speed_all_time > 0 && CountDown(_continuous_speed_all_time)) {
    _continuous_speed_scale = 1;
    if (_jia_shu_effect) _jia_shu_effect->Show(false);
  }
}
