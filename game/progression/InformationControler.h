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

class InformationControler : public Component {
 public:
  static inline Ref<InformationControler> _instence;

  // set in the scene file
  Ref<Text> playerLevel;
  std::vector<Ref<LevelReward>> gifts;  // along the level bar
  Ref<Image> track;
  Ref<Text> level_from, level_to;
  Ref<Button> tasks, awards;  // which list is shown
  Ref<SceneObject> tasks_news, awards_news;
  Ref<SceneObject> row;  // template
  FIELDS(playerLevel, gifts, track, level_from, level_to, tasks, awards, tasks_news, awards_news,
         row)
  OPERATIONS(ShowTasks, ShowAwards)

  void Created() override { _instence = this; }
  void Started() override;
  void ShowThisLayer();
  bool RefreshRedPoint() const { return TasksWait() || AwardsWait() || GiftsWait(); }
  void ShowTasks() { Show(true); }
  void ShowAwards() { Show(false); }
  void ShowLevelUp();
  void ShowGifts();

 private:
  void Show(bool theTasks);
  void Fill();
  void Claim(size_t place);
  bool TasksWait() const;
  bool AwardsWait() const;
  bool GiftsWait() const;
  static float Reached();  // percent of the level whose gifts are shown
  std::vector<Ref<ProgressRow>> rows_;
  bool showsTasks_ = false;
};
