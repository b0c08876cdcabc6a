// The gifts of one player level along its bar of experience. The page has two: when a level's last
// gift is taken, the next level slides in.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Image;
class LevelReward;
class Particles;
class Text;

class LevelTrack : public Component {
 public:
  // set in the template
  Ref<Text> firstLevel, lastLevel;
  Ref<Image> progreeImage;
  Ref<Particles> particPro;         // at the bar's head
  Ref<LevelReward> faceBookNode;    // pays for a linked account
  Ref<LevelReward> rewardListUnit;  // template
  FIELDS(firstLevel, lastLevel, progreeImage, particPro, faceBookNode, rewardListUnit)

  std::vector<Ref<LevelReward>> rewardIconList;  // hidden ones are spare

  // What the profile says now. Only `takesTaps` lets gifts be taken.
  void SetData(bool takesTaps);
  void SetExpProIma(float progress);  // 1: up to the last gift; more: to the end. It lights gifts
  float Progress() const { return progress_; }
  void Sparkle(bool on);  // the bar is on its way

  static bool IsMaxLevel();    // no gifts are left
  static float Fraction();     // of the level whose gifts are due; 1 when the player is beyond it
  static bool HasGift();       // one can be taken
  static float PartOfLevel();  // how much of his present level the player has done

 private:
  float progress_ = 0;
};
