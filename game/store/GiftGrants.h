// Pays what a gift row holds. Shop packs and dug gifts know different kinds of goods; each skips
// the others, which their screens grant themselves.
#pragma once
#include "game/foundation/tables/ReadGiftPackage.h"

enum class GiftSource { ShopPack, DugGift };

// A hero in it came another way: nobody pays for him again.
bool BringsOwnedHero(int gift);

// What a pack holds for this player as he stands; a bundle of cards is still one thing.
DataStruct::GiftGoods GoodsForPlayer(const DataStruct::GiftGoods& contents);
DataStruct::GiftGoods GoodsForPlayer(int gift);  // ask before it is granted

// The fragments that a bundle for nine heroes was split into; empty without one.
DataStruct::GiftGoods GrantGift(const DataStruct::GiftDataStruct& gift, GiftSource source);
