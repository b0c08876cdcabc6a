#include "game/battle/tower/GuardModeSkillItem.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/battle/airdrops/ItemBoxManager.h"
#include "game/battle/hud/GamingRoleSkillItem.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/battle/tower/GuardModeSkillControl.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIReadImage.h"

REGISTER(GuardModeSkillItem, Component)

namespace {
constexpr float kStep = .5f;  // of the wait, seconds
constexpr float kRest = 1.5f, kPressed = 1.55f;
}  // namespace

void GuardModeSkillItem::Created() {
  skill_button->clicked.Add(this, &GuardModeSkillItem::OnClick);
  ToolControler::AddButtonScaleAndLiget(skill_button, ButtonDown::Scale, kPressed, kRest);
}

void GuardModeSkillItem::SetData(DataStruct::AirdropType m_id, float m_cd) {
  ID = m_id;
  skill_CD = m_cd;
  temp_skill_CD = 0;
  skill_state = Ready;
  StopRoutine(&GuardModeSkillItem::TurnAnimtion);
  ScaleTo(anim_root, 1.f, 0);
  UpUseTimes();
  for (Image* icon : {skill_icon_ash.get(), skill_icon_bright.get()})
    icon->sprite = UIReadImage::ReadAirDropIcon(static_cast<int>(m_id));
  for (SceneObject* flash : {UPLevel_Effect_Att, UPLevel_Effect_AttRange, UPLevel_Effect_Timer})
    flash->Show(false);
}

void GuardModeSkillItem::UpUseTimes() {
  use_times = DefenseStaticHelper::timesAirDrop(ID);
  UpSkillUI(skill_state);
}

void GuardModeSkillItem::UpSkillUI(State state) {
  const bool isCooling = state == Cooling, canUse = !isCooling && use_times > 0;
  times_text->SetText(isCooling || canUse ? std::to_string(use_times) : "");
  progress_icon->object->Show(isCooling);
  skill_mask_ash->Show(!canUse);
  skill_mask_bright->Show(canUse);
  outframe_icon->color = canUse ? GamingRoleSkillItem::kBrightRing : GamingRoleSkillItem::kDarkRing;
  Effect->Show(canUse);
  skill_button->interactable = canUse;
}

void GuardModeSkillItem::OnClick() {
  if (use_times <= 0 || skill_state == Cooling || !ItemBoxManager::MayCome()) return;
  DefenseStaticHelper::BeginAirDrop(ID);
  GuardModeSkillControl::_instance->SkillIntoCD();
}

// ---------------------------------------------------------------------------------------- the wait
void GuardModeSkillItem::IntoCD() {
  _temp_timer = 0;
  temp_skill_CD = skill_CD;
  skill_state = Cooling;
  progress_icon->fill = 1;
  StartRoutine(&GuardModeSkillItem::TurnAnimtion, Cooling);
}

void GuardModeSkillItem::PhysicsStep() {
  if (skill_state != Cooling) return;
  _temp_timer -= Time::kStep;
  if (_temp_timer >= 0) return;
  _temp_timer = kStep;
  temp_skill_CD -= kStep;
  UpdataCDProgress();
  if (temp_skill_CD >= 0) return;
  temp_skill_CD = 0;
  skill_state = Ready;
  StartRoutine(&GuardModeSkillItem::TurnAnimtion, Ready);
}

void GuardModeSkillItem::UpdataCDProgress() {
  FillTo(progress_icon, std::max(temp_skill_CD, 0.f) / skill_CD, .2f);
}

Routine GuardModeSkillItem::TurnAnimtion(State turn_state) {
  ScaleTo(anim_root, .4f, .1f);
  co_await Seconds(.1f);
  UpSkillUI(turn_state);
  Pulse(anim_root, 1.1f, .2f, .1f);
}

// ------------------------------------------------------------------------------------------- cards
void GuardModeSkillItem::PlayUpLevelEffect(int type) {
  SceneObject* flash = type == 1   ? UPLevel_Effect_Att
                       : type == 5 ? UPLevel_Effect_AttRange
                       : type == 6 ? UPLevel_Effect_Timer
                                   : Ref<SceneObject>();
  if (!flash) return;
  flash->Show(false);
  flash->Show(true);
}
