#include "game/heroes/RoleController.h"

#include <limits>

#include "engine/audio/AudioSource.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/time/Timers.h"
#include "engine/ui/Joystick.h"
#include "game/battle/HeroDamage.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/scenery/GlobalConfig.h"
#include "game/battle/scenery/InteractionGrass.h"
#include "game/battle/scenery/TrackCamera.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/Distance.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleBlood.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/tutorial/Moment.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleController, HeroArrival)

namespace {

constexpr float kCatchUpDistance = 5, kSlotReached = 1;  // units from his slot
constexpr float kStands = .5f;                           // units per second: slower is no walk

}  // namespace

// ------------------------------------------------------------------------------------- set-up
void RoleController::Created() {
  _role_move = Get<SoldierMove>();
  _harm_reduction_pro = DamageFactor();
}

void RoleController::SetRoleModel(RoleType type) {
  _role_type = type;
  const auto& models = SoldierMgr::_instance->_solid_list;
  if (const auto found = models.find(type); found != models.end()) _role_create_obj = found->second;
}

void RoleController::SetRoleModel2(RoleType type) {
  _role_type = type;
  const SoldierMgr& squad = *SoldierMgr::_instance;
  if (type == RoleType::Role_Signalman) _role_create_obj = squad.Role_Role_Signalman;
  if (type == RoleType::Role_Ninja) _role_create_obj = squad.Role_Role_Ninja;
  if (type == RoleType::Role_Doc) _role_create_obj = squad.Role_Role_Doc;
}

void RoleController::SetRoleData() {
  const DataStruct::RolesStruct row = RolesDataManage::_instance->GetRoleAddEqData(_role_type);
  _role_max_hp = _role_hp = row.HP;
  _role_attack_rate = row.Attack_Rate;
  _role_attack_range = row.Attack_Distance;
  _role_speed = row.Move_Speed;
}

