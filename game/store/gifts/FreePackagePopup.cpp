#include "game/store/gifts/FreePackagePopup.h"

#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/stagemap/MapControl.h"
#include "game/store/gifts/PackagePopup.h"

REGISTER(FreePackagePopup, UIBase)

namespace {
constexpr int kHunterPiece = 9201;

void ShowReminder() {
  MapControl::WhenAtRest([] { PackagePopupHelper::TryOpenPopupAfterEnterGame(); });
}

void ShowPiece() {
  DataStruct::GiftGoods piece;
  piece[DataStruct::GiftType::HunterRoleEquip1] = {1, kHunterPiece};
  GiftRewaardPop::_instence->closedCallback = ShowReminder;
  GiftRewaardPop::_instence->OpenThisLayer(piece, false, 0);
}
}  // namespace

void FreePackagePopup::Started() {
  SetActionBack({}, [this] {
    if (onClosed) onClosed();
  });
}

void FreePackagePopup::Open(const FreePackagePopupData& data) {
  PlayClick();
  titleText->SetText(data.title);
  const auto write = [](Text& text, int count) { text.SetText("x" + AmountText(count)); };
  write(*goldText, data.gold);
  write(*diamondText, data.diamond);
  write(*bookText, data.book);
  write(*shovelText, data.shovel);
  write(*medalText, data.medal);
  write(*hunterEquipmentText, data.hunterEquipment);
  OpenLayer();
}

void FreePackagePopup::CloseLayer() {
  if (!IsOpen()) return;
  PlayClick();
  UIBase::CloseLayer();
}

void FreePackagePopupHelper::TryOpenPopupAfterEnterGame() {
  PlayerConfig& config = *PlayerConfig::_instance;
  RolesDataManage& heroes = *RolesDataManage::_instance;
  const bool isOwed =
      config.hasHunterCompensate() && heroes.IsRoleUnLock(DataStruct::RoleType::Role_Hunter);
  if (config.hasHunterCompensate()) config.SethasHunterCompensate(false);
  if (!isOwed) return ShowReminder();
  heroes.UnlockEqByID(kHunterPiece);
  FreePackagePopup::instance->onClosed = ShowPiece;
  FreePackagePopup::instance->Open(
      {.hunterEquipment = 1, .title = GetText("UI", "FeedbackPackage")});
}
