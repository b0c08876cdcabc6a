// The rows of the chest tab: one for each chest that is held. `ChestControler` makes them and
// fills them anew whenever chests come or go.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Button;
class Image;
class Text;
struct ChestSaveData;

class GoldGemChestUnit : public Component {  // gold or gems, free
 public:
  // set in the template
  Ref<Image> icon;
  Ref<Text> amount;
  Ref<Button> openButton;
  Ref<SceneObject> shelf;  // shown by the first of a row
  FIELDS(icon, amount, openButton, shelf)

  int64_t goldDimonsNumber = 100;  // what it will give

  void Created() override;
  void SetData(const ChestSaveData& chest);
  void OnOpenButton();

 private:
  int64_t once_id_ = 0;
  bool isGold_ = true;
};

// Hero cards: time opens it, gems open it now, and a video takes half an hour off. The first ones,
// from the lessons, are free.
class CarChestUnit : public Component {
 public:
  // set in the template
  Ref<Image> icon;
  Ref<SceneObject> clock;
  Ref<Text> time;
  Ref<Button> buyButton, adButton;
  Ref<SceneObject> price, freeText;
  Ref<Text> dimondsText, adText;  // adText: how much sooner a video opens it
  Ref<SceneObject> waiting, vipSlot, vipNeeded;
  Ref<SceneObject> shortage;  // slides out from behind the button
  FIELDS(icon, clock, time, buyButton, adButton, price, freeText, dimondsText, adText, waiting,
         vipSlot, vipNeeded, shortage)

  int64_t dimondsNumber = 0;  // to open it now
  bool is_OverTime = false;
  bool is_guideChest = false;

  static bool IsGuideChest(int id);

  void Created() override;
  void SetData(const ChestSaveData& chest, int dex);  // dex: its place among the card chests
  void SetTime();                                     // in each frame, of those whose turn has come
  void OnBuyButton();
  void ADShow();
  void CutButton();  // from video to gems or back

  // One of many
  int GetConsumedDiamonds() const;
  std::vector<int> GetReward();  // a hero for each card; kNothingDrawn: there was nothing for him
  void Open8();

 private:
  enum class Look { Ready, Counting, Waiting };
  void Show(Look look);
  void ShowButtons();
  ChestSaveData* Chest() const;
  int64_t once_id_ = 0;
};
