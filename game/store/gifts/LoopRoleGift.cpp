#include "game/store/gifts/LoopRoleGift.h"

#include "engine/ui/Image.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/store/GiftGrants.h"
#include "game/store/GiftOffers.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/LoopRoolGiftManager.h"
#include "game/store/Purchase.h"
#include "game/store/ShovolGiftManager.h"
#include "game/store/gifts/GiftView.h"
#include "game/store/gifts/ShovolGiftControler.h"

REGISTER(LoopRoleGift, UIBase)

namespace {
constexpr int kSniperPack = 2, kNinjaPack = 3001;

GiftOffer OfferOf(int hero) {
  GiftOffer offer = *FindGiftOffer(hero == LoopRoolGiftManager::kSniper ? kSniperPack : kNinjaPack);
  offer.name = "HeroComeBackGift";
  offer.off = 60;
  return offer;
}

UtcTime EndOfDay() {  // just after its last moment
  const double seconds = LoopRoolGiftManager::_instence->ShowTime();
  return UtcNow() + std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000) + 1);
}
}  // namespace

void LoopRoleGift::Started() {
  CountDownBelow(*mainGiftObj, UtcNow()).ended.Add(this, &LoopRoleGift::SetMainButtonData);
  view->ended.Add(this, &LoopRoleGift::RunOut);
  ReadTextConfig::languageChanged.Add(this, &LoopRoleGift::SetData);
  SetMainButtonData();
}

void LoopRoleGift::SetMainButtonData() {
  const int hero = LoopRoolGiftManager::_instence->isShowGift();
  mainGiftObj->Show(hero > 0);
  if (hero == 0) return;
  mainGiftObj->Child("Picture")->Get<Image>()->SetSprite(
      hero == LoopRoolGiftManager::kSniper ? "UI/RoleIcon/1/狙击手" : "UI/RoleIcon/1/忍者");
  CountDownBelow(*mainGiftObj, EndOfDay());
}

const Sprite* LoopRoleGift::HeroPicture() const {
  return mainGiftObj->Child("Picture")->Get<Image>()->sprite;
}

bool LoopRoleGift::ShowThisLayer() {
  PlayBigClick();
  shown_ = LoopRoolGiftManager::_instence->isShowGift();
  if (shown_ == 0) return false;
  SetData();
  OpenLayer();
  return true;
}

void LoopRoleGift::SetData() {
  if (shown_ > 0) view->Show(OfferOf(shown_), EndOfDay());
}

void LoopRoleGift::RunOut() {
  SetMainButtonData();
  if (thisLayer->IsOn()) CloseLayer();
}

void LoopRoleGift::OnBuyButton() {
  PlayBigClick();
  const GiftOffer offer = OfferOf(shown_);
  if (LoopRoolGiftManager::_instence->isShowGift() != shown_) return RunOut();
  Buy(this, offer.product, [this, hero = shown_] { BuyCallBack(hero); });
}

void LoopRoleGift::BuyCallBack(int hero) {
  if (thisLayer->IsOn()) CloseLayer();
  const bool isSniper = hero == LoopRoolGiftManager::kSniper;
  const DataStruct::GiftGoods goods = GoodsForPlayer(OfferOf(hero).id);
  LoopRoolGiftManager::_instence->BuyGift(hero);
  if (isSniper)
    GiftPackageDataManager::_instence->BuyGiftPackage(kSniperPack);
  else
    ShovolGiftManager::_instence->BuyGift(kNinjaPack);
  GiftRewaardPop::_instence->OpenThisLayer(goods, isSniper);
  ShovolGiftControler::_instence->SetMainGiftData();  // both buttons
}
