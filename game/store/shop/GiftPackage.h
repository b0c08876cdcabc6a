// A gift pack on its card in the shop: what it holds, how long it can be had, and for how much.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "engine/platform/WallClock.h"

class Button;
class GiftPackageUnit;
class Text;
struct GiftSaveData;

class GiftPackage : public Component {
 public:
  // set in the template
  Ref<Text> titleText, timeText, buyButtonText;
  std::vector<Ref<GiftPackageUnit>> giftUnitList;  // as many as it holds, without a sniper
  Ref<Button> buyButton;
  Ref<SceneObject> partic;  // glitters while the pack can be bought
  Ref<Text> roleName;       // of the sniper, who stands beside them
  FIELDS(titleText, timeText, buyButtonText, giftUnitList, buyButton, partic, Optional(roleName))
  OPERATIONS(OnBuyButton)

  void Created() override;
  void SetData(GiftSaveData& pack);
  void GetText();
  void OnBuyButton();

  void Pop();          // a new pack shows itself
  void ComeAnimOne();  // what it holds waits, unseen
  void ComeAnimTwo();  // and drops in, one after the other
  void Close();        // it can no longer be bought

 private:
  void ShowContents();
  void BuyButtonCallBack(int id);
  void TimeIsUp();

  int id_ = 0;
  UtcTime until_{};  // it is offered
};
