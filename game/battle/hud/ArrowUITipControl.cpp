#include "game/battle/hud/ArrowUITipControl.h"

#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "game/battle/hud/EnemyDirectTip.h"
#include "game/foundation/ui/UIDatamManager.h"

REGISTER(ArrowUITipControl, Component)

namespace {
constexpr float kEliteSize = 0.7f;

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

void ArrowUITipControl::DstroyCloneArrow() { DestroyAll(arrow_list); }
void ArrowUITipControl::DstroyCloneRoleIcon() { DestroyAll(role_list); }
