#include "game/progression/AchievementPropControl.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/platform/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/start/AsynchronousLoad.h"
#include "game/menus/tutorial/TypeControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/OpenChestLayer.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(AchievementPropControl, Component)

using DataStruct::AchievementType;

namespace {
constexpr float kDeedIsHeard = 1.2f;  // seconds; and a battle takes one to notice that it is won
constexpr float kBreath = 0.8f;       // between two looks whether it may be told now

void Replace(std::string& text, const std::string& mark, const std::string& by) {
  for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + by.size()))
    text.replace(at, mark.size(), by);
}

int RankToReach(const AchievementSave& line) { return std::min(line._level / 5, 3) + 1; }

}  // namespace

void AchievementPropControl::GetNewAchiveTip(const AchievementSave& line) {
  untold_.push_back(line);
  if (!IsCallPending(&AchievementPropControl::Pop))
    CallLaterReal(&AchievementPropControl::Pop, kDeedIsHeard);
}

void AchievementPropControl::Pop() {
  const OpenChestLayer* chest = OpenChestLayer::_instence;
  const AsynchronousLoad* loading = AsynchronousLoad::_instance;
  const TypeControler* speech = TypeControler::_instence;
  const bool isTellingAnother = achievement_title->object->IsVisible();
  if (isTellingAnother || (chest && chest->IsOpen()) ||
      (loading && loading->loading_plane->IsVisible()) || (speech && speech->IsSpeaking()) ||
      PublicSettlement::IsFanfare())
    return CallLaterReal(&AchievementPropControl::Pop, kBreath);
  Tell(untold_.front());
  untold_.erase(untold_.begin());
  if (!untold_.empty()) CallLaterReal(&AchievementPropControl::Pop, kBreath);
}

void AchievementPropControl::Tell(const AchievementSave& line) {
  const auto& row =
      ReadAchievementData::_instance->GetDataByLevel(line._type, line._level, line._target_id);
  achievement_title->SetText(GetText("UI", "Achieved"));
  achievement_image->SetSprite(GetAchiveIcon(row.Icon));
  achievement_name->SetText(GetAchiveName(line));
  achievementProp_Root->Get<Animator>()->Play("AchivePop");
}

int AchievementPropControl::AsTold(const AchievementSave& line, int number) {
  if (line._type == AchievementType::Stage_life_time) return number / 60;
  if (line._type != AchievementType::Role_level) return number;
  return std::max(0, number - 50 * (RankToReach(line) - 1));  // they count on over the ranks
}

std::string AchievementPropControl::GetAchiveName(const AchievementSave& line) {
  const std::string key =
      fmt::format("成就{}_{}描述", static_cast<int>(line._type), line._target_id);
  std::string name = GetText("成就描述", key);
  if (name.find('%') == name.npos) {
    Error("AchievementPropControl", "the text {} has no % for its number", key);
    return name;
  }
  const int number = AsTold(line, line._need_number);
  std::string amount = std::to_string(number);
  if (line._type == AchievementType::Role_level) {  // "reach rank 2, level 30"
    std::string rank = GetText("成就描述", "Rank");
    Replace(rank, "%", std::to_string(RankToReach(line)));
    amount = rank + amount;
  }
  Replace(name, "%", amount);
  return WithPlural(name, number);
}
