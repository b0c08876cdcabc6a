#include "game/battle/hud/ArrowUITipControl.h"

#include <array>

#include "engine/object/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "game/battle/hud/EnemyDirectTip.h"
#include "game/foundation/ui/UIDatamManager.h"

REGISTER(ArrowUITipControl, Component)

namespace {
constexpr float kEliteSize = 0.7f;
constexpr float kHalfMark = 30;  // pixels

void DestroyAll(std::vector<Ref<SceneObject>>& marks) {
  for (const Ref<SceneObject>& mark : marks)
    if (mark) World::Destroy(mark);
  marks.clear();
}
}  // namespace

EnemyDirectTip* ArrowUITipControl::Mark(SceneObject* target, SceneObject* look, float scale) {
  if (!target || target->Get<EnemyDirectTip>()) return nullptr;
  SceneObject* mark = World::Instantiate(look, Arrow_parent);
  mark->SetLocalPosition(vec3(0));
  mark->SetScale(scale);
  mark->Show(false);
  EnemyDirectTip* tip = target->Add<EnemyDirectTip>();
  tip->enemyDirectUI = mark;
  return tip;
}

void ArrowUITipControl::AddArrowTip(SceneObject* target, int type) {
  const bool isBoss = type == kBoss || type == kElite;
  EnemyDirectTip* tip =
      Mark(target, isBoss ? Arrow_boss : Arrow_public, type == kElite ? kEliteSize : 1);
  if (!tip) return;
  tip->is_boss = isBoss;
  arrow_list.push_back(tip->enemyDirectUI);
}

void ArrowUITipControl::AddRoleIconTip(SceneObject* target, DataStruct::RoleType hero) {
  EnemyDirectTip* tip = Mark(target, RoleIcon_tip, 1);
  if (!tip) return;
  tip->Role = true;
  tip->roleType = hero;
  tip->enemyDirectUI->Child("头像遮罩/头像")->Get<Image>()->sprite =
      UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Bust);
  role_list.push_back(tip->enemyDirectUI);
}

void ArrowUITipControl::AddAirDropIconTip(SceneObject* target) {
  EnemyDirectTip* tip = Mark(target, AirDrop_tip, 1);
  if (!tip) return;
  tip->Role = true;
  role_list.push_back(tip->enemyDirectUI);
}

// By the shortest way that does not leave the screen.
vec2 ArrowUITipControl::BesideTheKeys(vec2 place) const {
  const vec2 screen = ui::ScreenSize();
  for (const Ref<SceneObject>& key : keepOff) {
    if (!key || !key->IsVisible()) continue;
    const Rect& rect = *key->Get<Rect>();
    const vec2 half = rect.size / 2.f + kHalfMark;
    const vec2 low = rect.Middle() - half, high = rect.Middle() + half;
    if (place.x <= low.x || place.x >= high.x || place.y <= low.y || place.y >= high.y) continue;
    const std::array<vec2, 4> ways{vec2(low.x, place.y), vec2(high.x, place.y),
                                   vec2(place.x, low.y), vec2(place.x, high.y)};
    float least = screen.x + screen.y;
    const vec2 from = place;
    for (const vec2 way : ways) {
      const float far = glm::distance(way, from);
      if (far >= least || way.x < 0 || way.y < 0 || way.x > screen.x || way.y > screen.y) continue;
      least = far;
      place = way;
    }
  }
  return place;
}

void ArrowUITipControl::DstroyCloneArrow() { DestroyAll(arrow_list); }
void ArrowUITipControl::DstroyCloneRoleIcon() { DestroyAll(role_list); }
