#include "game/battle/scenery/TrackCamera.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(TrackCamera, Component)
REGISTER(TrackCameraUI, Component)

namespace {
constexpr float kUnderMain = -2, kOverMain = 0;  // depths; of two equal ones the later lies above
constexpr float kFieldOfView = 40, kNarrowest = 5, kWidest = 120;
constexpr float kSquadLands = 1;  // seconds
}  // namespace

const Camera* TrackCamera::Tracking() {
  if (!_intance || !_intance->is_track) return nullptr;
  return _intance->Get<Camera>();
}

const Camera* TrackCamera::View() {
  const Camera* tracking = Tracking();
  return tracking ? tracking : Camera::Main();
}

void TrackCamera::Started() {
  Get<Camera>()->depth = kUnderMain;
  CallLater(&TrackCamera::InitCamera, kSquadLands);
}

void TrackCamera::InitCamera() {
  const Camera* main = Camera::Main();
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (!main || !squad || !squad->_captain) return;
  _target_obj = squad->_captain->object;
  _old_point = _target_obj->Position();
  object->SetPosition(main->object->Position());
  object->LookAt(_old_point);
  Get<Camera>()->fieldOfView = kFieldOfView;
}

void TrackCamera::Update() {
  if (!is_track || !_target_obj) return;
  object->SetPosition(object->Position() + _target_obj->Position() - _old_point);
  _old_point = _target_obj->Position();
}

void TrackCamera::ChangeCamera() {
  is_track = !is_track;
  Get<Camera>()->depth = is_track ? kOverMain : kUnderMain;
}

void TrackCamera::Orbit(float degrees) {
  if (_target_obj) object->TurnAround(_target_obj->Position(), _target_obj->Up(), degrees);
}

void TrackCamera::Climb(float degrees) {
  if (_target_obj) object->TurnAround(_target_obj->Position(), object->Right(), degrees);
}

void TrackCamera::Widen(float degrees) {
  float& view = Get<Camera>()->fieldOfView;
  view = std::clamp(view + degrees, kNarrowest, kWidest);
}

// ------------------------------------------------------------------------------------- its buttons
void TrackCameraUI::Update() {
  TrackCamera& camera = *TrackCamera::_intance;
  if (m_RightArraow) camera.RightArrow();
  if (m_LeftArraow) camera.LeftArrow();
  if (m_UpArraow) camera.UPArrow();
  if (m_DownArraow) camera.DownArrow();
  if (m_FarArraow) camera.CameraFar();
  if (m_NearArraow) camera.CameraNear();
}

void TrackCameraUI::ChangeCamera() {
  TrackCamera::_intance->ChangeCamera();
  turning->Show(TrackCamera::_intance->is_track);
}
