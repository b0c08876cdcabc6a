#include "game/store/GiftGrants.h"

#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/ChestDataManage.h"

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

// The hero whose fragments this kind means; No_Role for other kinds.
RoleType FragmentHero(GiftType kind) {
  if (kind >= GiftType::Role_MachineGun_Fram && kind <= GiftType::Role_Player_Fram)
    return static_cast<RoleType>(static_cast<int>(kind) -
                                 static_cast<int>(GiftType::Role_MachineGun_Fram) + 1);
  if (kind == GiftType::Role_Doc_Fram) return RoleType::Role_Doc;
  return kind == GiftType::Role_Magicboy_Fram ? RoleType::Role_Magicboy : RoleType::No_Role;
}

RoleType HeroOf(GiftType kind) {
  switch (kind) {
    case GiftType::SniperRole:
      return RoleType::Role_Sniper;
    case GiftType::NinjaRole:
      return RoleType::Role_Ninja;
    case GiftType::SignalmanRole:
      return RoleType::Role_Signalman;
    case GiftType::DocRole:
      return RoleType::Role_Doc;
    case GiftType::MagicboyRole:
      return RoleType::Role_Magicboy;
    default:
      return RoleType::No_Role;
  }
}

bool IsEquipment(GiftType kind) {
  return (kind >= GiftType::NinjaRoleEqup1 && kind <= GiftType::NinjaRoleEqup3) ||
         (kind >= GiftType::SignalmanRoleEqip1 && kind <= GiftType::SignalmanRoleEqip3);
}

void Grant(GiftType kind, int64_t number, int id, GiftSource source) {
  PlayerDataManage& player = *PlayerDataManage::_instance;
  RolesDataManage& heroes = *RolesDataManage::_instance;
  if (kind == GiftType::Gold) return player.ChangeGold(number, false, true);
  if (kind == GiftType::Dimond) return player.ChangeDiamond(number, false, true);
  if (kind == GiftType::Shovel) return player.ChangeShovel(number, true, true);
  if (kind == GiftType::EquipBox || kind == GiftType::PiceBox) {
    for (int64_t i = 0; i < number; i++) ChestDataManage::_instance->AddChestByID(id);
  } else if (HeroOf(kind) != RoleType::No_Role) {
    heroes.UnlockRoleByType(HeroOf(kind));
  } else if (FragmentHero(kind) != RoleType::No_Role) {
    heroes.AddRoleRoleFragment(FragmentHero(kind), static_cast<int>(number));
  } else if (IsEquipment(kind)) {
    heroes.UnlockEqByID(source == GiftSource::DugGift ? id : static_cast<int>(number));
  }
}

}  // namespace

std::vector<GiftType> GrantGift(const DataStruct::GiftDataStruct& gift, GiftSource source) {
  std::vector<GiftType> split;
  int place = 0;
  for (const auto& [kind, number] : gift.GiftList) {
    const int id = place < gift.chestID.Count() ? gift.chestID[place] : 0;
    place++;
    if (source == GiftSource::ShopPack && kind > GiftType::NinjaRoleEqup3) continue;
    if (kind != GiftType::Role_Fram) {
      Grant(kind, number, id, source);
    } else if (source == GiftSource::ShopPack) {
      for (RoleType hero : kBundle) {
        RolesDataManage::_instance->AddRoleRoleFragment(hero, kBundleFragments);
        split.push_back(FragmentsOf(hero));
      }
    }
  }
  return split;
}
