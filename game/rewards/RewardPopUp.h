// One reward, large, with what the player has of it now; OK, or a tap beside the card, sends it
// flying to where it is kept. It only shows: the caller has granted it already.
#pragma once
#include "game/foundation/ui/UIBase.h"
#include "game/heroes/RoleType.h"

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

  int type = 0;
  int64_t reward_id = 0;    // an amount; of chests and equipment, which one
  bool is_levelUp = false;  // the player's page celebrates when the card has gone

  void Created() override { _instence = this; }
  void SetData(int type, int64_t number, bool isUpLevel);      // before or after OpenLayer
  void SetNewHero(DataStruct::RoleType hero, bool isUpLevel);  // with his own face and name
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
