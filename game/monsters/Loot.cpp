/*
 * Rolls once for whether the enemy drops anything, then once more for each entry of its list, so
 * one death can leave several items or none.
 */
#include "game/monsters/Loot.h"

#include "engine/time/Chance.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/rewards/ItemLibraryManage.h"

void DropLoot(const DataStruct::MosterBaseAttribute& row, vec3 place) {
  const ItemLibraryManage* libraries = ItemLibraryManage::_instance;
  if (!libraries || !DropItemManage::_instance || Chance::Float(0, 1) > row.Drop_Pro / 100.f)
    return;
  for (const auto& drop : row._reward_list) {
    // Weights are per mille while Drop_Pro is a percentage: 250 here is a chance of one in four.
    if (Chance::Float(0, 1) > drop._drop_weight / 1000.f) continue;
    const DataStruct::RewardData item = libraries->GetItemIDByID(drop._drop_id);
    DropItemManage::_instance->DropItemByType(static_cast<DropType>(item._type),
                                              static_cast<int>(item._number), place);
  }
}
