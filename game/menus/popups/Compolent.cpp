#include "game/menus/popups/Compolent.h"

#include "engine/animation/Animator.h"
#include "engine/platform/Device.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/MapControl.h"

REGISTER(Compolent, UIBase)

namespace {
constexpr float kAsksAfter = 1, kStarsAfter = 0.15f;
}  // namespace

void Compolent::Started() {
  int& shownAt = UIDatamManager::_instance->passStage;
  if (shownAt == 0) shownAt = PassedStages().Count();  // never right after the game's start
  CallLater(&Compolent::Ask, kAsksAfter);
  anim->Enable(false);
}

void Compolent::Ask() {
  if (ShouleShowThisLayer()) MapControl::WhenAtRest([] { _instance->OpenLayer(); });
}

bool Compolent::ShouleShowThisLayer() const {
  const PlayerDataManage& player = Player();
  const int passed = PassedStages().Count();
  return (passed == 5 || passed == 10 || passed == 15) &&
         passed != UIDatamManager::_instance->passStage && !player.Comment() &&
         player.ChapterGuide() >= 3 && !player.DownDifficult();
}

void Compolent::OpenLayer() {
  if (!ShouleShowThisLayer()) return;
  UIDatamManager::_instance->passStage = PassedStages().Count();
  UIBase::OpenLayer();
  FitLetters();
  for (const Ref<SceneObject>& star : startList) star->SetScale(0);
  titleText->object->SetScale(0.8f);
  CallLater(&Compolent::OpenAnim, kStarsAfter);
}

void Compolent::FitLetters() {
  rateUsText->fontSize = ByLanguage({{Chinese, 35}}, 40);
  desText->lineSpacing = ByLanguage({{Chinese, 1.2f}}, 1);
}

void Compolent::OpenAnim() {
  anim->Enable(true);
  anim->Play("OpenLayer");
}

void Compolent::CloseLayer() {
  PlayClick();
  anim->Enable(false);
  UIBase::CloseLayer();
}

void Compolent::RateUs() {
  CloseLayer();
  Player().SetComment(true);
  SdkHolder::AssessApp();
}
