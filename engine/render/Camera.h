// Looks at the world. The main camera wears the tag "MainCamera"; several are drawn by `depth`, the
// higher ones over the lower. CameraRig moves one after the squad.
#pragma once
#include "engine/object/Component.h"
#include "engine/render/View.h"

class Ground;

class Camera : public Component {
 public:
  float fieldOfView = 50;   // degrees, from the lower to the upper edge
  bool keepsWidth = false;  // a screen taller than 9 : 16 sees more above and below, not less aside
  float depth = 0;
  bool orthographic = false;
  float orthographicSize = 20;  // half of the height it sees
  float nearest = 1, farthest = 400;
  bool lens = true;      // the upper and lower edge go soft: distance makes the miniature
  bool closeUp = false;  // a few large figures: finer, and lit at every pixel
  bool clears = true;    // off: what was drawn before stays behind its picture
  FIELDS(fieldOfView, keepsWidth, depth, orthographic, orthographicSize, nearest, farthest, lens,
         closeUp, clears)

  static Camera* Main();  // none in a scene without one
  vec3 Forward() const { return object->Forward(); }

  // x and y from 0 (left, lower edge) to 1; z: depth, negative behind the camera.
  vec3 WorldToViewport(vec3 world) const;
  static vec2 ViewportToScreen(vec2 viewport);  // in units of the canvas
  vec2 WorldToScreen(vec3 world) const { return ViewportToScreen(vec2(WorldToViewport(world))); }
  ViewPoint::Ray ScreenRay(vec2 screen) const;  // through a point of the canvas, to pick things

  ViewPoint Point() const;
};

// Carries its object's camera along with the squad, but not to the upper and lower fence of a
// battle's ground: half of the picture would be roofs. The object's own rotation gives the
// direction: pitch 56, or 70 where towers are defended. Without a target it stays wherever rules
// put it.
class CameraRig : public Component {
 public:
  Ref<SceneObject> follow;  // mostly the captain's "CamTarget"
  Ref<SceneObject> aim;     // looked at; as a rule the same
  float distance = 48.1f;
  float lag = .15f;  // seconds; a shake of the target arrives as a tremble
  vec3 lean{0};      // so far beside its target it looks, for a moment
  float back = 0;    // ... and from so much farther away
  FIELDS(Optional(follow), Optional(aim), distance, lag)

  void Watch(SceneObject* target) { follow = aim = target; }  // none: lets go
  void Jump();                                                // to where it wants to be, at once
  void Created() override;  // placed on the ground, it looks at that place from its distance
  void Enabled() override;
  void Disabled() override;
  static void MoveAll();

 private:
  vec3 Wish() const;
  vec3 OffTheFences(vec3 place) const;
  mutable Ref<Ground> ground_;
  void Move();
  vec3 velocity_{0};
  Ref<SceneObject> last_;
};
