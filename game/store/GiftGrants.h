// Pays what a gift row holds. Shop packs and dug gifts know different kinds of goods; each skips
// the others, which their screens grant themselves.
#pragma once
#include <vector>

#include "game/foundation/tables/ReadGiftPackage.h"

struct Reward;

enum class GiftSource { ShopPack, DugGift };

std::vector<Reward> RewardsOf(const DataStruct::GiftGoods& goods);  // as the row has them

// A hero in it came another way: nobody pays for him again.
bool BringsOwnedHero(int gift);
bool IsWorthItsPrice(int gift);  // as for other packs

// What a pack holds for this player as he stands; a bundle of cards is still one thing.
DataStruct::GiftGoods GoodsForPlayer(const DataStruct::GiftGoods& contents);
DataStruct::GiftGoods GoodsForPlayer(int gift);  // ask before it is granted

// Adds to the player's value what he has paid, as the row of the gift measures it. Answers the
// fragments that a bundle for all heroes was split into; empty without one.
DataStruct::GiftGoods GrantGift(const DataStruct::GiftDataStruct& gift, GiftSource source,
                                int score);

// So that it outlasts this game: what was paid for a pack beside the goods that count themselves
// (PurchaseLedger.h). At least the gems in it.
void CountPack(const std::vector<Reward>& pack, int score);
