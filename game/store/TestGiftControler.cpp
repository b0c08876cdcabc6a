#include "game/store/TestGiftControler.h"

#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/popups/SetUp.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/store/GiftGrants.h"
#include "game/store/GiftOffers.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/Purchase.h"
#include "game/store/ShovolGiftManager.h"

REGISTER(TestGiftControler, UIBase)

using DataStruct::GiftType;

namespace {
constexpr std::array kGifts{1001, 1002, 2001, 2002, 3001, 3002, 5, 4001, 1, 2, 3, 4};

std::string NameOf(int gift, bool isTitle) {
  const GiftOffer& offer = *FindGiftOffer(gift);
  return gift == 4 && !isTitle ? GetText("UI", offer.name) : NameText(offer);
}
}  // namespace

void TestGiftControler::OpenLayer() {
  if (SetUp::_instence->thisLayer->IsOn()) SetUp::_instence->CloseLayer();
  UIBase::OpenLayer();
  for (size_t i = 0; i < kGifts.size(); i++)
    giftListButton[i]->object->Below<Text>()->SetText(NameOf(kGifts[i], false));
  OnEightButton(0);
}

void TestGiftControler::OnEightButton(int index) {
  gift_ = kGifts.at(index);
  title->SetText(NameOf(gift_, true));
  buyButtonText->SetText(GetText("UI", "BUG") + "   " + PriceText(FindGiftOffer(gift_)->product));
  for (const Ref<GiftPackageUnit>& cell : giftUnitList) cell->object->Show(false);
  const auto& row = *ReadGiftPackage::_instence->GetStructByID(gift_);
  size_t shown = 0;
  for (const auto& [kind, good] : row.GiftList) {
    if (kind == GiftType::SniperRole || kind == GiftType::NinjaRole ||
        kind == GiftType::SignalmanRole || shown == giftUnitList.size())
      continue;
    giftUnitList[shown]->object->Show(true);
    giftUnitList[shown++]->SetData(kind, good);
  }
}

void TestGiftControler::BuyButton() {
  Buy(this, FindGiftOffer(gift_)->product, [this, gift = gift_] {
    const DataStruct::GiftGoods goods = GoodsForPlayer(gift);
    if (gift > 9)
      ShovolGiftManager::_instence->BuyGiftTest(gift);
    else
      GiftPackageDataManager::_instence->BuyGiftPackageTest(gift);
    GiftRewaardPop::_instence->OpenThisLayer(goods, false);
    CloseLayer();
  });
}
