#include "game/menus/tutorial/FreeGiftsLesson.h"

#include <utility>

#include "engine/ui/Button.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/menus/tutorial/TypeWriter.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"

void FreeGiftsLesson::BuyFreeADS() {
  if (Player().BuyFreeGetLevelReward() || !MainSceneGuide::_instence) return;
  Player().SetFreeGetLevelReward(true);
  Player().SetBuyFreeGetLevelReward(true);
  BuyFreeGetLevelReward = 1;
  Say(Speaker::Narrator, "BuyFreeAds");
}

void FreeGiftsLesson::FreeADS() {
  if (Player().FreeGetLevelReward() || !MainSceneGuide::_instence) return;
  Player().SetFreeGetLevelReward(true);
  FreeGetLevelReward = 1;
  Say(Speaker::Narrator, "GuideSpeakAdd9B");
}

void FreeGiftsLesson::Continue() {
  if (std::exchange(FreeGetLevelReward, 0) == 1)
    OnTap([] {
      HideSpeech();
      MainSceneGuide& guide = *MainSceneGuide::_instence;
      guide.FreeADSGuide(1);
      guide.nextButton->clicked.RemoveAll();
      guide.StartRoutine(&MainSceneGuide::CloseInfoGuide);
    });
  if (BuyFreeGetLevelReward == 1) OnTap([this] { ShowOffer(); });
  if (BuyFreeGetLevelReward == 2) {
    BuyFreeGetLevelReward = 0;
    MainSceneGuide::_instence->StartRoutine(&MainSceneGuide::CloseInfoGuide);
  }
}

void FreeGiftsLesson::ShowOffer() {
  HideSpeech();
  MainSceneGuide::_instence->FreeADSGuide(2);
  BuyFreeADSStepTwo();
}

void FreeGiftsLesson::BuyFreeADSStepTwo() {
  if (BuyFreeGetLevelReward != 1) return;
  BuyFreeGetLevelReward = 2;
  MainSceneGuide& guide = *MainSceneGuide::_instence;
  guide.nextButton->clicked.RemoveAll();
  guide.nextButton->clicked.Add(TypeWriter::_instence.get(), &TypeWriter::CloseTyper);
  TypeWriter::_instence->StartTyper(InformationControler::_instence->playerDes,
                                    GetText("UI", "FreeADPopDes"));
}
