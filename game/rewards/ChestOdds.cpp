#include "game/rewards/ChestOdds.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/Reward.h"

REGISTER(ChestOdds, UIBase)

using DataStruct::ChestStruct;
using DataStruct::ChestType;
using DataStruct::RoleType;

namespace {
std::string Listed(const std::string& list, const std::string& more) {
  return list.empty() ? more : list + ReadTextConfig::Spoken().comma + more;
}

std::string Percent(double part) {
  std::string text = fmt::format("{:g}", std::round(part * 1000) / 10);
  if (const size_t point = text.find('.'); point != text.npos)
    text.replace(point, 1, ReadTextConfig::Spoken().decimal);
  return text + ReadTextConfig::Spoken().percent;
}

std::string NameOfPiece(int id) {
  if (ReadRolesData::_instance->GetIsSkillEq(id)) return GetText("UI", "RoleEqSKill");
  const auto adds = ReadRoleEqData::_instance->GetDataByID(id).Add_Type;
  return GetText("UI", adds == DataStruct::EqAddType::HP ? "Text_DefendHP" : "Text_DefendAttack");
}

std::string OddsOf(const ChestStruct& chest) {
  const bool isGear = chest.Type == ChestType::ROLE_EQ;
  std::vector<std::pair<std::string, double>> parts;  // by name: three kinds of equipment
  for (const auto& [id, part] : chest.Shares()) {
    const std::string name =
        isGear ? NameOfPiece(id) : UIDatamManager::GetRoleName(static_cast<RoleType>(id));
    const auto known = std::ranges::find(parts, name, &std::pair<std::string, double>::first);
    if (known == parts.end())
      parts.emplace_back(name, part);
    else
      known->second += part;
  }
  if (parts.empty())
    return isGear
               ? fmt::format("{} {}", NameOf({RewardKind::Gems}), ChestDataManage::kGearRefund)
               : fmt::format("{} {}", NameOf({RewardKind::Gold}), ChestDataManage::kGoldForNothing);
  std::string text;
  for (const auto& [name, part] : parts) text = Listed(text, name + " " + Percent(part));
  return text;
}
}  // namespace

void ChestOdds::OpenLayer() {
  std::vector<std::pair<std::string, std::string>> lines;  // odds, the chests that have them
  for (const auto& [id, chest] : ReadChestData::_instance->ChestDataList) {
    if (chest.Type != ChestType::CHEST_PIECE && chest.Type != ChestType::ROLE_EQ) continue;
    const std::string name =
        GetText("ChestName", fmt::format("{}{}", static_cast<int>(chest.Type), chest.Rank));
    const std::string itsOdds = OddsOf(chest);
    auto line = std::ranges::find(lines, itsOdds, &std::pair<std::string, std::string>::first);
    if (line == lines.end()) line = lines.insert(line, {itsOdds, ""});
    if (line->second.find(name) == std::string::npos) line->second = Listed(line->second, name);
  }
  std::string text;
  for (const auto& [itsOdds, chests] : lines)
    text += chests + GetText("UI", "Colon") + itsOdds + "\n";
  std::string hidden;
  for (const RoleType hero : ReadRolesData::_instance->GetAllTypeRole())
    if (Heroes().IsRoleHide(hero) && !Heroes().IsRoleUnLock(hero))
      hidden = Listed(hidden, UIDatamManager::GetRoleName(hero));
  if (!hidden.empty()) text += GetText("UI", "OnceInSquad") + GetText("UI", "Colon") + hidden;
  odds->SetText(text);
  UIBase::OpenLayer();
}
