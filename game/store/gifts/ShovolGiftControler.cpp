#include "game/store/gifts/ShovolGiftControler.h"

#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/store/BackGift.h"
#include "game/store/GiftGrants.h"
#include "game/store/GiftOffers.h"
#include "game/store/Purchase.h"
#include "game/store/ShovolGiftManager.h"
#include "game/store/gifts/GiftView.h"
#include "game/store/gifts/LoopRoleGift.h"

REGISTER(ShovolGiftControler, UIBase)

namespace {
// Just after its last moment, so that it is no longer on offer when the clock ends.
UtcTime EndOf(const ShovolGiftData& gift) {
  return UtcNow() + gift.GetTime() + std::chrono::milliseconds(1);
}
}  // namespace

void ShovolGiftControler::Started() {
  CountDownBelow(*MainGiftObj, UtcNow()).ended.Add(this, &ShovolGiftControler::SetMainGiftData);
  view->ended.Add(this, &ShovolGiftControler::RunOut);
  BackGiftReceive::_instence->closed.Add(this, &ShovolGiftControler::SetMainGiftData);
  ReadTextConfig::languageChanged.Add(this, &ShovolGiftControler::SetData);
  SetMainGiftData();
}

void ShovolGiftControler::SetMainGiftData() {
  LoopRoleGift::_instence->SetMainButtonData();  // both sell the ninja
  const ShovolGiftData* gift = ShovolGiftManager::_instence->GetShovolGift();
  MainGiftObj->Show(gift);
  if (!gift) return;
  MainGiftObj->Child("Picture")->Get<Image>()->sprite =
      ReadGiftPackage::_instence->GiftSprit(gift->id);
  CountDownBelow(*MainGiftObj, EndOf(*gift));
}

Image& ShovolGiftControler::ShowMainGift() {
  SetMainGiftData();
  Layout::ArrangeAll();  // its neighbours make room at once
  return *MainGiftObj->Child("Picture")->Get<Image>();
}

void ShovolGiftControler::OpenLayer() {
  PlayBigClick();
  SetMainGiftData();
  if (!MainGiftObj->IsOn()) return;  // it has just run out
  SetData();
  UIBase::OpenLayer();
}

void ShovolGiftControler::SetData() {
  const ShovolGiftData* gift = ShovolGiftManager::_instence->GetShovolGift();
  const GiftOffer* offer = gift ? FindGiftOffer(gift->id) : nullptr;
  if (!offer) return;
  shown_ = gift->id;
  view->Show(*offer, EndOf(*gift));
}

void ShovolGiftControler::CloseLayer() {
  PlayBigClick();
  UIBase::CloseLayer();
}

void ShovolGiftControler::RunOut() {
  SetMainGiftData();
  if (thisLayer->IsOn()) CloseLayer();
}

// What is paid for is what the card shows now, whatever is on offer when the store answers.
void ShovolGiftControler::OnBuyButton() {
  const ShovolGiftData* gift = ShovolGiftManager::_instence->GetShovolGift();
  if (!gift || gift->id != shown_) return RunOut();
  Buy(this, FindGiftOffer(shown_)->product, [this, gift = shown_] { BuyButtonCallBack(gift); });
}

void ShovolGiftControler::BuyButtonCallBack(int gift) {
  if (thisLayer->IsOn()) CloseLayer();
  const DataStruct::GiftGoods goods = GoodsForPlayer(gift);
  ShovolGiftManager::_instence->BuyGift(gift);
  GiftRewaardPop::_instence->OpenThisLayer(goods, false);
  SetMainGiftData();
}
