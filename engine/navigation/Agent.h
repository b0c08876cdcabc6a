// Those who find their way on the walkable mesh. A place that anybody else writes stands to the
// end of the frame; the walker goes on from the nearest point of the mesh in the next one.
#pragma once
#include "engine/navigation/Walker.h"
#include "engine/object/Component.h"

class MeshWalker : public Component {
 public:
  float speed = 3.5f;        // units per second, reached at once
  float angularSpeed = 360;  // degrees per second; it turns towards its way
  FIELDS(speed, angularSpeed)

  void Enabled() override;
  void Disabled() override;
  bool OnMesh()
      const;  // false: switched off, or there is no ground near; nothing else has an effect then
  vec3 Velocity() const { return walker_.velocity; }

 protected:
  friend class Navigation;
  virtual bool Prepare() = 0;  // speed, goal and room for this frame; false: it is left where it is
  mutable Walker walker_;

 private:
  void Apply();
  mutable vec3 written_{0};  // its place when it was last looked at
};

// Walks to a point and keeps off the others. Switched on and off like any component.
class Agent : public MeshWalker {
 public:
  float stoppingDistance = 0;
  float radius = 0.6f;     // room it keeps, at scale 1
  float fromCorners = 0;   // units; a horde that cuts every corner goes in single file
  bool isStopped = false;  // stands, and remembers where it was going
  FIELDS(stoppingDistance, radius)

  void SetDestination(vec3 point);  // as often as you like; off the mesh: its nearest point
  vec3 Destination() const;         // its own place when it has none
  bool CanReach(vec3 point) const;  // false also off the mesh
  float RemainingDistance() const;  // along the way; 0 without one

 protected:
  bool Prepare() override;
};

// Walks to an object, wherever that goes, and needs a moment to turn and stop.
class PathFollower : public MeshWalker {
 public:
  Ref<SceneObject> target;
  bool canMove = true;
  FIELDS(Optional(target), canMove)

 protected:
  bool Prepare() override;
};
