#include "game/store/BackGift.h"

#include <iterator>

#include "game/menus/popups/Notices.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/rewards/Reward.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/ShovolGiftManager.h"

using DataStruct::GiftType;

namespace {
constexpr int kGems[] = {100, 300, 700, 2000, 4500, 10000};  // products 1 to 6
constexpr int kVip = 20, kNoAds = 22;
// Product and row of the gift table.
constexpr std::pair<int, int> kRows[] = {{9, 1},     {10, 2},    {11, 3},    {12, 4},    {13, 5},
                                         {14, 1001}, {15, 2001}, {16, 3001}, {17, 1002}, {18, 2002},
                                         {19, 3002}, {21, 4001}, {23, 5001}, {24, 6001}};
}  // namespace

void BackGift::ShowThisLayer(const List<int>& products) {
  BackGift gift;
  for (int product : products) gift.Give(product);
  gift.Show();
}

void BackGift::Add(GiftType kind, int64_t number, int id) {
  if (!gifts_.Contains(kind)) ids_.Add(id);
  gifts_[kind] += number;
}

void BackGift::Show() const {
  if (!gifts_.empty()) GiftRewaardPop::_instence->OpenThisLayer(gifts_, ids_, false, 0);
}

void BackGift::Give(int product) {
  if (product >= 1 && product <= std::ssize(kGems)) {
    const int gems = kGems[product - 1];
    Grant({RewardKind::Gems, 0, gems});
    Add(GiftType::Dimond, gems);
  }
  for (const auto& [known, row] : kRows)
    if (known == product) GiveRow(row);
  if (product == kVip) {
    Grant({RewardKind::Vip});
    ICloudPop::_instence->Say("@VIPSuccess");
  }
  if (product != kNoAds) return;
  AdGiftDataManager& noAds = *AdGiftDataManager::_instence;
  noAds.BuyGift();
  noAds.SetOpenLayerTime(LocalNow());
  noAds.GetRewardDayGift(true);
  Add(GiftType::NoAdImage, 1);
  Add(GiftType::Gold, AdGiftDataManager::kDailyGold);
  Add(GiftType::Dimond, AdGiftDataManager::kDailyGems);
  Add(GiftType::Shovel, AdGiftDataManager::kDailyShovels);
}

void BackGift::GiveRow(int row) {
  const DataStruct::GiftDataStruct* gift = ReadGiftPackage::_instence->GetStructByID(row);
  if (!gift) return;
  if (row < 1000)
    GiftPackageDataManager::_instence->BuyGiftPackage(row);
  else
    ShovolGiftManager::_instence->BuyGift(row);
  int place = 0;
  for (const auto& [kind, number] : gift->GiftList) {
    Add(kind, number, place < gift->chestID.Count() ? gift->chestID[place] : 0);
    place++;
  }
}
