// One reward, large, with what the player has of it now; OK sends it flying to where it is kept.
// The caller has granted it already.
#pragma once
#include "game/foundation/ReadRolesData.h"
#include "game/foundation/UIBase.h"

class Button;
class Text;

class RewardPopUp : public UIBase {
 public:
  static inline Ref<RewardPopUp> _instence;
  enum Type { Gold = 1, Diamonds, Shovels, Hero, Chest, Equipment, Guides };

  // set in the scene file
  Ref<Image> icon, smallIconl;
  Ref<Text> shoveNumberText, shovelText, yourShovelText, smallIconText;
  Ref<Button> confirmButton;
  FIELDS(icon, smallIconl, shoveNumberText, shovelText, yourShovelText, smallIconText,
         confirmButton)
  OPERATIONS(OnCloseButton)

  void Created() override { _instence = this; }
  void SetData(int type, int64_t number, bool isUpLevel);
  void OpenLayer() override;
  void CloseLayer() override;
  void OnCloseButton();
  bool IsShowThisLayer() const { return is_Open; }

 private:
  void Accept(bool taps);
  void FlyAway();
  void ShowHero(DataStruct::RoleType hero);
  int type_ = 0;
  int64_t reward_id = 0;  // an amount, or what exactly
  bool is_levelUp = false, is_Open = false;
};
