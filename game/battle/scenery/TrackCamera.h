// Films the squad: a second camera that keeps its distance to the captain and is turned by buttons
// on the screen. Battles have it in builds with the developer switch.
#pragma once
#include "engine/object/Component.h"

class Camera;

class TrackCamera : public Component {
 public:
  static inline Ref<TrackCamera> _intance;
  bool is_track = false;  // it shows the picture

  static const Camera* Tracking();  // none: it shows nothing
  static const Camera* View();      // whoever shows the picture

  void Created() override { _intance = this; }
  void Started() override;
  void Update() override;

  void InitCamera();  // to where the main camera is
  void ChangeCamera();
  void RightArrow() { Orbit(1); }  // by a degree
  void LeftArrow() { Orbit(-1); }
  void UPArrow() { Climb(1); }
  void DownArrow() { Climb(-1); }
  void CameraFar() { Widen(1); }
  void CameraNear() { Widen(-1); }

 private:
  void Orbit(float degrees);
  void Climb(float degrees);
  void Widen(float degrees);
  Ref<SceneObject> _target_obj;
  vec3 _old_point{0};  // where it was
};

// Its buttons. Those that turn it work as long as they are held.
class TrackCameraUI : public Component {
 public:
  Ref<SceneObject> turning;  // all buttons but the one that switches it on
  FIELDS(turning)
  OPERATIONS(RightArrow, LeftArrow, UPArrow, DownArrow, CameraFar, CameraNear, ResetCamera,
             ChangeCamera)

  void Update() override;
  void RightArrow(bool isHeld) { m_RightArraow = isHeld; }
  void LeftArrow(bool isHeld) { m_LeftArraow = isHeld; }
  void UPArrow(bool isHeld) { m_UpArraow = isHeld; }
  void DownArrow(bool isHeld) { m_DownArraow = isHeld; }
  void CameraFar(bool isHeld) { m_FarArraow = isHeld; }
  void CameraNear(bool isHeld) { m_NearArraow = isHeld; }
  void ResetCamera() { TrackCamera::_intance->InitCamera(); }
  void ChangeCamera();

 private:
  bool m_RightArraow = false, m_LeftArraow = false, m_UpArraow = false, m_DownArraow = false,
       m_FarArraow = false, m_NearArraow = false;
};
