#include "game/store/GiftGrants.h"

#include <algorithm>

#include "game/profile/RolesDataManage.h"
#include "game/rewards/Reward.h"

using DataStruct::GiftType;
using DataStruct::RoleType;

namespace {

constexpr int kBundleFragments = 10;
constexpr RoleType kBundle[] = {
    RoleType::Role_MachineGun, RoleType::Role_Shotgun, RoleType::Role_Medic,
    RoleType::Role_Engineer,   RoleType::Role_Player,  RoleType::Role_Rocketeer,
    RoleType::Role_Cook,       RoleType::Role_Scout,   RoleType::Role_Hunter};

GiftType FragmentsOf(RoleType hero) {
  return static_cast<GiftType>(static_cast<int>(GiftType::Role_MachineGun_Fram) +
                               static_cast<int>(hero) - 1);
}

// Each kind of pack skips what the other alone knows, and what its screen grants itself.
bool Holds(GiftSource source, GiftType kind) {
  if (kind <= GiftType::NinjaRoleEqup3) return true;
  return source == GiftSource::DugGift &&
         ((kind >= GiftType::SignalmanRole && kind <= GiftType::SignalmanRoleEqip3) ||
          kind >= GiftType::Role_Doc_Fram);
}

void Pay(GiftType kind, const DataStruct::GiftGood& good, GiftSource source) {
  Reward reward = FromGift(kind, good);
  if (reward.kind == RewardKind::Gear)  // a shop's pack has its id in place of the number
    reward = {RewardKind::Gear,
              source == GiftSource::DugGift ? good.Id : static_cast<int>(good.Number)};
  Grant(reward);
}

}  // namespace

bool BringsOwnedHero(int gift) {
  const DataStruct::GiftDataStruct* row = ReadGiftPackage::_instence->GetStructByID(gift);
  return row && std::ranges::any_of(row->GiftList, [](const auto& entry) {
           const Reward reward = FromGift(entry.first, entry.second);
           return reward.kind == RewardKind::Hero &&
                  Heroes().IsRoleUnLock(static_cast<RoleType>(reward.id));
         });
}

DataStruct::GiftGoods GrantGift(const DataStruct::GiftDataStruct& gift, GiftSource source) {
  DataStruct::GiftGoods split;
  for (const auto& [kind, good] : gift.GiftList) {
    if (!Holds(source, kind)) continue;
    if (kind != GiftType::Role_Fram) {
      Pay(kind, good, source);
    } else if (source == GiftSource::ShopPack) {
      for (RoleType hero : kBundle) {
        Grant({RewardKind::Fragments, static_cast<int>(hero), kBundleFragments});
        split[FragmentsOf(hero)] = {kBundleFragments};
      }
    }
  }
  return split;
}
