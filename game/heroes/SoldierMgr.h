// The squad: who leads, who follows where, who joins and what happens when somebody falls. The
// player's line-up is built when the stage opens; more heroes wait on the map and join the captain
// who walks up to them. One for each stage scene.
//   SoldierMgr.cpp       building, leading, dying
//   SoldierMgr_Land.cpp  heroes on the map, joining, merging
//   SquadRevive.h        the squad comes back to life
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/object/Event.h"
#include "game/battle/scenery/CameraShake.h"
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/Formation.h"
#include "game/heroes/RoleBase.h"

class Agent;
class Camera;
class CameraRig;
class Joystick;
class RoleController;
class Soldier;
class SquadRevive;

class SoldierMgr : public Component {
 public:
  using RoleType = DataStruct::RoleType;
  static inline Ref<SoldierMgr> _instance;
  static inline bool _is_revive = false;  // the squad just came back; the frozen hero shows it

  // set in the scene
  Ref<SceneObject> _soliderVessel;  // template of a unit
  Ref<Joystick> _joystick;          // left out: the one there is, as is the rig
  Ref<CameraRig> _camera_rig;
  int _col = 3;
  FIELDS(_soliderVessel, Optional(_joystick), Optional(_camera_rig), _col)
  OPERATIONS(InitRoleByType, InitLandRole, ChangeFormation, ChangeCaptain, DOShakePosition,
             OpenUIOver, UpStarAllRole)

  // The captain first; empty while the stage loads and during a revive.
  std::vector<Ref<Soldier>> _soldiers;
  static std::vector<RoleController*> Squad();  // the same; nobody outside battles
  Ref<Soldier> _captain;                        // may be none: readers accept that
  std::vector<Ref<Soldier>> _land_solid_list;   // wait on the map
  // Dressed models, hidden far away, to copy from.
  std::map<RoleType, Ref<SceneObject>> _solid_list;
  Ref<SceneObject> Role_Role_Signalman, Role_Role_Ninja, Role_Role_Doc;  // of the showcase
  int LandRoleInt = 0;                                                   // how far the showcase is
  const SceneObject* prefabTower = nullptr;

  vec3 _BirthPoint{0};  // where the squad starts, or falls and comes back
  int _soliderCount = 0;
  const std::vector<std::string> _formationName = {"随机站位", "一字长蛇", "方阵", "矩阵",
                                                   "龟甲阵"};
  Event<FormationType> _onFormationChange;
  Event<> _onTargetPositionChange;
  Ref<Camera> cam;
  std::vector<vec3> _role_create_point;

  bool _Scout_life = false;  // a scout is with us: far enemies are marked
  Ref<SquadRevive> _revive;
  std::vector<Skill_Pro> _skill_pro_list;

  // Building
  void StartInitPlayerObj();
  Routine LoadingModel();
  Routine LoadingModel_1003();
  void Init();
  bool BuildSquad();  // false: nobody of the line-up has a model
  void InitRoleByType(RoleType type);
  void InitTower();

  // Leading
  void ChangeCaptain();
  void ChangeFormation(FormationType type) { _onFormationChange(type); }
  void SetTarget() { _onTargetPositionChange(); }
  void OpenUIOver();
  void DOShakePosition() { ShakeCamera(); }
  const std::vector<Skill_Pro>& GetSkillPro();
  bool InspectRoleType(RoleType type) const;
  static bool IsCaptain(const SceneObject& unit);  // or fights where there is none
  void InspectScout();
  void ShowAndHide();

  // Dying
  void DieCaptain();
  void DiePlayer(SceneObject* unit);
  void DieLandSolid(SceneObject* unit);
  void OpenGameOverUI();
  void SetReviveEffectObj(const SceneObject* effect);  // for a squad that has come back

  // What each member asks
  int HandleOnGetSoldierCount() const { return static_cast<int>(_soldiers.size()); }
  vec3 HandleOnGetCaptainPosition() const;
  vec3 HandleOnGetCaptainDir() const;
  vec3 HandleOnGetCaptainTarget() const;
  std::vector<Standing> StandingBefore(int index) const;
  std::vector<Passing> Others(const Soldier& than) const;

  // Heroes on the map
  void UpdateRoleCreatePoint();
  bool InitLandRole();
  void InitLandRoleInDefense();
  void InitLandRoleByPoint(vec3 point);
  Soldier* InitEndPointRoleByPoint(vec3 point);
  void JoinRole(SceneObject* unit);
  void RoleSynthesis(RoleType type);
  void UpStarAllRole();

  void Created() override;

 private:
  vec3 ChooseBirthPoint() const;
  std::vector<RoleType> LineUp() const;
  Soldier* NewUnit(vec3 point, int index);
  void Listen(Soldier* soldier);
  void Forget(Soldier* soldier);  // every way of leaving the squad or the map
  void Renumber();
  void FollowFirst();
  void ShowIcon() const;

  std::vector<Ref<Agent>> _fallen;  // bodies, until they vanish

  bool IsShowcase() const;  // three heroes to long for drop in on the first stages
  RoleType RandomHero() const;
  Soldier* DropSomewhere();
  Soldier* NewLandingUnit(vec3 point);
  void Merge(Soldier* stays, Soldier* goes);
};
