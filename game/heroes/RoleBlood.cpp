#include "game/heroes/RoleBlood.h"

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Visual.h"
#include "game/battle/scenery/TrackCamera.h"

REGISTER(RoleBlood, Component)

namespace {

constexpr vec3 kNumberPlace{0, 3.5f, 0}, kNumberSize{12, 1.6f, 12};
constexpr float kShownSeconds = 5;

}  // namespace

void RoleBlood::InitBlood(int64_t maximum, bool levelUp) {
  if (!Blood_Obj) {
    if (const SceneObject* bar = LoadTemplate("UIPrefab/Blood/血条")) {
      Blood_Obj = World::Instantiate(bar, object);
      Blood_Obj->SetLocalPosition(kNumberPlace);
      Blood_Obj->SetScale(kNumberSize);
      Blood_Obj->Show(false);
    }
  }
  if (levelUp) {
    now_blood = Add(now_blood, maximum - allblood);
    allblood = maximum;
  } else {
    if (Blood_Obj) Blood_Obj->Show(false);
    allblood = now_blood = maximum;
  }
  BloodControl();
}

void RoleBlood::ChangeMaxHp(int64_t maximum) {
  if (maximum > allblood) now_blood = Add(now_blood, maximum - allblood);
  allblood = maximum;
  BloodControl();
}

void RoleBlood::AddBlood(int64_t amount) {
  if (now_blood <= 0) return;
  now_blood = std::min(allblood, Add(now_blood, amount));
  BloodControl();
  ShowForAWhile();
}

void RoleBlood::ReduceBlood(int64_t amount) {
  now_blood = std::max<int64_t>(0, Add(now_blood, -amount));
  BloodControl();
  if (now_blood > 0) ShowForAWhile();
}

void RoleBlood::BloodControl() {
  const float full =
      allblood > 0 ? static_cast<float>(static_cast<double>(now_blood) / allblood) : 0;
  if (full <= 0) DestroyBlood();
  if (!Blood_Obj) return;
  for (Visual* bar : Blood_Obj->AllBelow<Visual>(true)) {
    bar->SetValue("_BloodValue", vec4(full, 0, 0, 0));
    bar->SetValue("_Fade", vec4(full, 0, 0, 0));
  }
}

void RoleBlood::DestroyBlood() {
  StopRoutine(&RoleBlood::is_DisPlay);
  if (Blood_Obj) Blood_Obj->Show(false);
}

void RoleBlood::ShowForAWhile() {
  StopRoutine(&RoleBlood::is_DisPlay);
  StartRoutine(&RoleBlood::is_DisPlay);
}

Routine RoleBlood::is_DisPlay() {
  if (now_blood <= 0 || !Blood_Obj) co_return;
  Blood_Obj->Show(true);
  co_await Seconds(kShownSeconds);
  Blood_Obj->Show(false);
}

void RoleBlood::Update() {
  if (!Blood_Obj || !Blood_Obj->IsOn()) return;
  if (const Camera* camera = TrackCamera::View()) Blood_Obj->SetForward(camera->Forward());
}
