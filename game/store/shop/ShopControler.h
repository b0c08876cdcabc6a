// The shop tab: the gift pack of these days, the pack that ends all ads, four gifts a day, gems for
// money, and the rest for gems.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class Button;
class DailyUnit;
class ExchangeUnit;
class GemsUnit;
class GiftPackage;
class ScrollView;
class Text;

class ShopControler : public Component {
 public:
  static inline Ref<ShopControler> _instence;

  // set in the scene file
  Ref<ScrollView> scroll;
  std::vector<Ref<SceneObject>> fourMoveList;  // what slides in, from the top
  Ref<SceneObject> noTouch;                    // while something leaves
  Ref<SceneObject> giftShowObj, giftMoveObj;   // place of the gift pack; the strip of all five
  std::vector<Ref<GiftPackage>> giftPackageList;
  Ref<SceneObject> noAdObj, noAdMove;  // place of the pack without ads; what slides away
  Ref<Button> noAdButton;
  Ref<Text> noAdButtonText;
  Ref<Text> dailyDes;
  Ref<SceneObject> ADButton;
  Ref<Text> adText;  // how much sooner the next gift comes
  std::vector<Ref<DailyUnit>> dailyUnitList;
  Ref<SceneObject> gemsObj;
  std::vector<Ref<GemsUnit>> gemsUnitList;
  std::vector<Ref<ExchangeUnit>> exchangeList;
  FIELDS(scroll, fourMoveList, noTouch, giftShowObj, giftMoveObj, giftPackageList, noAdObj,
         noAdMove, noAdButton, noAdButtonText, dailyDes, ADButton, adText, dailyUnitList, gemsObj,
         gemsUnitList, exchangeList)
  OPERATIONS(OnBuyNoAdButton, ADShow)

  void Created() override;
  void Started() override;

  void ShowThisLayer(bool comesFromAnotherTab);
  void SetLayerValue(float value);  // scrolls there: 1 top, 0 bottom
  void ShowGems();
  bool RefreshRedPoint() const;  // a new pack, or a gift of the day

  void SetData();
  void GetText();

  // The gift pack. After a purchase, or when its time is up, the next one is made ready first and
  // comes by StartBuyGiftAnim.
  void SetGiftData(bool isNext);
  void StartBuyGiftAnim();
  void TakeOffWhatCameOtherwise();  // while the shop is open

  void OnBuyNoAdButton();

  // The gifts of the day
  void SetDailyData();
  void ADShow();  // a video shortens the wait

 private:
  void SetNoAdData();
  void NoAdBought();
  Sequence Fold(SceneObject* place, SceneObject* inside);
  Routine RefreshDaily();

  int giftID = 0;  // the pack that was shown last
};
