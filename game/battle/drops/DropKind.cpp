#include "game/battle/drops/DropKind.h"

#include <algorithm>

#include "engine/platform/Log.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/drops/DropItemData.h"
#include "game/battle/drops/DropItemManage.h"

namespace {

using Drops = DropItemManage;
using Battle = StageDataManage;

template <auto get>
int64_t Add(Battle& battle, int64_t amount) {
  return (battle.*get)(amount);
}
int64_t AddChest(Battle& battle, int64_t id) {
  battle.GetChest(static_cast<int>(id));
  return id;
}

constexpr DropKind kKinds[] = {
    {.type = DropType::GOLD,
     .look = &Drops::_drop_obj_gold,
     .count = Add<&Battle::GetGoldCoins>,
     .sparkles = true},
    {.type = DropType::DIAMOND,
     .look = &Drops::_drop_obj_diamond,
     .count = Add<&Battle::GetDiamond>,
     .sparkles = true},
    {.type = DropType::SHOVEL, .look = &Drops::_drop_shovel, .count = Add<&Battle::GetShovel>},
    {.type = DropType::CHEST, .look = &Drops::_drop_obj_chest_1, .count = AddChest, .rests = 1.5f},
    {.type = DropType::MILITARYEXPLOITS,
     .look = &Drops::_drop_obj_military_exploits,
     .count = Add<&Battle::GetMilitaryExploits>},
    {.type = DropType::TACTICALGUIDE,
     .look = &Drops::_drop_tacticalGuide,
     .count = Add<&Battle::GetTacticalGuide>},
    {.type = DropType::MEAT,
     .look = &Drops::_drop_meat,
     .use = [](DropItemData& meat) { meat.RestoreHPByOne(); },
     .sparkles = true,
     .range = 3,
     .spoils = true},
};
constexpr bool IsWhole(const DropKind& kind) { return kind.look && !kind.count != !kind.use; }
static_assert(std::ranges::all_of(kKinds, IsWhole), "loot has a look, and is counted or used");

}  // namespace

const DropKind& DropKind::Of(DropType type) {
  static constexpr DropKind kNothing{};
  const auto row = std::ranges::find(kKinds, type, &DropKind::type);
  if (row != std::end(kKinds)) return *row;
  if (type != DropType::None) Error("DropKind", "no row tells what loot {} is", int(type));
  return kNothing;
}
