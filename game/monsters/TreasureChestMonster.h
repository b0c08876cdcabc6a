// A chest on legs. It eats mines and traps, and everything it ate is in it when it breaks open.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/monsters/CommonMonsterBase.h"

class TreasureChestMonster : public CommonMonsterBase {
 public:
  int _chest_number = 10;  // times that it rolls its loot
  FIELDS(_chest_number)

  TreasureChestMonster() { rest_ = 1; }
  bool MonsterDie(RoleType _type, bool _no_boom) override;

 protected:
  Prey LookRound() const override;  // whatever is nearest, also behind it
  void Wander() override;
  void Strike(SceneObject& target) override;  // hits or eats
  const char* BiteClip(const SceneObject& target) const override;
};
