#include "game/profile/CloudCopy.h"

#include "engine/content/Json.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/RolesDataManage.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/ScoreManager.h"

namespace {
// As it is by default, where there is no such entry.
template <class Record>
Record Read(const BundleEntries& entries, const char* name) {
  Record record;
  if (const std::string* text = entries.Find(name)) FromJson(*text, record);
  return record;
}
}  // namespace

std::optional<PlayerSaveData> CloudCopy::Player() const {
  const std::string* text = entries.Find("PlayerDataManage");
  PlayerSaveData player;
  return text && FromJson(*text, player) ? std::optional(player) : std::nullopt;
}

ResetPlayerData CloudCopy::Goods() const {
  return ledger::FindGoods(Read<ConfigSave>(entries, "PlayerConfig"),
                           Read<AdGiftSaveData>(entries, "AdGiftDataManager"),
                           Read<List<RolesDataSave>>(entries, "RolesDataManage"));
}

int CloudCopy::ValueOfPurchases() const {
  const auto player = Read<ScoreSave>(entries, "ScoreManager");
  const ResetPlayerData goods = Goods();
  if (ledger::ValueBeside(goods, player) <= 0) return 0;  // it has sunk below his heroes' share
  return ledger::ValueBeside({.VIP = goods.VIP}, player);
}
