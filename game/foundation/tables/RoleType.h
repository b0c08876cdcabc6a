#pragma once

namespace DataStruct {

// Who a hero is.
enum class RoleType {
  Role_MachineGun = 1,
  Role_Medic,
  Role_Sniper,
  Role_Rocketeer,
  Role_Shotgun,
  Role_Engineer,
  Role_Cook,
  Role_Scout,
  Role_Hunter,
  Role_Signalman,
  Role_Ninja,
  Role_Player,  // the gamer with his drones
  Role_Doc,     // the frozen hero, no doctor
  Role_Magicboy,
  No_Role = 1001
};
constexpr int kHeroNumber = static_cast<int>(RoleType::Role_Magicboy);

}  // namespace DataStruct
