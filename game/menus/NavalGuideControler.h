// The tutorial. Code all over the game reports its moments by number; here the one lesson of that
// moment is given, if it is due. The main line (NavalGuideStep of the profile):
//   0 the first battle is not won   1 won: go to the information tab   2 seen it: on to stage 1002
//   3 its battle has begun          4 it was won: on your own
// NavalGuideControler.cpp holds the moments, NavalGuideControler_Speech.cpp what follows a speech.
#pragma once
#include "engine/object/Component.h"

class NavalGuideControler : public Component {
 public:
  static inline Ref<NavalGuideControler> _instence;

  // set in the scene file
  Ref<SceneObject> TouchMoveNode;  // "drag to move", in battles; its first child holds the words
  FIELDS(TouchMoveNode)
  OPERATIONS(StartGuideStep)

  int GuideStep = 0;  // within the main line's step; hero, HUD and spawner read it
  int GuideShovelStep = 0;
  int NavalGuideChallengeStep =
      -1;                       // of the first escape: 1 speech, 2 speech at the exit, 3 countdown
  bool EscapeGuidance = false;  // a later escape shows only where to run

  void Created() override { _instence = this; }
  void Started() override;
  void StartGuideStep(int Step);
  void SpeechIsComplete();
  void EscapeGuidanceBegin();
  bool IsNavalGuide() const;       // the main line is not over
  static bool IsLevelOneGuide();   // the first battle is not won
  bool IsLevelOneVectory() const;  // it was won just now
  bool IsNeedSatrtGame() const;    // battles start without a lesson

 private:
  // the moments
  void StartSpeakOne();
  void StageOneStartGame();
  void InVictoryLayer();
  void InMainSceneSpeak();
  void InInformationLayer();
  void InformationInvoke();
  void StartSpeakTwoStage();
  void InMainSceneSatrtSpeakOne();
  void StartShovelGuide();
  Routine ShovelGuide();
  void OnShovelButton();
  void FinishShovel();
  Routine GoOnAfterDigging();
  void StartChallengeGuide();
  void FirstClickBossPoint();
  void VectoryBossInvok();
  void FirstClickEndless();
  void HaveTwoRole();
  void OnClickTwoStage();
  void ChapterSpeakOne();
  void ChaperPointGetRewardButton();
  void ChaperGetRward();
  void RoselectSpeak();
  void BeginTwoStageOne();
  void InvokeBeginTwoStageOne();
  void BeginTwoStageTwo();
  void ClickBeginTwoStageTwo();
  void OpenGuideTouch();
  void StartSpawner();

  // after a speech
  void OnTap(void (NavalGuideControler::*next)());
  void HideSpeech();
  void ContinueMainLine(int step);
  void ContinueHints();
  void SpeakTwo();
  void SpeakThree();
  void SpeakTwoStageTwo();
  void SpeakThreeStageTwo();
  void InMainSceneSpeakTwo();
  void InMainSceneSpeakThree();
  void FadeSpeech();
  void PointAtInformation();
  void LeadToSecondHero();
  void PointAtDigSite();
  void PointAtChapters();
  void EndChapterGuide();
  void FlyToExit();
  void ChallengeGuide2();
  void FlyBack();
  void CountDown();
  void Challege321Over();

  int ClickBoosStep = 0, RoleSelectStep = 0, BeginTwoStageStep = 0;
  bool VectoryBoss = false, ClickEndless = false, UnlockTwoRole = false;
  bool started_ = false;  // the lesson has started this battle's spawner
};
