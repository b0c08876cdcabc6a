// A mine with legs, from hero 6's skill: it hops out of his bag and runs to an enemy near by. From
// a second after landing on, whatever it touches sets it off: so one sees it walk.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class Agent;
class Animator;

class EngineerSkillWeapon : public Component {
 public:
  // set in the template
  Ref<SceneObject> BommParticle;
  Ref<Animator> _animation_obj;  // has "idle" and "turn"
  FIELDS(BommParticle, _animation_obj)

  float _attack_range = 10, _run_range = 10;  // units: of the blast; how far it looks for somebody
  int64_t _weapon_attack = 1;
  float _add_attack = 1;                            // damage factor
  float _duration_time = 15, _activation_time = 1;  // seconds after landing: it bursts; it is armed
  bool _is_activation = false;
  Ref<SceneObject> _target_obj;

  void SetWeaponData(const DataStruct::RolesStruct& hero);  // throws it, too
  void SetTargetAndMove(vec3 landing);
  void BoomMine();

  void Created() override;
  void Update() override;
  void TriggerEnter(SceneObject& other) override { Touch(other); }
  void TriggerStay(SceneObject& other) override { Touch(other); }
  void TriggerExit(SceneObject& other) override { Touch(other); }

 private:
  Routine Hop(vec3 landing);
  Routine SeekMonster();
  void Arm() { _is_activation = true; }
  void Touch(SceneObject& other);
  void RunAt(float speed);
  Ref<Agent> _nav_agent;
  bool has_landed_ = false;
};
