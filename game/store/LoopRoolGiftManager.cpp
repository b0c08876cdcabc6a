#include "game/store/LoopRoolGiftManager.h"

#include <algorithm>

#include "engine/platform/WallClock.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/profile/RolesDataManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/store/ScoreManager.h"

REGISTER(LoopRoolGiftManager, Component)

LoopRoolGiftManager::LoopRoolGiftManager() : SavingManager("LoopRoolGiftManager.json") {}

using namespace std::chrono_literals;
using DataStruct::RoleType;

namespace {
constexpr auto kOnShow = 24h;  // and as long a pause
}

void LoopRoolGiftManager::Init() {
  _save_data = {};
  RefreshTime();
}

void LoopRoolGiftManager::Repair() {
  KeepIf(_save_data.needGift, [](int gift) { return gift == kSniper || gift == kNinja; });
  DropRepeated(_save_data.needGift);
  _save_data.localGift = std::min(_save_data.localGift, kNinja);
  FollowClock();
}

void LoopRoolGiftManager::FollowClock() {
  BringBack(_save_data.hideTime, UtcNow() + kOnShow);
  BringBack(_save_data.exchangeTime, UtcNow() + 2 * kOnShow);
}

void LoopRoolGiftManager::RefreshTime() {
  _save_data.beginTime = DateText(UtcNow());
  _save_data.hideTime = DateText(UtcNow() + kOnShow);
  _save_data.exchangeTime = DateText(UtcNow() + 2 * kOnShow);
  _save_data.isBuy = false;
  SaveData(false);
}

bool LoopRoolGiftManager::MayOffer(int dex) const {
  const RolesDataManage& heroes = *RolesDataManage::_instance;
  if (dex == kSniper) return !heroes.IsRoleUnLock(RoleType::Role_Sniper);
  return dex == kNinja &&
         ScoreManager::_instance->GetMaxScore() >=
             ReadGiftPackage::_instence->GetStaticDataByID(4001).NeedScore &&
         ChapterDataManager::_instance->IsPassChapter(1002) &&
         !heroes.IsRoleUnLock(RoleType::Role_Ninja);
}

void LoopRoolGiftManager::AddShowGift(int dex) {
  if (_save_data.needGift.Contains(dex) || !MayOffer(dex)) return;
  if (_save_data.needGift.empty()) {
    RefreshTime();
    _save_data.localGift = dex;
  }
  _save_data.needGift.Add(dex);
  SaveData(false);
}

int LoopRoolGiftManager::isShowGift() {
  FollowClock();
  AddShowGift(kNinja);
  const RolesDataManage& heroes = *RolesDataManage::_instance;  // he may have come another way
  if (heroes.IsRoleUnLock(RoleType::Role_Sniper)) BuyGift(kSniper);
  if (heroes.IsRoleUnLock(RoleType::Role_Ninja)) BuyGift(kNinja);
  const List<int>& waiting = _save_data.needGift;
  if (waiting.empty()) return 0;
  const UtcTime now = UtcNow();
  const bool onShow = now < ParseMoment(_save_data.hideTime).value_or(now);
  if (onShow && _save_data.isBuy) return 0;
  if (!onShow) {
    if (now <= ParseMoment(_save_data.exchangeTime).value_or(now - 1s)) return 0;
    RefreshTime();
  }
  int gift = _save_data.localGift;
  if (waiting.size() == 1)
    gift = waiting[0];
  else if (!onShow)
    gift = waiting[0] == gift ? waiting[1] : waiting[0];
  if (gift != _save_data.localGift) {
    _save_data.localGift = gift;
    SaveData(false);
  }
  return gift;
}

double LoopRoolGiftManager::ShowTime() const {
  return std::chrono::duration<double>(ParseMoment(_save_data.hideTime).value_or(UtcNow()) -
                                       UtcNow())
      .count();
}

void LoopRoolGiftManager::BuyGift(int gift) {
  if (!_save_data.needGift.Remove(gift)) return;
  if (gift == _save_data.localGift) _save_data.isBuy = true;
  SaveData(false);
}
