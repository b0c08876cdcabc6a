// What was won flies to where it is kept: a small burst of icons, then one way to a counter or a
// tab. It only shows; whoever calls has granted the reward already.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/rewards/GetGoldDimons.h"

class GetGoldDimondsControler : public Component {
 public:
  static inline Ref<GetGoldDimondsControler> _instence;
  Ref<SceneObject> rewardUnit;  // the first unit, and the template of the others
  FIELDS(rewardUnit)

  std::vector<Ref<SceneObject>> rwardList;  // all units; the hidden ones are free

  void Created() override { _instence = this; }
  void Started() override { rwardList = {rewardUnit}; }
  void Destroyed() override;
  void GetGold(SceneObject* start, int64_t number);
  void GetDimond(SceneObject* start, int64_t number);
  void GetShovol(SceneObject* start);
  void GetTacticalGuide(SceneObject* start);
  void GetMedal(SceneObject* start);
  void GetRoleFrag(SceneObject* start, const Sprite* picture);
  void GetRoleEq(SceneObject* start, const Sprite* picture);
  void GetVIP(SceneObject* start, const Sprite* picture);

 private:
  GetGoldDimons& GetUnit();
};
