// Limited offers as the game's service sends them. Each runs for three days and costs 4, once 10.
#pragma once
#include "engine/platform/WallClock.h"
#include "game/services/KestromRecords.h"

// kind: as AllResouresIcon counts. id: of the hero, the chest, the piece.
inline GameItem Good(int kind, int number, const std::string& id = "") {
  return {.num = number, .itemIdAndType = {.goodId = id, .goodType = std::to_string(kind)}};
}

// id: also the end of its product's. code: when it comes up, see docs/store.md; none: for all.
inline KestromActivity Offer(const std::string& id, const char* code = "",
                             List<GameItem> goods = {}) {
  return {.activityid = id,
          .starttime = UtcSeconds() - 10,
          .endtime = UtcSeconds() + 3 * 86400,
          .priceid = "holdfast_kq10" + id,
          .price = "4",
          .gameitems = std::move(goods),
          .extradata = code};
}
