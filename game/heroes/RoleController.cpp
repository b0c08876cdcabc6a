#include "game/heroes/RoleController.h"

#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/time/Timers.h"
#include "engine/ui/Joystick.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/scenery/TrackCamera.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/Distance.h"
#include "game/foundation/GlobalConfig.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/effects/InteractionGrass.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleBlood.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/tutorial/Moment.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleController, Component)

namespace {

constexpr float kCatchUpDistance = 5, kSlotReached = 1;  // units from his slot
constexpr float kStands = .5f;                           // units per second: slower is no walk
constexpr float kTurnsPerSecond = 10;                    // of the model to a new target

float YawOf(vec3 direction) {
  const float yaw = glm::degrees(std::atan2(direction.x, direction.z));
  return yaw < 0 ? yaw + 360 : yaw;
}

}  // namespace

// ------------------------------------------------------------------------------------- set-up
void RoleController::Created() {
  _role_move = Get<SoldierMove>();
  _harm_reduction_pro = HarmOnThisMap(1);
}

void RoleController::SetRoleModel(RoleType type) {
  _role_type = type;
  const auto& models = SoldierMgr::_instance->_solid_list;
  if (const auto found = models.find(type); found != models.end()) _role_create_obj = found->second;
}

void RoleController::SetRoleData() {
  const DataStruct::RolesStruct row = RolesDataManage::_instance->GetRoleAddEqData(_role_type);
  _role_max_hp = _role_hp = row.HP;
  _role_attack = row.Attack;
  _role_attack_rate = row.Attack_Rate;
  _role_attack_range = row.Attack_Distance;
  _role_speed = row.Move_Speed;
}

void RoleController::Started() {
  SetUpModel();
  if (_is_land) {
    StartLanding();
  } else {
    StartRoutine(&RoleController::DetectionEnemy);
    _initY = object->Position().y;
  }
  _is_show_sos =
      PlayerDataManage::_instance && PlayerDataManage::_instance->_play_stage_id == kFirstStage;
  if (!_is_can_used_skill) _role_base->_is_can_used_skill = false;
  CallLater(&RoleController::GetMaterials, 1);
  _role_obj->Add<RoleBlood>()->InitBlood(_role_max_hp, false);
  if (InteractionGrass::_instance) InteractionGrass::_instance->AddNewObjectTransform(_role_obj);
  if (InitDeviceSetting::_instance)
    _is_show_shadow = InitDeviceSetting::_instance->RetrunLevelLv() < 3;
  ShowIfThere(_shadow_obj, _is_show_shadow);
}

// The copy's source is switched off, so its logic wakes up only after it knows its unit.
void RoleController::SetUpModel() {
  _role_obj =
      World::Instantiate(_role_create_obj, _is_land ? _start_land_point : object->Position(),
                         object->Rotation(), object->Parent());
  _role_obj->Show(true);
  _role_base = _role_obj->Below<RoleBase>();
  SetRoleData();
  _role_base->SetRoleData(_role_type);
  if (IsTowerBattle())  // cards that were taken before he came
    for (const auto& card : DefenseStaticHelper::heroCards) _role_base->StrengthRoleBase(card);
  _role_base->_is_join = _is_join;
  _role_base->_role_controller = this;
}

void RoleController::GetMaterials() {
  m_Materials.clear();
  for (Visual* visual : _role_obj->AllBelow<Visual>()) m_Materials.push_back(visual);
}

// -------------------------------------------------------------------------------------- frame
void RoleController::Update() {
  CutRevived();
  KeepNumbersPositive();
  if (_is_death) return;
  if (Land()) return;
  if (JoinCaptain()) return;
  RecoverFromShields();
  if (BePulled()) return;
  _role_obj->SetScale(object->Scale());
  if (_is_join) _is_Captain ? Lead() : Follow();
  Face();
  TurnStars();
  SufferAndRecover();
}

bool RoleController::BePulled() {
  if (!_move_role_state) return false;
  _move_role_used_time += Time::delta;
  const float part = _move_role_used_time / _move_role_all_time;
  object->SetPosition(Lerp(_move_role_star_point, _move_role_end_point, part));
  _role_obj->SetPosition(object->Position());
  if (part >= 1) _move_role_state = false;
  return true;
}

