// VIP: bought once, for ever. The button on the player's page, the popup that sells it, and the one
// that hands it back to who had it before.
#pragma once
#include <string>
#include <vector>

#include "game/foundation/ui/UIBase.h"

class Button;
class Text;

class VipControlor : public UIBase {
 public:
  static inline Ref<VipControlor> _instance;

  // set in the scene file: the button
  Ref<Button> vipButton, vipBackButton;  // the second in its place while VIP waits to be taken back
  Ref<SceneObject> vipButtonPartic;      // of a VIP's button
  Ref<SceneObject> shopOffer;            // on the shop's wall, for who is none yet
  Ref<SceneObject> flowerParitic;        // when it was bought
  // The popup
  Ref<SceneObject> vipIcon, goldIcon, medalIcon, expIcon;
  Ref<Text> layerDes, addGoldnumberDes, addMedalDes, addExpDes;
  Ref<Text> deDes, deGoldeNumber, deExpNumber, deMedalNumebr;  // what is banked for the buyer
  Ref<SceneObject> levelObj;                                   // what its levels would bring
  std::vector<Ref<Text>> levelNumbers;                         // gold, gems, shovels, chests
  Ref<Button> buyButton;
  Ref<Text> buyButtonText;
  FIELDS(vipButton, vipBackButton, vipButtonPartic, shopOffer, flowerParitic, vipIcon, goldIcon,
         medalIcon, expIcon, layerDes, addGoldnumberDes, addMedalDes, addExpDes, deDes,
         deGoldeNumber, deExpNumber, deMedalNumebr, levelObj, levelNumbers, buyButton,
         buyButtonText)
  OPERATIONS(BuyButton)

  void Created() override { _instance = this; }
  void Started() override;
  void OpenLayer() override;
  void CloseLayer() override;
  void NeedOpen();  // the player's page is entered: it opens by itself once a day
  void SetInformButtonData();
  void SetData();
  void GetText();
  void BuyButton();

  SceneObject* Home() const;  // where a VIP's crown flies: the button, or the tab that has it

  // What stands between the first two "*" is golden.
  static std::string ChangeDesColor(const std::string& text);

 private:
  void OpenByItself();
  void Bought();
  void ShowLevelRewards();
};

// VIP that was paid for in an earlier run, or came with a code, is taken here.
class VipBackPop : public UIBase {
 public:
  static inline Ref<VipBackPop> _instance;
  Ref<SceneObject> particle;
  FIELDS(particle)

  void Created() override { _instance = this; }
  void OpenLayer() override;
  void CloseLayer() override;

 private:
  int64_t gold_ = 0;  // that came with it
};
