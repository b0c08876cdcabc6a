/*
 * Asks the player to rate the game, a second after the layer starts. `passStage` in UIDatamManager
 * holds the count of passed stages at which it last asked or first started, so it does not ask
 * twice at the same count. Closing without RateUs leaves the question open for the next of the
 * three counts.
 */
#include "game/menus/Compolent.h"

#include "engine/animation/Animator.h"
#include "engine/platform/Device.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/UIDatamManager.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(Compolent, UIBase)

namespace {
constexpr float kAsksAfter = 1, kStarsAfter = 0.15f;

int PassedStages() { return PlayerDataManage::_instance->_save_data._past_stage_list.Count(); }
}  // namespace

void Compolent::Started() {
  int& shownAt = UIDatamManager::_instance->passStage;
  // With 4 stages passed at the first start it holds 4; back with 5 passed, the two differ and the
  // layer may open.
  if (shownAt == 0) shownAt = PassedStages();  // never right after the game's start
  CallLater(&Compolent::OpenLayer, kAsksAfter);
  anim->Enable(false);
}

bool Compolent::ShouleShowThisLayer() const {
  const PlayerDataManage& player = *PlayerDataManage::_instance;
  const int passed = PassedStages();
  return (passed == 5 || passed == 10 || passed == 15) &&
         passed != UIDatamManager::_instance->passStage && !player.Comment() &&
         player.ChapterGuide() >= 3 && !player.DownDifficult();
}

void Compolent::OpenLayer() {
  // The test stands here because Started schedules this call blindly. `passStage` is written only
  // after it holds, which stops a second opening at this count.
  if (!ShouleShowThisLayer()) return;
  UIDatamManager::_instance->passStage = PassedStages();
  UIBase::OpenLayer();
  FitLetters();
  for (const Ref<SceneObject>& star : startList) star->SetScale(0);
  titleText->object->SetScale(0.8f);
  CallLater(&Compolent::OpenAnim, kStarsAfter);
}

void Compolent::FitLetters() {
  const int32_t language = PlayerDataManage::_instance->SysTemLanguageChange();
  const bool chinese =
      language == Chinese || language == ChineseSimplified || language == ChineseTraditional;
  rateUsText->fontSize = chinese ? 35 : 40;
  desText->lineSpacing = chinese ? 1.2f : 1;
}

void Compolent::OpenAnim() {
  anim->Enable(true);
  anim->Play("OpenLayer");
}

void Compolent::CloseLayer() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_小);
  anim->Enable(false);
  UIBase::CloseLayer();
}

void Compolent::RateUs() {
  CloseLayer();
  PlayerDataManage::_instance->SetComment(true);
  SdkHolder::AssessApp();
}
