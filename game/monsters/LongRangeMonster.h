// Keeps its distance and spits at where its prey stands.
#pragma once
#include "game/monsters/CommonMonsterBase.h"

class LongRangeMonster : public CommonMonsterBase {
 public:
  Ref<SceneObject> _weapon_obj;  // with a LongRangeWeapon; set in the template
  FIELDS(_weapon_obj)

 protected:
  Prey LookRound() const override { return NearestHero(); }
  void Lurk() override { Go("Idle", 0); }  // comes no nearer
  Routine Bite(Ref<SceneObject> target) override;

 private:
  void Spit(vec3 aim);
};
