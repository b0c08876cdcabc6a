#include "game/menus/heroes/RoleUnSelectItem.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleChooseControl.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleUnSelectItem, Component)

namespace {
constexpr float kPressed = 0.85f;
constexpr Color kNotOwned{0.32f, 0.32f, 0.32f, 1};
constexpr int kGuidedCells = 3;  // the tutorial hears of the first ones
}  // namespace

void RoleUnSelectItem::Started() {
  ToolControler::AddButtonScaleAndLiget(Get<Button>(), ButtonDown::Scale, kPressed, kScale);
}

void RoleUnSelectItem::SetData(const RoleChooseStruct& data, int index) {
  _index = index;
  _roletype = data._type;
  is_lockrole = data.is_lockrole;
  is_bannedrole = data.is_bannedrole;
  is_unlock = Heroes().IsRoleUnLock(_roletype);
  is_seleced =
      is_unlock && !is_bannedrole && RoleChooseControl::_instance->GetRoleSelectState(_roletype);

  bg_image->color = is_unlock ? WindowOfRank(data._rank) : kNotOwned;
  role_icon->sprite = UIDatamManager::_instance->GetRoleIcon(_roletype, UIDatamManager::Bust);
  role_icon->OwnMaterial().SetFloat("_BlackOrWhite", is_unlock ? 0 : 1);
  level_text->SetText(is_unlock ? "LV" + std::to_string(data._level) : "LV??");
  quality_icon->object->Show(is_unlock);
  if (is_unlock) ShowRoleQuality(*quality_icon, data._role_quality);
  ShowMarks();
}

void RoleUnSelectItem::ShowMarks() {
  const bool banned = is_unlock && is_bannedrole;
  Get<Animator>()->Play("None");
  ban_icon->Show(banned);
  lock_icon->Show(is_seleced && is_lockrole);
  gougou_icon->Show(is_seleced);
  gray_mask->object->Show(banned || is_seleced);
  gray_mask->SetAlpha(banned ? 0.5f : 0.7f);
}

void RoleUnSelectItem::Click() {
  if (is_lockrole || is_bannedrole || !is_unlock) return;
  PlayBigClick();
  if (_index <= kGuidedCells) Teach(Moment(static_cast<int>(Moment::SquadScreenOpens) + _index));
  if (is_seleced)
    RoleChooseControl::_instance->CancelSelected(_roletype);
  else
    RoleChooseControl::_instance->Selected(_roletype);
}

void RoleUnSelectItem::SetSelected() {
  is_seleced = true;
  ShowMarks();
  Get<Animator>()->Play("OpenUnSelect");
}

void RoleUnSelectItem::CancelSelected() {
  is_seleced = false;
  Get<Animator>()->Play("CancelUnSelect");
}

void RoleUnSelectItem::CancelSelectedEnd() { ShowMarks(); }
