#include "game/menus/Compolent.h"

#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(Compolent, UIBase)

void Compolent::Started() {
  int& shownAt = UIDatamManager::_instance->passStage;
  if (shownAt == 0) shownAt = PlayerDataManage::_instance->_save_data._past_stage_list.Count();
  CallLater(&Compolent::OpenLayer, 1);
}

bool Compolent::ShouleShowThisLayer() const {
  const PlayerDataManage& player = *PlayerDataManage::_instance;
  const int passed = player._save_data._past_stage_list.Count();
  return (passed == 5 || passed == 10 || passed == 15) &&
         passed != UIDatamManager::_instance->passStage && !player.Comment() &&
         player.ChapterGuide() >= 3 && !player.DownDifficult();
}

void Compolent::OpenLayer() {
  if (!ShouleShowThisLayer()) return;
  UIDatamManager::_instance->passStage =
      PlayerDataManage::_instance->_save_data._past_stage_list.Count();
  UIBase::OpenLayer();
  float delay = 0.15f;
  for (const Ref<SceneObject>& star : startList) {
    star->SetScale(0);
    PopIn(star).Delay(delay);
    delay += 0.1f;
  }
}

void Compolent::RateUs() {
  CloseLayer();
  PlayerDataManage::_instance->SetComment(true);
  SdkHolder::AssessApp();
}
