// The player's page: who he is, the gifts of his level, the tasks of the day and the awards.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/RewardData.h"

class Button;
class Image;
class LevelReward;
class RewardCell;
class Text;

class ProgressRow : public Component {  // a task or an award
 public:
  // set in the template
  Ref<Image> icon;
  Ref<Text> title, amount;
  Ref<Image> progress;
  Ref<SceneObject> pending, done;  // still to do; taken
  Ref<Button> claim;
  std::vector<Ref<RewardCell>> rewards;
  FIELDS(icon, title, amount, progress, pending, done, claim, rewards)

  struct Line {
    std::string picture, title;
    int number = 0, needed = 0;
    bool isComplete = false, isTaken = false;
    const List<DataStruct::RewardData>* rewards = nullptr;
    int hero = 0;         // whose deed it is; his head takes the picture's place
    bool isTime = false;  // the bar alone tells how far it is: nobody counts seconds
  };
  void Show(const Line& line);
};

// One screen in three files, each with its own fields and operations here.
class InformationControler : public Component {
 public:
  static inline Ref<InformationControler> _instence;

  // The page: who plays, and the gifts of his level (InformationControler.cpp)
  Ref<Text> playerLevel;
  std::vector<Ref<LevelReward>> gifts;  // along the level bar
  Ref<Image> track;
  Ref<Text> level_from, level_to;

  // The panels: tasks and achievements (InformationControler_Panels.cpp)
  Ref<Button> tasks, awards;  // which list is shown
  Ref<SceneObject> tasks_news, awards_news;
  Ref<SceneObject> row;  // template

  // The strip: the gifts of all levels (InformationControler_Levels.cpp)

  FIELDS(  // the page
      playerLevel, gifts, track, level_from, level_to,
      // the panels
      tasks, awards, tasks_news, awards_news, row
      // the strip
  )
  OPERATIONS(  // the panels
      ShowTasks, ShowAwards)

  // ---------------------------------------------------------------------------------- the page
  float expPro = 0;  // how much of its level the track shows; 1: its end is reached

  void Created() override { _instence = this; }
  void Started() override;
  void ShowThisLayer();  // the tab is entered
  void SetData();
  void GetText();
  bool RefreshRedPoint() const { return TasksWait() || AwardsWait() || GiftsWait(); }

  // After a claim that pays experience: note `expPro * 100` before it, and let the bar run on from
  // there. All else that changed the level or its gifts calls SetInformationData(false).
  void StartRefreshExpIE(float pro);
  void SetInformationData(bool is_getTaskReward);  // header and track; true: the bar stays behind
  void SetRewardListData(bool is_getTaskReward);   // the track alone
  void RewardUpLevelAnim();                        // all gifts of a level are taken: on to the next

  // -------------------------------------------------------------------------------- the panels
  void ShowTasks() { Show(true); }
  void ShowAwards() { Show(false); }

  // --------------------------------------------------------------------------------- the strip

 private:
  // the page
  bool GiftsWait() const;

  // the panels
  void Show(bool theTasks);
  void Fill();
  void Claim(size_t place);
  bool TasksWait() const;
  bool AwardsWait() const;
  std::vector<Ref<ProgressRow>> rows_;
  bool showsTasks_ = false;

  // the strip
};