void RoleController::Started() {
  SetUpModel();
  _initY = _is_land ? _end_land_point.y : object->Position().y;
  if (_is_land)
    StartLanding();
  else
    StartRoutine(&RoleController::DetectionEnemy);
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

// -------------------------------------------------------------------------------------- frame
void RoleController::Update() {
  CutRevived();
  KeepNumbersPositive();
  if (_is_death) return;
  if (Land()) return;
  if (JoinCaptain()) return;
  RecoverFromShields();
  if (BePulled()) return;
  _role_obj->SetScale(object->Scale() * _grown * _squash);
  if (_is_join) _is_Captain ? Lead() : Follow();
  Face();
  if (_is_join && _is_Captain) PointAhead();
  CarrySigns();
  TurnStars();
  SufferAndRecover();
}

void RoleController::KeepNumbersPositive() {
  for (int64_t* number : {&_role_max_hp, &_role_hp})
    if (*number < 0) *number = std::numeric_limits<int64_t>::max();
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

bool RoleController::IsStreetAcross() const {
  return _role_move_type == RoleMoveType::RoleMoveType_90 ||
         _role_move_type == RoleMoveType::RoleMoveType_270;
}

// Streets lie in four directions, and the picture turns with them.
vec3 RoleController::OnTheGround(vec2 push) const {
  const vec2 way = IsStreetAcross() ? vec2(push.y, push.x) : push;
  return {way.x * _role_move_x, 0, way.y * _role_move_z};
}

void RoleController::Lead() {
  StandOut(false);
  ReadStageTurn();
  vec3 place = object->Position();
  if (place.y != _initY) object->SetPosition({place.x, _initY, place.z});

  // Keys, and a finger that lay there before, reach the stick also while a speech covers it.
  _is_role_move = joystick && !NavalGuideControler::IsTeaching() &&
                  (Joystick::Axis("Horizontal") != 0 || Joystick::Axis("Vertical") != 0);
  if (_is_role_move) {
    Teach(Moment::CaptainMoves);
    Walk();
  }
  const bool runs = _is_role_move && _continuous_speed_scale > 0;
  _role_base->SetRoleAction(runs ? RoleAnimationType::StartRun : RoleAnimationType::StopRun);
  if (runs) JoystickHandlerMoving();
}

// A blow has put him here at once.
void RoleController::FlyFrom(vec3 place) {
  if (!_role_obj) return;
  _role_obj->SetPosition(object->Position());
  ShowFlight(_role_obj, place);
  if (_is_Captain) PointAhead();
  CarrySigns();
}

// Rules turn him at once; the arrow swings round.
void RoleController::PointAhead() {
  constexpr float kSwings = 18;  // part of the way left, each second
  if (!_arrow_obj) return;
  if (TrackCamera::Tracking()) return _arrow_obj->Show(false);
  const bool isNew = !_arrow_obj->IsVisible();
  if (isNew) Unfold(_arrow_obj);
  pointsTo_ = Nlerp(pointsTo_, object->Rotation(), isNew ? 1 : kSwings * Time::delta);
  _arrow_obj->SetRotation(pointsTo_);
  _arrow_obj->SetPosition(SeenAt());
}

void RoleController::Walk() {
  vec3 step = OnTheGround(vec2(joystick->X(), joystick->Y()) *
                          (_role_moeve_speed * Time::delta * _continuous_speed_scale));
  if (const Camera* filming = TrackCamera::Tracking()) {  // the stick goes by its picture
    const vec3 seen = filming->object->Rotation() * step;
    step = IsStreetAcross() ? vec3(seen.z * _role_move_z, 0, seen.x * _role_move_x)
                            : vec3(seen.x * _role_move_x, 0, seen.z * _role_move_z);
  }
  Get<CharacterCapsule>()->Move(step);
}

void RoleController::JoystickHandlerMoving() {
  ReadStageTurn();
  const vec3 way = OnTheGround({joystick->X(), joystick->Y()});
  Rotating(way.x, way.z);
}

void RoleController::Rotating(float h, float v) {
  if (h == 0 && v == 0) return;
  object->SetRotation(
      Nlerp(object->Rotation(), LookRotation({h, 0, v}), Clamp01(Time::delta * 360)));
}

// ----------------------------------------------------------------------------------- follower
void RoleController::Follow() {
  ShowIfThere(_arrow_obj, false);
  StandOut(IsCrowded());
  const float away2 = Distance2(object->Position(), Get<Soldier>()->_targetPosition);
  const bool isFar = away2 > kCatchUpDistance * kCatchUpDistance;
  _role_move->speed = (isFar ? _role_moeve_speed : _role_speed) * _continuous_speed_scale;
  // Behind a captain who strolls he keeps up, and is in his slot on the way, too.
  const bool isOnTheWay =
      away2 >= kSlotReached * kSlotReached || glm::length(_role_move->Velocity()) > kStands;
  const bool runs = isOnTheWay && _continuous_speed_scale > 0;
  _role_base->SetRoleAction(runs ? RoleAnimationType::StartRun : RoleAnimationType::StopRun);
  if (!isOnTheWay) StandGuard();
}

// Among the dead he wears a ring, or he would be lost in their colours. It stays from one to the
// next.
bool RoleController::IsCrowded() {
  constexpr float kClose = 7, kStays = 1.5f;  // units, seconds
  if (_look_target_obj &&
      Distance2(object->Position(), _look_target_obj->Position()) < kClose * kClose)
    crowdedUntil_ = Time::now + kStays;
  return Time::now < crowdedUntil_;
}

void RoleController::StandOut(bool isCrowded) {
  if (std::exchange(standsOut_, isCrowded) != isCrowded)
    isCrowded ? Unfold(_crowded_obj) : FoldUp(_crowded_obj);
}

// In his place he looks the captain's way, after a fight first where the last enemy was.
void RoleController::StandGuard() {
  object->SetRotation(_is_attack_target ? _role_obj->Rotation()
                                        : LookRotation(Get<Soldier>()->_getCaptainDir()));
}

float RoleController::GetSkillPro() const { return _role_base ? _role_base->GetSkillPro() : 0; }
bool RoleController::GetSKillState() const { return _role_base && _role_base->_is_can_used_skill; }

// --------------------------------------------------------------------------------------- death
void RoleController::Death() {
  PlayDeathSoundEffect();
  _role_move->canMove = false;  // his shadow and stars stay with him
  StandOut(false);
  for (const auto& mark : {_synthesis_range, _arrow_obj, _jia_shu_effect}) ShowIfThere(mark, false);
  if (_leader_tip) _leader_tip->object->Show(false);  // one blow may fell one captain after another
  if (InteractionGrass::_instance) InteractionGrass::_instance->RemoveObjectTransform(_role_obj);
  if (_role_base) _role_base->RoleDeath();
  if (_is_Captain && _role_base && _role_base->_animator) _role_base->_animator->FallHeavily();
  SoldierMgr* squad = SoldierMgr::_instance;
  if (!squad) return;
  if (!_is_join)
    squad->DieLandSolid(object);
  else if (_is_Captain)
    squad->DieCaptain();
  else
    squad->DiePlayer(object);
}

void RoleController::PlayDeathSoundEffect() {
  EffectSoundManager::PlaySingleMusic(KindOf(_role_type).voice.dies);
}
