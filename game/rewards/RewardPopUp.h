// One reward, large, with what the player has of it now; OK, or a tap beside the card, sends it
// flying to where it is kept. It only shows: the caller has granted it already.
#pragma once
#include "game/foundation/ui/UIBase.h"
#include "game/rewards/Reward.h"

class Button;
class Text;

class RewardPopUp : public UIBase {
 public:
  static inline Ref<RewardPopUp> _instence;
  enum Type { Gold = 1, Diamonds, Shovels, Hero, Chest, Equipment, Guides };

  // set in the scene file
  Ref<Image> icon, smallIconl;
  Ref<Text> shovelText, shoveNumberText;    // what was won, and how much
  Ref<Text> yourShovelText, smallIconText;  // the total with its caption
  Ref<Button> confirmButton;
  FIELDS(icon, smallIconl, shovelText, shoveNumberText, yourShovelText, smallIconText,
         confirmButton)
  OPERATIONS(OnCloseButton)

  Reward reward;
  bool is_levelUp = false;  // the player's page celebrates when the card has gone

  void Created() override { _instence = this; }
  void SetData(const Reward& shown, bool isUpLevel);       // before or after OpenLayer
  void SetData(int type, int64_t number, bool isUpLevel);  // number: how many, or which one
  void OpenLayer() override;
  void CloseLayer() override;
  void OnCloseButton();
  bool IsShowThisLayer() const { return is_Open; }

 private:
  void TextFontSize();
  void Accept(bool taps);
  bool FlyAway();  // false: this kind has no way to go
  void CelebrateLevel();
  bool is_Open = false;
};
