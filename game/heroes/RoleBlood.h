// The bar over a hero's head. It shows for five seconds after each hit or heal, so that the eye
// finds who is in trouble.
#pragma once
#include "engine/object/Component.h"

class RoleBlood : public Component {
 public:
  Ref<SceneObject> Blood_Obj;
  int64_t allblood = 0, now_blood = 0;

  void InitBlood(int64_t maximum, bool levelUp);  // level-up: what was lost stays lost
  void AddBlood(int64_t amount);                  // the dead are not healed
  void ReduceBlood(int64_t amount);
  void ChangeMaxHp(int64_t maximum);
  void DestroyBlood();
  void BloodControl();  // draws it as it is now
  Routine is_DisPlay();

  void Update() override;

 private:
  void ShowForAWhile();
};
