#include "game/battle/tower/GuardModeSkillControl.h"

#include "game/battle/tower/GuardModeSkillItem.h"

REGISTER(GuardModeSkillControl, Component)

namespace {
constexpr float kWait = 5;  // seconds, of all machines
}

void GuardModeSkillControl::SetData() {
  int machine = static_cast<int>(AirdropType::Battery);
  for (GuardModeSkillItem* skill : skill_list) {
    skill->object->Show(true);
    skill->SetData(static_cast<AirdropType>(machine++), kWait);
  }
}

void GuardModeSkillControl::DestroySkillList() {
  for (GuardModeSkillItem* skill : skill_list) skill->object->Show(false);
}

void GuardModeSkillControl::UpdateTimesAirDrop(AirdropType type, int) {
  for (GuardModeSkillItem* skill : skill_list)
    if (skill->ID == type) skill->UpUseTimes();
}

void GuardModeSkillControl::SkillIntoCD() {
  for (GuardModeSkillItem* skill : skill_list)
    if (skill->object->IsOn()) skill->IntoCD();
}

void GuardModeSkillControl::PlayUpLevelEffect(AirdropType skill, int type) {
  for (GuardModeSkillItem* item : skill_list)
    if (item->ID == skill) item->PlayUpLevelEffect(type);
}
