// A boss that hunts as zombies do, but strikes like a hammer: a red ring shows where, it
// leaps, and whoever is still inside when it comes down is hit. Its life bar is always in sight.
#pragma once
#include "game/heroes/RoleType.h"
#include "game/monsters/CommonMonsterBase.h"

class BossBlood;

class LargeMonster : public CommonMonsterBase {
 public:
  // set in the template
  Ref<SceneObject> bar, danger;  // over its head; the ring on the ground
  Ref<SceneObject> _slam_effect, _roar_effect;
  FIELDS(bar, danger, _slam_effect, _roar_effect)

  void StartDetectionPlayer() override;  // out of the ground: it roars
  void MonsterBeHit(int64_t _attack_hp, RoleType _type, float _repel_number) override;
  bool MonsterDie(RoleType _type, bool _no_boom) override;
  void Created() override;

 protected:
  Routine Bite(Ref<SceneObject> target) override;
  void ShowWound(int64_t wound) override;

 private:
  void Crush();
  void TellLoss();
  int64_t lost_ = 0;  // since the last number
  Ref<BossBlood> life_;
};
