// Hero 12's drone. It circles over his head, flies over to an enemy near him, shoots it from above
// and comes home. On the way it fetches what lies about, chests excepted.
//
// The drone's object is the point it circles around, `_rotate_target` what is seen of it.
#pragma once
#include "engine/object/Component.h"

class Animator;
class AudioSource;
class GamerLogic;
class Particles;

class GamerUAV : public Component {
 public:
  static constexpr float kHeight = 4;  // units above the gamer

  // set in the template
  Ref<SceneObject> _rotate_target;
  Ref<Particles> _bullet_effect;
  Ref<Animator> _UAV_Animator;  // has "Die"
  Ref<AudioSource> _audioSource;
  FIELDS(_rotate_target, _bullet_effect, _UAV_Animator, _audioSource)

  enum class State { AtHome, OnTheWay, OverTarget, Returning };
  State _move_state = State::AtHome;
  Ref<GamerLogic> _gamer;          // whose numbers count at each shot
  Ref<SceneObject> _move_target;   // his model
  Ref<SceneObject> _point_target;  // the enemy
  bool _is_death = false;

  void Follow(GamerLogic& gamer);
  void SetAttackTarget(SceneObject* enemy);
  void ChangeUAVState(State state);
  void FlyOut();  // from the gamer, if it was folded up
  void UAVDeath();

  void Started() override;
  void Update() override;

 private:
  void InitUAV();
  Routine FindTarget();
  Routine AttackTarget();
  void ChooseTarget();
  void FetchDrops();
  void Shoot();
  void StartShooting();

  bool IsGamerInTheAir() const;
  vec3 Home() const;
  vec3 AboveTarget() const;
  bool IsNear(vec3 point) const;
  void FlyTo(vec3 point);
  void Circle();
  void CircleAround(vec3 point);  // from where it is seen now

  vec3 _rotate_move_target{0};  // its place on the circle
  bool waits_ = false;          // until his parachute has brought him down
};
