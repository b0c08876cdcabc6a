#include "game/menus/tutorial/ChapterLesson.h"

#include "game/foundation/Landmarks.h"
#include "game/menus/LayerControler.h"
#include "game/menus/popups/Compolent.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterDataManager.h"

// The lesson ends with taking the first reward: who has it already could never finish.
void ChapterLesson::ChapterSpeakOne() {
  ChapterDataManager& chapters = *ChapterDataManager::_instance;
  if (chapters.GetLastPassChater() != kFirstChapter) return Player().SetChapterGuide(3);
  if (Player().ChapterGuide() >= 3) return;
  if (chapters.GetChapterRewardByID(kFirstChapter).Contains(1)) return Player().SetChapterGuide(3);
  InTurn([] {
    if (Player().ChapterGuide() >= 3 || !ChapterControl::_instance) return;
    Player().SetChapterGuide(1);
    Say(Speaker::Sir, "ChapterGuideSpeak1");
  });
}

void ChapterLesson::ChaperPointGetRewardButton() {
  if (Player().ChapterGuide() != 1 || !ChapterControl::_instance) return;
  ChapterControl& chapters = *ChapterControl::_instance;
  SceneObject* reward = chapters.GetRewardButton(kFirstChapter);
  if (!reward) return;  // closed again at once: the hand stays on their button
  Player().SetChapterGuide(2);
  chapters.Notouch(ChapterControl::kNothing, kFirstChapter);
  chapters.Notouch(ChapterControl::kGiftsOnly, kFirstChapter);
  MainSceneGuide::_instence->PointToPoint(reward, 0.05f);
}

void ChapterLesson::ChaperGetRward() {
  if (Player().ChapterGuide() != 2 || !MainSceneGuide::_instence) return;
  Player().SetChapterGuide(3);
  MainSceneGuide::_instence->CloseThisGuide();
  Say(Speaker::Sir, "ChapterGuideSpeak2");
}

void ChapterLesson::Continue() {
  const int step = Player().ChapterGuide();
  if (step == 3) Player().SetChapterGuide(4);
  if (!ChapterControl::_instance) return;
  if (step == 1)
    OnTap([] {
      HideSpeech();
      MainSceneGuide::_instence->PointToPoint(ChapterControl::_instance->openchapter_button, 0.05f);
    });
  if (step == 3)
    OnTap([] {
      HideSpeech();
      LayerControler::_instence->OpenAllButton();
      ChapterControl::_instance->Notouch(ChapterControl::kEverything, kFirstChapter);
      if (Compolent::_instance) Compolent::_instance->OpenLayer();
    });
}
