// The tutorial. Code all over the game reports its moments (Moment.h); here the one lesson of that
// moment is given, if it is due. The main line (NavalGuideStep of the profile):
//   0 the first battle is not won   1 won: go to the information tab   2 seen it: on to stage 1002
//   3 its battle has begun          4 it was won: on your own
// The menu and every battle have one of these; what must outlast a scene is in the profile.
// NavalGuideControler.cpp holds the main line, _Hints.cpp the lessons beside it, and _Speech.cpp
// what follows a speech.
#pragma once
#include "engine/object/Component.h"

class Animator;
class EscapeGameRule;
enum class Speaker;

class NavalGuideControler : public Component {
 public:
  static inline Ref<NavalGuideControler> _instence;

  // set in the scene file of battles
  Ref<Animator> anim;              // of the move hint
  Ref<SceneObject> TouchMoveNode;  // "drag to move"; its first child holds the words
  FIELDS(Optional(anim), Optional(TouchMoveNode))
  OPERATIONS(StartGuideStep, Challege321Over, FirClickBossSirSpeak)

  int GuideStep = 0;                 // within the main line's step; hero, HUD and spawner read it
  int GuideShovelStep = 0;           // 1 speech and hand at the tile, 2 hand at the button
  bool is_getshovel = false;         // there are shovels to explain
  int NavalGuideChallengeStep = -1;  // first escape: 1 speech, 2 speech at the exit, 3 countdown
  bool EscapeGuidance = false;       // a later escape only shows where to run
  int ClickBoosStep = 0;             // a boss's tile: 1 speech, 2 over
  int FreeGetLevelReward = 0;        // 1 speech
  int BuyFreeGetLevelReward = 0;     // 1 speech, 2 the offer is typed
  int RoleSelectStep = 0;            // 1 speech, 2 over
  int BeginTwoStageStep = 0;         // hand 1 at tile 1002, 2 at the fight button
  bool VectoryBoss = false, ClickEndless = false, UnlockTwoRole = false;  // their speech runs

  void Created() override { _instence = this; }
  void Started() override;
  void StartGuideStep(int Step);
  void SpeechIsComplete();  // decides what the next tap does

  void EscapeGuidanceBegin();
  void Challege321Over();  // the countdown of an escape has ended
  void FirClickBossSirSpeak();

  bool IsNavalGuide() const;       // the main line is not over
  static bool IsLevelOneGuide();   // the first battle is not won
  bool IsLevelOneVectory() const;  // it was won just now
  bool IsNeedSatrtGame() const;    // battles start without a lesson
  static bool IsTeaching();        // somebody speaks or points, or is about to

 private:
  using Action = void (NavalGuideControler::*)();
  static constexpr int kHintShown = 12, kMoved = 13, kWon = 14;  // GuideStep in the first battle
  static constexpr int kSentToInformation = 15, kAtInformation = 16;  // and after it

  static void Say(Speaker speaker, const char* key, bool confirm = false);
  static void SayInPassing(Speaker speaker, const char* key);
  static SceneObject* Tile(int stage);
  static void ClickTile(int stage);
  void InTurn(Action lesson, float delay = 0);
  Routine WaitForTurn(Action lesson, float delay);

  // the main line
  void StartSpeakOne();
  void SpeakTwo();
  void SpeakThree();
  void OpenGuideTouch();
  void StageOneStartGame();
  void CloseGuideTouch();
  void StartSpawner();
  void InVictoryLayer();
  void InMainSceneSpeak();
  void InInformationLayer();
  void InformationInvoke();
  void OnClickTwoStage();
  void BeginTwoStageOne();
  void InvokeBeginTwoStageOne();
  void BeginTwoStageTwo();
  void ClickBeginTwoStageTwo();
  void StartSpeakTwoStage();
  void SpeakTwoStageTwo();
  void SpeakThreeStageTwo();
  bool IsFarewellDue() const;
  void InMainSceneSatrtSpeakOne();
  void InMainSceneSpeakTwo();
  void InMainSceneSpeakThree();
  void LeaveHimToHisWay();

  // the hints
  bool IsShovelGuideDue() const;
  void StartShovelGuide();
  Routine ShovelGuide();
  void ShovelSpeak();
  void OnShovelButton();
  void FinishShovel();
  static EscapeGameRule* Escape();  // none in other battles
  static void HideTargetTip();
  void StartChallengeGuide();
  void ChallengeGuide2();
  void ChallengeGuide3();
  void EscapeGuidanceEnd();
  void FirstClickBossPoint();
  void FirstVectoryBossPoint();
  Routine PraiseAfterTheShow();
  void VectoryBossInvok();
  void FirstClickEndless();
  void HaveTwoRole();
  void BuyFreeADS();
  void BuyFreeADSStepTwo();
  void FreeADS();
  void ChapterSpeakOne();
  void ChapterSpeak();
  void ChaperPointGetRewardButton();
  void ChaperGetRward();
  void RoselectSpeak();

  // after a speech
  void OnTap(Action next);
  void ContinueMainLine();
  void ContinueFirstTimes();
  void ContinueFreeAds();
  void ContinueLessons();
  void ContinueEscape();
  void HideSpeech();
  void FadeSpeech();
  void PointAtInformation();
  void PointAtDigSite();
  void PointAtChapters();
  void LeadToSecondHero();
  void ShowFreeGifts();
  void ShowFreeAdsOffer();
  void EndChapterGuide();
  void FlyToExit();
  void FlyBack();

  bool hasStartedSpawner_ = false;
};
