/*
 * Shows the seven gifts on a card, lets the player take today's, and keeps the button and badge
 * beside the map up to date. All state is in SevenDaySignManager; the card and its units only draw
 * it, so SetData must follow whatever changes it. Taking a gift runs from ReciveButton through
 * Sign to a redraw, and ends in the popup that shows what was won.
 */
#include "game/progression/SevenDaySignPop.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/popups/Notices.h"
#include "game/progression/SevenDaySignManager.h"
#include "game/rewards/GiftRewaardPop.h"

REGISTER(SevenDayUnit, Component)
REGISTER(SevenDaySignPop, UIBase)

namespace {
SevenDaySignManager& Visits() { return *SevenDaySignManager::_instence; }
}  // namespace

// --------------------------------------------------------------------------------------- one day
void SevenDayUnit::SetData(int index) {
  const auto& [kind, good] = SevenDaySignManager::kGifts[index];
  // Experience comes as one card, which says how much it is.
  number->SetText(AmountText(kind == DataStruct::GiftType::Exp ? 1 : good.Number));
  // With three gifts taken, units 0 to 2 are ticked. Unit 3 is lit if today's gift is still to be
  // had and plain if it was the third; those after it are plain.
  const int taken = Visits()._save_data.signTime;
  if (index < taken) return Signed();
  index == taken && !Visits().DayIsSign() ? NowDaySign() : NoSign();
}

void SevenDayUnit::Signed() { Show("ui/cell/off", true, false); }
void SevenDayUnit::NoSign() { Show("ui/cell/own", false, false); }
void SevenDayUnit::NowDaySign() { Show("ui/cell/done", false, true); }

void SevenDayUnit::Show(const char* plate, bool isTaken, bool isToday) {
  Get<Image>()->SetSprite(plate);
  isSignImage->Show(isTaken);
  partic->Show(isToday);
  if (lastPartic) lastPartic->Show(isToday);
}

// -------------------------------------------------------------------------------------- the card
void SevenDaySignPop::SetMainButton() {
  const bool isSigned = Visits().DayIsSign();  // the manager begins a new round here
  mainSevenButtonOBJ->Show(SevenDaySignManager::IsOffered());
  mainSignPar->Show(!isSigned);
}

void SevenDaySignPop::SetData() {
  // This has to come before the units are filled. After a full round it sets signTime from 7 back
  // to 0 on the next day; units that still read 7 would all show as taken.
  const bool isSigned = Visits().DayIsSign();
  for (size_t i = 0; i < sevenListUnit.size(); i++) sevenListUnit[i]->SetData(static_cast<int>(i));
  reciveButton->interactable = !isSigned;
  RecivedText->SetText(isSigned ? "已领取" : "领取");
  closeButton->Show(isSigned);
}

void SevenDaySignPop::OnButtonOpenThisLayer() {
  PlayBigClick();
  OpenLayer();
  SetData();
}

bool SevenDaySignPop::OpenThisLayer() {
  if (!SevenDaySignManager::IsOffered() || Visits().DayIsSign()) return false;
  OpenLayer();
  SetData();
  return true;
}

void SevenDaySignPop::CloseLayer() {
  PlayBigClick();
  UIBase::CloseLayer();
}

void SevenDaySignPop::ReciveButton() {
  if (!IsOpen()) return;  // a double tap
  // Asked anew at the tap, because the answer depends on the clock and not on what the card last
  // showed. It also brings signTime below 7 before Sign uses it.
  if (Visits().DayIsSign()) {
    ICloudPop::_instence->OpenLayer_New_QRW(ICloudPop::SignedIn);
    return CloseLayer();
  }
  Visits().Sign();
  SetData();  // the tick is seen before the card goes
  CloseLayer();
  // The badge beside the map is drawn apart from the card and goes out only with this call.
  SetMainButton();
  // Sign has paid already and moved the count, hence the minus one: after the first gift signTime
  // is 1 and kGifts[0] is shown.
  const auto& [kind, good] = SevenDaySignManager::kGifts[Visits()._save_data.signTime - 1];
  DataStruct::GiftGoods gift;
  gift[kind] = good;
  GiftRewaardPop::_instence->OpenThisLayer(gift, true, GiftRewaardPop::SignIn);
}
