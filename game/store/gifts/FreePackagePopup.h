// A present for those who own the hunter, once: a piece of his equipment.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

struct FreePackagePopupData {
  int gold = 0, diamond = 0, book = 0, shovel = 0, medal = 0, hunterEquipment = 0;
  std::string title;
};

class FreePackagePopup : public UIBase {
 public:
  static inline Ref<FreePackagePopup> instance;

  // set in the scene file
  Ref<Text> titleText, goldText, diamondText, bookText, shovelText, medalText, hunterEquipmentText;
  FIELDS(titleText, goldText, diamondText, bookText, shovelText, medalText, hunterEquipmentText)

  std::function<void()> onClosed;  // each time it has gone

  void Created() override { instance = this; }
  void Started() override;
  void Open(const FreePackagePopupData& data);
  void CloseLayer() override;
};

namespace FreePackagePopupHelper {
// The present, when it is owed, and then the reminder of what is on offer.
void TryOpenPopupAfterEnterGame();
}  // namespace FreePackagePopupHelper
