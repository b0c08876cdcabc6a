// One offer as a page: who or what it is about, and a cell for each thing in it.
#pragma once
#include <optional>
#include <vector>

#include "engine/object/Component.h"
#include "engine/platform/WallClock.h"
#include "game/profile/PlayerSaveData.h"
#include "game/rewards/Reward.h"

class Image;
class RewardCell;
class Text;
struct KestromActivity;

// What is needed to sell an offer, with what is needed to show it.
struct LimitedGiftPackData : LimitedGiftPackData_Back {
  UtcTime ends;
  std::optional<int> left;  // purchases today, where they are counted
  bool isUnseen = false;    // it came up, and its popup has not opened since
};

LimitedGiftPackData OfferOf(const KestromActivity& activity);

// As they are paid now. A hero, or one fragment of him, is cards of his for who owns him
// already.
std::vector<Reward> RewardsOf(const LimitedGiftPackData_Back& offer);

class LimitedGiftPackitem : public Component {
 public:
  // set in the template
  Ref<SceneObject> npc_icon, hero;  // the banner without a hero, and with one
  std::vector<Ref<Image>> heaps;    // of the first goods, on the banner without a hero
  Ref<Image> role_icon, quality_icon;
  Ref<Text> role_name;
  std::vector<Ref<RewardCell>> gift_list;
  FIELDS(npc_icon, hero, heaps, role_icon, quality_icon, role_name, gift_list)

  void SetData(const LimitedGiftPackData& offer);
  SceneObject* PictureAt(size_t place) const;  // of what flies home; the last one serves the rest

 private:
  void ShowHeaps(const std::vector<Reward>& rewards) const;
};
