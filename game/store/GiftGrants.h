// Pays what a gift row holds. Shop packs and dug gifts know different kinds of goods; each skips
// the others, which their screens grant themselves.
#pragma once
#include "game/foundation/tables/ReadGiftPackage.h"

enum class GiftSource { ShopPack, DugGift };

// The fragment kinds that a bundle for nine heroes was split into; empty without one.
std::vector<DataStruct::GiftType> GrantGift(const DataStruct::GiftDataStruct& gift,
                                            GiftSource source);
