// The player's page: who he is, the gifts of his level, the tasks of the day and the awards.
#pragma once
#include <memory>
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class AchiveUnit;
class Button;
class CanvasGroup;
class DeLevelUnit;
class Image;
class LevelTrack;
class LightSweep;
class LongList;
class Sprite;
class TastUnit;
class Text;

// One screen in three files, each with its own fields and operations here.
class InformationControler : public Component {
 public:
  static inline Ref<InformationControler> _instence;

  // The page: who plays, and the gifts of his level (InformationControler.cpp)
  Ref<Image> playerIcon;
  Ref<Text> playerName, playerLevel, playerDes;
  Ref<LevelTrack> LevelRewardObj, animLevelRewardObj;  // the second one waits beside the first

  // The panels: tasks and achievements (InformationControler_Panels.cpp)
  Ref<Button> taskButton, achiveButton;  // which panel is shown
  Ref<SceneObject> taskObj, achiveObj, taskReadPoint, achiveReadPoint;
  Ref<SceneObject> taskUnitClone, achiveUnit;  // templates of their rows
  Ref<Button> refreshButton;                   // other tasks: free, then for gems
  Ref<Text> refreshTime, refreshDimonds, refreshTimeText;
  Ref<SceneObject> dimondsRefreshNode, refreshRedPoint, refreshNoDimonds;
  Ref<Text> refreshNoDimondsText;
  Ref<LightSweep> refreshButtonLiuguang;

  // The strip: the gifts of all levels (InformationControler_Levels.cpp)
  Ref<Button> detailedInfor;                   // opens and closes it
  Ref<Text> detailedArrow;                     // on it
  Ref<SceneObject> detailedLayer, detailedBg;  // its window, and what slides down in there
  std::vector<Ref<CanvasGroup>> taskGroup;     // what fades meanwhile
  Ref<LongList> levels;
  Ref<SceneObject> DeproImageBack, DeproImage;  // the bar of all levels, and how far it is full
  Ref<SceneObject> upButton, downButton;        // back to the present level

  FIELDS(  // the page
      playerIcon, playerName, playerLevel, playerDes, LevelRewardObj, animLevelRewardObj,
      // the panels
      taskButton, achiveButton, taskObj, achiveObj, taskReadPoint, achiveReadPoint, taskUnitClone,
      achiveUnit, refreshButton, refreshTime, refreshDimonds, refreshTimeText, dimondsRefreshNode,
      refreshRedPoint, refreshNoDimonds, refreshNoDimondsText, refreshButtonLiuguang,
      // the strip
      detailedInfor, detailedArrow, detailedLayer, detailedBg, taskGroup, levels, DeproImageBack,
      DeproImage, upButton, downButton)
  OPERATIONS(  // the page
      BuyAdButton,
      // the panels
      OnTaskButton, OnAchiveButton, OnRefresh,
      // the strip
      OnDetailedButton, OnDeUpAndDownButton)

  // ---------------------------------------------------------------------------------- the page
  float expPro = 0;  // how much of its level the track shows; 1: its end is reached

  InformationControler();
  ~InformationControler() override;
  void Created() override { _instence = this; }
  void Started() override;
  void ShowThisLayer();  // the tab is entered
  void SetData();
  void GetText();
  bool RefreshRedPoint() const;  // the tab's badge, asked in each frame

  // After a claim that pays experience: note `expPro * 100` before it, and let the bar run on from
  // there. All else that changed the level or its gifts calls SetInformationData(false).
  void StartRefreshExpIE(float pro);
  void SetInformationData(bool is_getTaskReward);  // header and track; true: the bar stays behind
  void AddExpPro(float oringePro, float lastPro);  // the bar runs from one fraction to another
  void RewardUpLevelAnim();                        // all gifts of a level are taken: on to the next
  void LoadUserIcon(const std::string& url);
  void BuyAdButton();  // gifts without videos

  // -------------------------------------------------------------------------------- the panels
  std::vector<Ref<TastUnit>> taskunitList;  // as they are shown, from the top
  std::vector<Ref<AchiveUnit>> achiveUnitList;

  void OnTaskButton();
  void OnAchiveButton();
  // Fill the rows anew. is_refresh: other tasks have come, the rows turn over to them one by one;
  // is_getRewardRefresh: one was claimed, and no row may jump away from under the finger.
  void SetTaskData(bool is_refresh, bool is_getRewardRefresh);
  void SetAchiveData(bool needComeAnim);
  void GetTaskText();  // the language has changed
  void OnRefresh();
  void UpdataTaskButton();
  void SatrtRefresh();  // of countdown and progress, every two seconds
  void StopRefresh();   // the tab is left: nothing goes on unseen

  // --------------------------------------------------------------------------------- the strip
  bool is_showDetailedLayer = false;
  bool is_moveFinish = false;                // it has slid down
  std::vector<Ref<DeLevelUnit>> deUnitList;  // its rows, by their levels
  int DeposIndex = 4;                        // the table's row that comes next below them
  float barValue = 1;                        // where the present level is; 1 top, 0 bottom

  void OnDetailedButton();
  void OnDeUpAndDownButton();

 private:
  // the page
  void ShowAccount();
  void SetRewardListData(bool is_getTaskReward);
  void Describe(int freeFrom, const char* allFree);
  Routine RefreshExp(float pro);
  void ArriveAtNextLevel();
  void GuideFreeAd();
  void SetFbIcon(const std::string& picture);
  std::unique_ptr<Sprite> Fbicon;
  std::string iconAddress_;  // of the picture that is shown or on its way
  TweenHandle bar_, slide_;

  // the panels
  void ShowPanel(bool theTasks);
  bool TasksWait() const;
  bool AwardsWait() const;
  static bool MayRefreshFree();  // all are claimed
  void ShowRedPoints();
  void Refuse(const std::string& reason);
  void SetRefewshButtonTrue();
  void ShowTasks();
  void ShowTimeLeft();
  Routine UpdataThisLayer();
  Routine TaskComAnim();
  Routine TaskRefrushAnim();
  Routine AchiveComeAnim();
  bool is_task = false;
  std::vector<int> _taskDataList;  // the tasks of the rows, by id

  // the strip
  void StartLevels();
  void OpenLevels();
  void CloseLevels();
  void FadePage(float alpha, float after);
  float Away() const;
  void DebuttonInter();
  void deScorllBarValue();
  void SetDetailedData();
  void FillLevel(SceneObject* row, int index);
  void OnDeScrolRcetListener();
  void GetDeLayerText();
};
