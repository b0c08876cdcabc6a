#include "game/bosses/BossBlood.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/Load.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Visual.h"
#include "game/battle/hud/DropBlood.h"
#include "game/battle/scenery/TrackCamera.h"

REGISTER(BossBlood, Component)

namespace {

constexpr vec3 kNumberPlace{0, 10, 0}, kNumberSize{20, 3, 20};
constexpr float kShownSeconds = 4;
constexpr int kShieldSteps = 10;
constexpr float kBetweenNumbers = .2f;  // seconds

void Fill(SceneObject* bar, const char* child, float full) {
  SceneObject* part = bar ? bar->Child(child) : nullptr;
  if (Visual* visual = part ? part->Get<Visual>() : nullptr)
    visual->SetValue("_BloodValue", vec4(full, 0, 0, 0));
}

}  // namespace

void BossBlood::InitBlood(int64_t MaxHp, bool is_levelup, SceneObject* blood, int m_type) {
  if (blood && !Blood_Obj) Blood_Obj = blood;
  if (is_levelup) {
    now_blood = Add(MaxHp, Add(now_blood, -allblood));
  } else {
    now_blood = MaxHp;
    _type = m_type;
    is_death = false;
  }
  allblood = MaxHp;
  if (_type == 1)
    HideBlood();
  else
    ShowBlood();
  BloodControl();
}

void BossBlood::BloodControl() {
  const float full =
      allblood > 0 ? static_cast<float>(static_cast<double>(now_blood) / allblood) : 0;
  if (full <= 0) DestroyBlood();
  Fill(Blood_Obj, "红底", full);
}

void BossBlood::AddBlood(int64_t addblood) {
  now_blood = std::min(allblood, Add(now_blood, addblood));
  BloodControl();
  ShowForAWhile();
}

void BossBlood::ReduceBlood(int64_t reduceblood, bool is_crit, vec3 pos) {
  untold_ = Add(untold_, reduceblood);
  isCritical_ = isCritical_ || is_crit;
  if (!IsCallPending(&BossBlood::TellLoss)) TellLoss();
  now_blood = std::max<int64_t>(0, Add(now_blood, -reduceblood));
  BloodControl();
  ShowForAWhile();
}

void BossBlood::TellLoss() {
  const int64_t loss = std::exchange(untold_, 0);
  const bool isCritical = std::exchange(isCritical_, false);
  const Camera* camera = Camera::Main();
  if (loss <= 0 || !Blood_Obj || !camera || !DropBlood::_instence) return;
  const vec3 place(camera->WorldToScreen(Blood_Obj->Position() - kUp), 0);
  DropBlood::_instence->DropBloodInterface(isCritical, place, loss);
  CallLater(&BossBlood::TellLoss, kBetweenNumbers * DropBlood::_instence->Crowding());
}

void BossBlood::InitShield(float MaxHp, bool is_levelup) {
  if (!Blood_Obj) return;
  Shield_obj = Blood_Obj->Child("护盾");
  if (!Shield_obj) return Error(Blood_Obj->name, "this life bar has no '护盾' for the shield");
  Shield_obj->Show(true);
  Shield_now_blood = is_levelup ? Shield_now_blood + MaxHp - Shield_allblood : MaxHp;
  Shield_allblood = MaxHp;
  UpdataShield();
}

void BossBlood::ReduceShield(float reduceblood, bool is_crit, vec3 pos) {
  Shield_now_blood = std::max(0.f, Shield_now_blood - reduceblood);
  UpdataShield();
  ShowForAWhile();
}

// In tenths, taken upward: what holds is never shown as gone.
void BossBlood::UpdataShield() {
  if (!Shield_obj) return;
  const float tenths =
      Shield_allblood > 0 ? std::ceil(Shield_now_blood / Shield_allblood * kShieldSteps) : 0;
  if (tenths <= 0) Shield_obj->Show(false);
  Fill(Shield_obj, "护盾", tenths / kShieldSteps);
}

void BossBlood::HideBlood() {
  if (Blood_Obj) Blood_Obj->Show(false);
}

void BossBlood::ShowBlood() {
  if (Blood_Obj && !is_death) Blood_Obj->Show(true);
}

void BossBlood::DestroyBlood() {
  if (!Blood_Obj) return;
  is_death = true;
  Blood_Obj->Show(false);
}

void BossBlood::CloneBlood() {
  const SceneObject* bar = LoadTemplate("UIPrefab/Blood/血条_Boss");
  if (!bar) return;
  Blood_Obj = World::Instantiate(bar, object);
  Blood_Obj->SetLocalPosition(kNumberPlace);
  Blood_Obj->SetScale(kNumberSize);
}

void BossBlood::ShowForAWhile() {
  if (_type != 1) return;
  StopRoutine(&BossBlood::is_DisPlay);
  StartRoutine(&BossBlood::is_DisPlay);
}

Routine BossBlood::is_DisPlay() {
  if (is_death) co_return;
  ShowBlood();
  co_await Seconds(kShownSeconds);
  HideBlood();
}

void BossBlood::Update() {
  if (!Blood_Obj || !Blood_Obj->IsOn()) return;
  if (const Camera* camera = TrackCamera::View()) Blood_Obj->SetForward(camera->Forward());
}
