// Hero 12 plays: his drones fight. One is always with him, more come with his skill piece.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class GamerUAV;

class GamerLogic : public RoleBase {
 public:
  std::vector<Ref<GamerUAV>> _UAV_list;
  // of his skill: SetRoleData reads them
  int _skill_UAV_number = 0;    // more of them
  float _skill_add_attack = 0;  // damage factor of all

  void SetRoleData(RoleType type) override;
  void StartAttack() override;
  void RoleDeath() override;
  void TakeOver(RoleBase& comrade) override;

  void SendAll();               // his drones fly out, all that he has
  int64_t DroneAttack() const;  // of one shot, as he stands now
  bool IsOnGuard() const;       // his drones look for enemies

 private:
  bool hasOpened_ = false;
  size_t launched_ = 0;  // drones of his own
  GamerUAV& LaunchDrone();
};
