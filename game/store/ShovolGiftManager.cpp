#include "game/store/ShovolGiftManager.h"

#include "engine/platform/Log.h"
#include "engine/platform/WallClock.h"
#include "game/profile/RolesDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/store/GiftGrants.h"
#include "game/store/ScoreManager.h"

REGISTER(ShovolGiftManager, Component)

ShovolGiftManager::ShovolGiftManager() : SavingManager("ShovolGiftDataManager.json") {}

using namespace std::chrono_literals;

namespace {
constexpr int kSuperGift = 4001;
constexpr auto kOnOffer = 1h;
constexpr int kTiers[][2] = {
    {3001, 3002}, {2001, 2002}, {1001, 1002}};  // first offer, later offers
int ScoreFor(int gift) { return ReadGiftPackage::_instence->GetStaticDataByID(gift).NeedScore; }
}  // namespace

std::chrono::milliseconds ShovolGiftData::GetTime() const {
  const std::string text = endTime.value_or("");
  const auto end = ParseMoment(text);
  if (!end) Warn("ShovolGiftManager", "the end of gift {} is no date: '{}'", id, text);
  return end.value_or(UtcNow() - 1h) - UtcNow();
}

void ShovolGiftData::SetBuy() {
  if (!is_show || GetTime() >= 0ms) return;
  is_show = false;
  ShovolGiftManager::_instence->SaveData(false);
}

void ShovolGiftManager::Init() {
  _save_data.clear();
  TranslateInit();
  SaveData(false);
}

void ShovolGiftManager::Repair() {
  KeepKnown(_save_data, unknown_, std::identity(), [](const ShovolGiftData& gift) {
    return std::ranges::count(ReadGiftPackage::_instence->shovolGiftList, gift.id,
                              &DataStruct::GiftStrct::ID) > 0;
  });
  FollowClock();
}

void ShovolGiftManager::FollowClock() {
  for (ShovolGiftData& gift : _save_data)
    if (gift.endTime) BringBack(*gift.endTime, UtcNow() + kOnOffer);
}

void ShovolGiftManager::TranslateInit() {
  for (const auto& row : ReadGiftPackage::_instence->shovolGiftList) {
    if (Find(row.ID)) continue;
    const std::string now = DateText(UtcNow());
    _save_data.Add({row.ID, now, now, false, false});
  }
}

ShovolGiftData* ShovolGiftManager::Find(int id) {
  for (ShovolGiftData& gift : _save_data)
    if (gift.id == id) return &gift;
  return nullptr;
}

int ShovolGiftManager::ChooseGift() {
  const int score = ScoreManager::_instance->GetMaxScore();
  const auto isDone = [this](int id) {
    return (Find(id) && Find(id)->is_buy) || BringsOwnedHero(id);
  };
  if (Find(kSuperGift) && !isDone(kSuperGift) && score >= ScoreFor(kSuperGift) &&
      RolesDataManage::_instance->IsRoleUnLock(DataStruct::RoleType::Role_Ninja))
    return kSuperGift;
  for (const auto& [first, later] : kTiers)
    if (score >= ScoreFor(first)) return isDone(first) && IsWorthItsPrice(later) ? later : first;
  return 0;
}

int ShovolGiftManager::AddShovolGift() {
  int id = ChooseGift();
  if (ShovolGiftData* gift = Find(id)) {
    gift->startTime = DateText(UtcNow());
    gift->endTime = DateText(UtcNow() + kOnOffer);
    gift->is_buy = false;
    gift->is_show = true;
  } else if (id != 0) {
    Error("ShovolGiftManager", "there is no gift {} to dig up", id);
    id = 0;
  }
  SaveData(false);
  SdkHolder::LogEvent(SdkEventName::ShovolGiftShow, {{"ShovolGiftShow", std::to_string(id)}});
  return id;
}

ShovolGiftData* ShovolGiftManager::GetShovolGift() {
  FollowClock();
  for (ShovolGiftData& gift : _save_data) {
    gift.SetBuy();
    if (gift.is_show && !BringsOwnedHero(gift.id) && IsWorthItsPrice(gift.id)) return &gift;
  }
  return nullptr;
}

void ShovolGiftManager::BuyGift(int id) {
  const DataStruct::GiftDataStruct* gift = ReadGiftPackage::_instence->GetStructByID(id);
  if (!gift) return Error("ShovolGiftManager", "there is no gift {}", id);
  GrantGift(*gift, GiftSource::DugGift, ReadGiftPackage::_instence->GetStaticDataByID(id).GetScore);
  if (ShovolGiftData* offer = Find(id)) {
    offer->is_show = false;
    offer->is_buy = true;
  }
  SaveData(false);
}

void ShovolGiftManager::BuyGiftTest(int id) {
  if (const DataStruct::GiftDataStruct* gift = ReadGiftPackage::_instence->GetStructByID(id))
    GrantGift(*gift, GiftSource::DugGift, 0);
}
