#include "game/progression/AchievementPropControl.h"

#include "engine/animation/Animator.h"
#include "engine/platform/Device.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/rewards/OpenChestLayer.h"

REGISTER(AchievementPropControl, Component)

using DataStruct::AchievementType;

namespace {

void Replace(std::string& text, const std::string& mark, const std::string& by) {
  for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + by.size()))
    text.replace(at, mark.size(), by);
}

std::string Before(const std::string& text, const std::string& mark) {
  return text.substr(0, text.find(mark));
}

// "Reach rank 2 level 30": hero levels count on over the ranks, 50 each.
std::string RankAndLevel(const AchievementSave& line) {
  const int rank = line._level >= 15 ? 4 : line._level / 5 + 1;
  std::string text = GetText("成就描述", "Rank");
  Replace(text, "%", std::to_string(rank));
  return text + std::to_string(line._need_number - 50 * (rank - 1));
}

// Italian changes the word instead of adding an "s".
std::string InItalian(const std::string& head, const std::string& tail, int need) {
  const std::string number = std::to_string(need);
  if (tail.find("volta((e))") != tail.npos || head.find("volta((e))") != head.npos)
    return head + number + (need > 1 ? "volte" : "volta");
  if (tail.find("((i))") != tail.npos)
    return head + number + Before(tail, "(") + (need > 1 ? "i" : "");
  return head + number + tail;
}

}  // namespace

void AchievementPropControl::GetNewAchiveTip(const AchievementSave& line) {
  const auto& row =
      ReadAchievementData::_instance->GetDataByLevel(line._type, line._level, line._target_id);
  achievement_title->SetText(GetText("UI", "Achieved"));
  achievement_image->SetSprite(GetAchiveIcon(row.Icon));
  achievement_name->SetText(GetAchiveName(line));
  CancelCalls(&AchievementPropControl::Pop);
  CallLaterReal(&AchievementPropControl::Pop, 0.05f);  // the chest that counted may open right now
}

void AchievementPropControl::Pop() {
  const OpenChestLayer* chest = OpenChestLayer::_instence;
  if (chest && chest->IsOpen()) return CallLaterReal(&AchievementPropControl::Pop, 0.3f);
  achievementProp_Root->Get<Animator>()->Play("AchivePop");
}

std::string AchievementPropControl::GetAchiveName(const AchievementSave& line) {
  const int need = line._need_number;
  const std::string text =
      GetText("成就描述", "成就" + std::to_string(static_cast<int>(line._type)) + "_" +
                              std::to_string(line._target_id) + "描述");
  const size_t mark = text.find('%');
  const std::string head = text.substr(0, mark),
                    tail = mark == text.npos ? "" : Before(text.substr(mark + 1), "%");
  if (PlayerDataManage::_instance && Speaks({Italian})) return InItalian(head, tail, need);
  std::string amount = std::to_string(need);
  if (line._type == AchievementType::Role_level) amount = RankAndLevel(line);
  if (line._type == AchievementType::Stage_life_time) amount = std::to_string(need / 60);
  std::string name = head + amount + tail;
  Replace(name, "((s))", need >= 2 ? "s" : " ");
  return name;
}
