// A toy animal that hero 14 called. It keeps to his side until an enemy comes near, then charges
// straight on through everybody and is gone at the end of its run.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class Animator;
class AudioSource;
class Particles;

class AnimalControl : public Component {
 public:
  // set in the template
  float sprintSpeed = 15;        // units per second
  Ref<SceneObject> Skill_obj;    // the puff in which it appears
  Ref<Animator> AnimalAnimator;  // reads "Speed"
  Ref<Particles> RunParticleSystem;
  Ref<AudioSource> Source;  // its cry
  FIELDS(sprintSpeed, Skill_obj, AnimalAnimator, RunParticleSystem, Source)

  Ref<SceneObject> _move_target;         // its hero
  DataStruct::RolesStruct _struct_data;  // his
  float _add_attack = 1;                 // damage factor
  float right = 0, before = 0;           // its place beside him
  float _attack_range = 20;              // units around him
  float sprintDistanceMax = 100;
  bool _is_open_attack = false;  // it charges

  void Started() override;
  void Update() override;
  void TriggerEnter(SceneObject& other) override;

 private:
  Routine FindTarget();
  float Charge();  // both answer how fast it goes
  float Follow();
  float FollowRadius = 0, sprintDistance = 0;
  bool follows_ = false;
  vec3 Before{0};  // where he was in the last frame
};
