// Where the pictures of money and goods are, for all who show a reward.
#pragma once
#include <string>

namespace icons {

inline constexpr const char* kGold = "UI/公用/icon-gold";
inline constexpr const char* kGems = "UI/公用/icon-dimond";
inline constexpr const char* kShovel = "UI/公用/icon-shovel";
inline constexpr const char* kMedal = "UI/公用/货币勋章icon";
inline constexpr const char* kRulebook = "UI/公用/icon_战术指南";
inline constexpr const char* kExperience = "UI/公用/icon-exp";

inline std::string Chest(int chest) { return "UI/公用/宝箱/" + std::to_string(chest); }
inline std::string OpenChest(int chest) { return Chest(chest) + "开"; }
inline std::string Gear(int piece) { return "UI/RoleEquipIcon/" + std::to_string(piece); }
inline std::string Quality(int quality) { return "UI/公用/士兵品质" + std::to_string(quality); }

}  // namespace icons