void RoleController::MoveToPointByTime(vec3 end, float seconds) {
  _move_role_star_point = object->Position();
  _move_role_end_point = end;
  _move_role_all_time = seconds;
  _move_role_used_time = 0;
  _move_role_state = true;
}

void RoleController::TurnStars() {
  const Camera* camera = _is_show_star ? Camera::Main() : nullptr;
  if (!camera) return;
  for (const auto& star : {_star_2_effect, _star_3_effect})
    if (star) star->LookAt(camera->object->Position());
}

// ------------------------------------------------------------------------------------ captain
void RoleController::SetRoleJoystick(Joystick* stick) {
  joystick = stick;
  if (stick)
    for (Event<>* pushed :
         {&stick->pressUp, &stick->pressDown, &stick->pressLeft, &stick->pressRight})
      pushed->Add(this, &RoleController::JoystickHandlerMoving);
  _is_Captain = true;
  if (_leader_tip) _leader_tip->Play();
}

void RoleController::CancelRoleJoystick() {
  if (joystick) joystick->RemoveAllHandlers();
  _is_Captain = false;
}

void RoleController::HideDownJoystick() {
  if (joystick) joystick->Enable(false);
}

void RoleController::ReadStageTurn() {
  if (StageDataManage::_instance) _role_move_type = StageDataManage::_instance->_player_move_type;
  using enum RoleMoveType;
  _role_move_x = _role_move_type == RoleMoveType_0 || _role_move_type == RoleMoveType_90 ? 1 : -1;
  _role_move_z = _role_move_type == RoleMoveType_0 || _role_move_type == RoleMoveType_270 ? 1 : -1;
}

void RoleController::Lead() {
  ReadStageTurn();
  vec3 place = object->Position();
  if (place.y != _initY) object->SetPosition({place.x, _initY, place.z});

  // Keys, and a finger that lay there before, reach the stick also while a speech covers it.
  _is_role_move = joystick && !NavalGuideControler::IsTeaching() &&
                  (Joystick::Axis("Horizontal") != 0 || Joystick::Axis("Vertical") != 0);
  if (_is_role_move) {
    Teach(Moment::CaptainMoves);
    const vec2 push = vec2(joystick->X(), joystick->Y()) *
                      (_role_moeve_speed * Time::delta * _continuous_speed_scale);
    const bool sideways = _role_move_type == RoleMoveType::RoleMoveType_90 ||
                          _role_move_type == RoleMoveType::RoleMoveType_270;
    const vec2 way = sideways ? vec2(push.y, push.x) : push;
    vec3 step{way.x * _role_move_x, 0, way.y * _role_move_z};
    if (const Camera* filming = TrackCamera::Tracking()) {  // the stick goes by its picture
      const vec3 seen = filming->object->Rotation() * step;
      step = sideways ? vec3(seen.z * _role_move_z, 0, seen.x * _role_move_x)
                      : vec3(seen.x * _role_move_x, 0, seen.z * _role_move_z);
    }
    Get<CharacterCapsule>()->Move(step);
  }
  const bool runs = _is_role_move && _continuous_speed_scale > 0;
  _role_base->SetRoleAction(runs ? RoleAnimationType::StartRun : RoleAnimationType::StopRun);
  if (runs) JoystickHandlerMoving();

  if (!_arrow_obj) return;
  _arrow_obj->Show(!TrackCamera::Tracking());
  _arrow_obj->SetRotation(object->Rotation());
}

void RoleController::JoystickHandlerMoving() {
  ReadStageTurn();
  const float x = joystick->X(), y = joystick->Y();
  switch (_role_move_type) {
    case RoleMoveType::RoleMoveType_0:
      return Rotating(x, y);
    case RoleMoveType::RoleMoveType_90:
      return Rotating(y, -x);
    case RoleMoveType::RoleMoveType_180:
      return Rotating(-x, -y);
    case RoleMoveType::RoleMoveType_270:
      return Rotating(-y, x);
  }
}

