// What stands on the shop's shelves: gems for money; gold, shovels and rulebooks for gems.
#pragma once
#include "engine/object/Component.h"
#include "game/rewards/Reward.h"

class Image;
class Text;

class GemsUnit : public Component {
 public:
  // set in the template
  int dimondsNumber = 100;  // one of the store's packs
  Ref<Image> icon;
  Ref<Text> numberText, moneyText;
  FIELDS(dimondsNumber, icon, numberText, moneyText)
  OPERATIONS(OnDimondsButton)

  void SetData();
  void OnDimondsButton();
};

class ExchangeUnit : public Component {
 public:
  // set in the template
  RewardKind kind = RewardKind::Gold;
  int number = 1000;
  int dimondsNumber = 10;  // its price
  Ref<Image> icon;
  Ref<Text> numberText, dimondsNumberText;
  Ref<SceneObject> noDimonds;  // a notice
  FIELDS(kind, number, dimondsNumber, icon, numberText, dimondsNumberText, noDimonds)
  OPERATIONS(OnBuyButton)

  void SetData();
  void OnBuyButton();
};
