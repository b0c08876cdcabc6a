// One good of the medal shop: gems, a rulebook, or fragments of a hero. Once bought it stays on its
// shelf, without a price, until new goods come.
#pragma once
#include "engine/object/Component.h"
#include "game/rewards/Reward.h"

class Button;
class RewardCell;
class Text;
struct CavernRewardRole;

class ChllengeChangeUnit : public Component {
 public:
  // set in the template
  Ref<RewardCell> cell;
  Ref<Text> priceText;
  Ref<Button> buyButton;
  Ref<SceneObject> soldNote;
  FIELDS(cell, priceText, buyButton, soldNote)
  OPERATIONS(OnBuyDimonds)

  // What it offers. The first two take the offer's key in the record.
  void SetDataByDimonds(int key);
  void SetDataByTacticalGuide(int key);
  void SetData(const CavernRewardRole& offer);
  void OnBuyDimonds();

 private:
  void Offer(const Reward& reward, int key, int64_t price, bool isSold);
  void TakeFromShelf() const;

  Reward reward_;
  int key_ = 0;        // of the offer, among its kind
  int64_t price_ = 0;  // medals
};
