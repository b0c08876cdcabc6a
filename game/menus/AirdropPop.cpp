/*
 * A notice whose menu button shows once stage 1106 is passed. Opening it marks it as read, so
 * closing it takes the button away and a later OpenLayer returns at once.
 */
#include "game/menus/AirdropPop.h"

#include "engine/ui/Image.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(AirdropPop, UIBase)

void AirdropPop::SetMainButtonData() {
  mainButtonObj->Show(PlayerDataManage::_instance->_save_data._past_stage_list.Contains(1106) &&
                      !PlayerConfig::_instance->AirdropShow());
}

void AirdropPop::OpenLayer() {
  if (PlayerConfig::_instance->AirdropShow()) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  UIBase::OpenLayer();
  PlayerConfig::_instance->SetAirdropShow(true);
}

void AirdropPop::CloseLayer() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  UIBase::CloseLayer();
  SetMainButtonData();
}