void RoleController::Rotating(float h, float v) {
  if (h == 0 && v == 0) return;
  object->SetRotation(
      Nlerp(object->Rotation(), LookRotation({h, 0, v}), Clamp01(Time::delta * 360)));
}

// ----------------------------------------------------------------------------------- follower
void RoleController::Follow() {
  ShowIfThere(_arrow_obj, false);
  const float away2 = Distance2(object->Position(), Get<Soldier>()->_targetPosition);
  const bool isFar = away2 > kCatchUpDistance * kCatchUpDistance;
  _role_move->speed = (isFar ? _role_moeve_speed : _role_speed) * _continuous_speed_scale;
  // Behind a captain who strolls he keeps up, and is in his slot on the way, too.
  const bool isOnTheWay =
      away2 >= kSlotReached * kSlotReached || glm::length(_role_move->Velocity()) > kStands;
  const bool runs = isOnTheWay && _continuous_speed_scale > 0;
  _role_base->SetRoleAction(runs ? RoleAnimationType::StartRun : RoleAnimationType::StopRun);
}

// ------------------------------------------------------------------------------------- facing
void RoleController::Face() {
  _role_obj->SetPosition(object->Position());
  if (!_is_attack_target) return _role_obj->SetRotation(object->Rotation());
  if (IsDue(_attack_used_time, _attack_time)) {
    _is_attack_target = false;
    _role_base->SetRoleAction(RoleAnimationType::StopAttackState);
  }
  FaceTarget();
}

// Turns the shorter way, in a tenth of a second.
void RoleController::FaceTarget() {
  if (_look_target_obj && !_is_Aim) _role_obj->LookAt(_look_target_obj->Position());
  float yaw = YawOf((_look_target_obj ? *_role_obj : *object).Forward());
  if (std::abs(_role_angle - yaw) > 180) {
    if (yaw > 180) yaw -= 360;
    if (_role_angle > 180) _role_angle -= 360;
  }
  _angle_pro = std::min(_angle_pro + Time::delta * kTurnsPerSecond, 1.f);
  _role_obj->SetEuler({0, Lerp(_role_angle, yaw, _angle_pro), 0});
  if (_angle_pro >= 0.9f) _angle_pro = 1;
}

// ------------------------------------------------------------------------- looking for enemies
// Those who guard the exit go on looking when the battle is over.
Routine RoleController::DetectionEnemy() {
  while (true) {
    co_await Seconds(_is_no_attack ? 1 : _role_attack_rate);
    if (_is_can_join && (_is_death || StageDataManage::IsOver())) break;
    if (_is_no_attack) continue;
    if (SceneObject* enemy = NearestEnemyWithin(object->Position(), _role_attack_range))
      Sight(enemy);
    else
      LoseSight();
  }
  _role_base->StopAttack();
}

void RoleController::Sight(SceneObject* enemy) {
  _attack_used_time = 0;
  if (!std::exchange(_is_attack_target, true))
    _role_base->SetRoleAction(RoleAnimationType::StartAttackState);
  if (!std::exchange(_is_attack_state, true)) CallLater(&RoleController::StartAttack, 0.2f);
  if (_look_target_obj == enemy) return;
  _look_target_obj = _role_base->_launch_target_point = enemy;
  _angle_pro = 0;
  _role_angle = YawOf(_role_obj->Forward());
}

void RoleController::LoseSight() {
  _look_target_obj = nullptr;
  if (!std::exchange(_is_attack_state, false)) return;
  CancelCalls(&RoleController::StartAttack);
  _role_base->StopAttack();
  _angle_pro = 0;
  _role_angle = YawOf(_role_obj->Forward());
}

void RoleController::StartAttack() {
  if (_is_death) return;
  if (_look_target_obj)
    _role_base->StartAttack();
  else
    _is_attack_state = false;  // it has gone already; the next one counts
}

void RoleController::StopAttackMoster() {
  CancelCalls(&RoleController::StartAttack);
  _role_base->StopAttack();
  StopRoutine(&RoleController::DetectionEnemy);
}

float RoleController::GetSkillPro() const { return _role_base ? _role_base->GetSkillPro() : 0; }
bool RoleController::GetSKillState() const { return _role_base && _role_base->_is_can_used_skill; }
