#include "game/profile/DamagedSaves.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <initializer_list>
#include <map>
#include <string_view>

#include "engine/platform/SaveCipher.h"
#include "engine/platform/SaveFiles.h"
#include "engine/platform/WallClock.h"
#include "game/foundation/saves/LastGoodSaves.h"
#include "game/profile/OnlineDataManage.h"

namespace {
constexpr const char* kPlayerFile = "PlayerDataManage.json";
constexpr const char* kHeroesFile = "RolesDataManage.json";
constexpr const char* kCountsFile = "OnlineDataManage.json";
constexpr const char* kChestsFile = "ChestDataManage.json";
constexpr const char* kWereLost = "saves-came-back";
constexpr std::chrono::seconds kTimeToCount{2};

// What the player has earned or paid for, and how it is counted. All else comes again in time.
constexpr const char* kOfWorth[] = {kPlayerFile,
                                    kHeroesFile,
                                    kCountsFile,
                                    "AchievementManager.json",
                                    "AdGiftDataManager.json",
                                    "CavernStageDataManage.json",
                                    kChestsFile,
                                    "DefenseStageDataManage.json",
                                    "PlayerConfig.json",
                                    "ScoreManager.json",
                                    "SurviveStageDataManage.json"};

using States = std::map<std::string, SaveState>;

template <class Record>
Record ReadRecord(const char* file, Record record = {}) {
  FromJson(DecipherSave(ReadSaved(file).value_or("")).value_or(""), record);
  return record;
}

// Nothing was played since: what was lost then has not been told only now.
bool IsAsAfterTheLastLoss(const OnlineSaveData& game) {
  return game._changes.size() == 1 && game._changes.Contains(WhenSavesWereLost());
}

// The first start writes heroes and profile before anything else. Who has earned something has all
// that is of worth; in earlier versions the chests' file came with the first one.
States WithMissing(States saves) {
  const auto isManagers = [](const auto& save) { return std::isupper(save.first[0]) != 0; };
  if (std::ranges::none_of(saves, isManagers)) return saves;  // a newcomer
  saves.try_emplace(kPlayerFile, SaveState::Lost);
  saves.try_emplace(kHeroesFile, SaveState::Lost);
  const auto game = ReadRecord<OnlineSaveData>(kCountsFile);
  if (game._changes.empty() && ReadRecord<PlayerSaveData>(kPlayerFile)._past_stage_list.empty())
    return saves;
  const bool isUntouched = IsAsAfterTheLastLoss(game);
  for (const std::string file : kOfWorth)
    if ((file != kChestsFile || game._has_chests) && !(isUntouched && game._lost.Contains(file)))
      saves.try_emplace(file, SaveState::Lost);
  return saves;
}

States OfWorth(States saves) {
  std::erase_if(saves, [](const auto& save) {
    return std::ranges::find(kOfWorth, save.first) == std::end(kOfWorth);
  });
  return saves;
}

bool HasAny(const States& saves, std::initializer_list<SaveState> wanted) {
  return std::ranges::any_of(
      saves, [&](const auto& save) { return std::ranges::count(wanted, save.second) > 0; });
}

// The copy in the cloud may still have what is lost here. A game that did not grow out of it does
// not replace it unasked. It comes by itself where it has all that was counted, and where nothing
// is left, as to every newcomer.
void CountAnew(const States& found) {
  const bool isAnythingLeft =
      found.at(kPlayerFile) != SaveState::Lost || found.at(kHeroesFile) != SaveState::Lost;
  const bool areCountsOfToday =
      found.contains(kCountsFile) && found.at(kCountsFile) < SaveState::FromOlderCopy;
  auto game = ReadRecord(kCountsFile, OnlineSaveData::OfThisDevice());
  if (!IsAsAfterTheLastLoss(game)) game._whole = game._changes;
  game._changes = {};
  const std::string now = std::to_string(UtcMilliseconds());
  SaveFile(kWereLost, now);
  if (!areCountsOfToday) game._whole = {};
  if (isAnythingLeft) game._changes[now] = 1;
  for (const auto& [file, state] : OfWorth(found))
    if (state == SaveState::Lost && !game._lost.Contains(file)) game._lost.Add(file);
  PutLostAside({{kCountsFile, SaveState::Lost}});  // if it is: its place is needed
  if (const auto saved = EncipherSave(ToJson(game))) SaveFile(kCountsFile, *saved);
}
}  // namespace

std::string BringBackDamagedSaves() {
  using enum SaveState;
  const States saves = [] {
    const SavesTogether together;
    const States found = WithMissing(RestoreSaves());
    if (HasAny(OfWorth(found), {Lost, FromOlderCopy})) CountAnew(found);
    return found;
  }();
  // On a full disk the next start has to count anew.
  if (HasAny(saves, {Lost}) && WaitUntilSaved(kTimeToCount)) PutLostAside(saves);
  return HasAny(saves, {Lost})                      ? "SavesLost"
         : HasAny(saves, {FromCopy, FromOlderCopy}) ? "SavesRestored"
                                                    : "";
}

std::string WhenSavesWereLost() { return ReadSaved(kWereLost).value_or(""); }
