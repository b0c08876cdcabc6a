#include "game/battle/hud/ReviveUI.h"

#include "engine/animation/Animator.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(ReviveUI, Component)

void ReviveUI::Created() {
  if (!_instance) _instance = this;
  music = object->Add<AudioSource>();
  jump = Load<Sound>("Sound/复活音效");
}

void ReviveUI::Started() { SetIdle(); }

void ReviveUI::PlayReviveFlash() {
  animator->object->Show(true);
  animator->SetTrigger("play");
  CancelCalls(&ReviveUI::PlaySound);
  CallLater(&ReviveUI::PlaySound, 1);
}

void ReviveUI::PlaySound() {
  music->volume = PlayerDataManage::_instance->_save_data._sound_effect ? 1 : 0;
  music->PlayOnce(jump);
}

void ReviveUI::Reveal() {
  CallLater(&ReviveUI::SetIdle, (1 - animator->Progress()) * animator->Length("Flash"));
}

void ReviveUI::SetIdle() {
  CancelCalls(&ReviveUI::PlaySound);
  CancelCalls(&ReviveUI::SetIdle);
  animator->object->Show(false);
}
