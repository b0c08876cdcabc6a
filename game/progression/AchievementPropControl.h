// The toast "Achieved!", and how an achievement is called.
#pragma once
#include "engine/object/Component.h"
#include "game/progression/AchievementManager.h"

class Image;
class Text;

class AchievementPropControl : public Component {
 public:
  static inline Ref<AchievementPropControl> _intance;

  // set in the scene file
  Ref<SceneObject> achievementProp_Root;
  Ref<Text> achievement_title, achievement_name;
  Ref<Image> achievement_image;
  FIELDS(achievementProp_Root, achievement_title, achievement_name, achievement_image)

  void Created() override { _intance = this; }
  void GetNewAchiveTip(const AchievementSave& line);
  static std::string GetAchiveIcon(int icon) { return "UI/成就icon/" + std::to_string(icon); }
  static std::string GetAchiveName(const AchievementSave& line);
  // Players count minutes of battle, and a hero's levels within his rank.
  static int AsTold(const AchievementSave& line, int number);

 private:
  // One after the other. Waits for greater moments: a chest's prize, a speech, a battle's end until
  // its tune plays.
  void Pop();
  void Tell(const AchievementSave& line);
  std::vector<AchievementSave> untold_;
};
