/*
 * Shows the state of one skill: dark under a filling ring while it recovers, bright and glowing
 * when ready. The column calls SetData in every frame; when the progress reaches kReady, that
 * starts OpenAnimtion, while CloseAnimtion is started by the column's UseSkill. The flag of a
 * running routine keeps SetData off the face, and is_cd tells whether the hop for this charge is
 * still to come.
 */
#include "game/battle/hud/GamingRoleSkillItem.h"

#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "game/battle/hud/GamingRoleSkill.h"
#include "game/heroes/RoleBase.h"
#include "game/menus/UIDatamManager.h"

REGISTER(GamingRoleSkillItem, Component)

// Hiding ends its routines; a hop that never ended would freeze the button for good.
void GamingRoleSkillItem::Disabled() {
  is_close_animal = is_open_animal = false;
  is_cd = true;
  // A routine cut off midway may have left the button at half its size.
  if (root) ScaleTo(root, 1.f, 0);
}

void GamingRoleSkillItem::SetData(const Skill_Pro& skill, int index, bool is_updata) {
  EffectControl();
  // Stands after EffectControl, so the glow follows the fold even during a hop or flash.
  if (is_close_animal || is_open_animal) return;
  if (!is_updata || roleType != skill._type) ShowFace(skill._type);
  _cd_time = skill._pro;
  UpdataCDProgress(_cd_time, 0);
  if (_cd_time >= kReady) {
    if (is_cd) StartRoutine(&GamingRoleSkillItem::OpenAnimtion);
    // Cleared at once, or every further frame with a ready skill would ask for another hop.
    is_cd = false;
  } else {
    is_cd = true;
    Effect->Show(false);
    TurnBlack();
  }
  if (!is_updata) _index = index;
}

void GamingRoleSkillItem::ShowFace(DataStruct::RoleType hero) {
  roleType = hero;
  role_icon->sprite = role_icon_1->sprite =
      UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Bust);
}

// What is folded away does not glow.
void GamingRoleSkillItem::EffectControl() {
  const int fold = GamingRoleSkill::_intance->_gear_count;
  // Places count from 1, so at fold 3 the fourth and fifth button lose their glow. Fold 1 hides
  // the whole column and must count as 0, or the first button would still glow.
  const int shown = fold == 1 ? 0 : fold;
  if (shown < _index)
    Effect->Show(false);
  else if (_cd_time >= kReady)
    Effect->Show(true);
}

void GamingRoleSkillItem::UpdataCDProgress(float progress, float) {
  progress_icon->object->Show(progress < kReady);
  progress_icon->fill = progress;
}

void GamingRoleSkillItem::TurnBlack() {
  progress_icon->object->Show(true);
  goMask0->Show(true);
  goMask1->Show(false);
  outframe_icon->color = kDarkRing;
}

void GamingRoleSkillItem::TurnWhite() {
  progress_icon->object->Show(false);
  goMask0->Show(false);
  goMask1->Show(true);
  outframe_icon->color = kBrightRing;
}

Routine GamingRoleSkillItem::OpenAnimtion() {
  is_open_animal = true;
  ScaleTo(root, 0.5f, 0.1f);
  co_await Seconds(0.1f);
  // The face changes when the button is at its smallest, 0.1 seconds into the hop.
  TurnWhite();
  Pulse(root, 1.1f, 0.2f, 0.1f);
  co_await Seconds(0.2f);
  Effect->Show(true);
  co_await Seconds(0.2f);
  is_open_animal = false;
}

Routine GamingRoleSkillItem::CloseAnimtion() {
  Effect->Show(false);
  // Starts bright and at full size, even if a hop was cut short by the firing.
  TurnWhite();
  root->SetScale(1);
  ScaleTo(root, 0.5f, 0.2f);
  co_await Seconds(0.2f);
  TurnBlack();
  ScaleTo(root, 1.f, 0.2f);
  co_await Seconds(0.1f);
  is_close_animal = false;
  is_cd = true;  // a comrade of his kind may be ready still: then it lights up again
  GamingRoleSkill::_intance->CloseEndSkillAnimal(roleType);
}
