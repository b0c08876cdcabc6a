/*
 * Builds the player's squad, keeps its first hero as captain and takes heroes out again when they
 * fall. A routine started on creation parks a model for each hero of the line-up; Init then makes
 * units from them, names the captain and opens the stage. The order of _soldiers is the shared
 * state: the front leads, and _index repeats the position in the list. So a loss or a change of
 * captain is followed by Renumber, by FollowFirst if the leader changed, and by the formation
 * event last, because slots depend on the number and on who leads.
 */
#include "game/heroes/SoldierMgr.h"

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/navigation/Agent.h"
#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "engine/ui/Joystick.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/scenery/TransparentControl.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/ChangRoleModel.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SquadRevive.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(SoldierMgr, Component)
AT_QUIT(SoldierMgr::_is_revive = false)

namespace {

constexpr float kBodyStays = 3;        // seconds
constexpr vec3 kParking{0, 10000, 0};  // where nobody sees the models that units are copied from

// Under a hidden parent: a live model would fight, and swallow what a revive leaves for its hero.
SceneObject* Parking() {
  // The first model makes the parent and later ones find it here, so they share one root.
  for (SceneObject* root : World::Roots())
    if (root->name == "ParkedHeroes") return root;
  SceneObject* parking = World::New("ParkedHeroes");
  parking->SetPosition(kParking);
  parking->Show(false);
  return parking;
}

// Returns null when the template is missing; LoadingModel then leaves the hero out of _solid_list,
// and InitRoleByType passes him over. The look is changed on the parked model itself, before units
// are copied from it.
SceneObject* ParkModel(const std::string& path) {
  const SceneObject* source = LoadTemplate(path);
  if (!source) return nullptr;
  SceneObject* model = World::Instantiate(source, Parking());
  if (auto dress = model->Get<ChangRoleModel>()) dress->ChangeRole();
  return model;
}

// Nobody steps into a body. Zombies crowd round it, friends keep farther away.
constexpr float kFriends = 1.5f;
// Hangs a stopped Agent under the fallen figure and returns it for _fallen, from which
// StandingBefore tells the others to keep off.
Agent* LayBody(const Soldier& fallen) {
  constexpr float kLies = 1.9f, kRoom = 1;  // behind where he stood; from its middle
  const Ref<SceneObject> model = fallen.Get<RoleController>()->_role_obj;
  SceneObject* figure = model ? model.get() : fallen.object;  // he fell as he came
  SceneObject* middle = World::New("Body", figure);
  middle->SetLocalPosition(-kForward * kLies);
  Agent* body = middle->Add<Agent>();
  // The radius has to take the scale by hand: a figure at scale 2 gets 2, and friends then keep
  // 1.5 * 2 = 3 from the middle.
  body->radius = kRoom * figure->Scale().x;
  body->isStopped = true;
  World::Destroy(middle, kBodyStays - kVanishes);  // nobody goes round what shrinks
  return body;
}

// The container holds both the walking unit and its model, so destroying it removes the two
// together.
void LayToRest(SceneObject* container) {
  World::Destroy(container, kBodyStays);
  for (SceneObject* part : container->Children()) ShrinkBefore(part, kBodyStays);
}

// FollowFirst compares this name with what the camera follows: a match means that it was watching
// a hero and may pass to the next.
constexpr const char* kCamTarget = "CamTarget";
SceneObject* CamTargetOf(const Soldier& soldier) { return soldier.object->Child(kCamTarget); }

}  // namespace

// ----------------------------------------------------------------------------------- building
void SoldierMgr::Created() {
  _is_revive = false;
  _instance = this;
  _revive = object->Add<SquadRevive>();
  cam = Camera::Main();
  if (!_camera_rig) _camera_rig = World::First<CameraRig>();
  Formation::Col = _col;
  _BirthPoint = ChooseBirthPoint();
  StartInitPlayerObj();
}

// The first place that exists wins: the tower battle's own, a random child of BirthPoint, the
// start that the stage table names, and last this object's position. A tower battle without its
// place goes on down the same list.
vec3 SoldierMgr::ChooseBirthPoint() const {
  if (IsTowerBattle())
    if (const SceneObject* place = World::Find("BirthDefense/birthDefenseSolider"))
      return place->Position();
  // An empty BirthPoint counts as none, since there would be no child to pick.
  if (const SceneObject* places = World::Find("BirthPoint"); places && places->ChildCount() > 0)
    return Chance::Pick(places->Children())->Position();
  const int stage = PlayerDataManage::_instance->_play_stage_id;
  if (const SceneObject* starts = World::Find("PlayerSpawn")) {
    const std::string name = ReadStageStaticData::_instance->GetDataByID(stage).Start_Index;
    if (const SceneObject* start = starts->Child(name)) return start->Position();
  }
  Error("heroes", "stage {} has no place where the squad starts", stage);
  return object->Position();
}

// Only starts the loading. Until Init has run there is no captain, so the captain getters answer
// with zero and IsCaptain says yes to everybody.
void SoldierMgr::StartInitPlayerObj() {
  StartRoutine(&SoldierMgr::LoadingModel);
  if (IsShowcase()) StartRoutine(&SoldierMgr::LoadingModel_1003);
}

Routine SoldierMgr::LoadingModel() {
  co_await NextFrame();  // the rest of the scene wakes up
  for (const RoleType type : RolesDataManage::_instance->GetUnlockRole(RolesDataManage::LineUp)) {
    const RolesDataSave* hero = RolesDataManage::_instance->GetRoleDataByType(type);
    if (!hero) continue;
    // Two sets of models cover all ranks: a type of value 3 loads Rank0/role_3 at rank 0, and
    // Rank1/role_3 at rank 1 or 4.
    const std::string rank = hero->_role_rank > 0 ? "Rank1" : "Rank0";
    if (SceneObject* model = ParkModel("Prefab/Role/Player/" + rank + "/role_" +
                                       std::to_string(static_cast<int>(type))))
      _solid_list[type] = model;
    // One hero a frame spreads the loading out instead of holding up a single frame.
    co_await NextFrame();
  }
  prefabTower = IsTowerBattle() ? LoadTemplate("Prefab/Tower/DefenseTower") : nullptr;
  Init();
}

// Runs beside LoadingModel and neither waits for the other, so Init cannot count on these three
// being parked.
Routine SoldierMgr::LoadingModel_1003() {
  Role_Role_Signalman = ParkModel("Prefab/Role/Player/Rank1/role_10");
  co_await NextFrame();
  Role_Role_Ninja = ParkModel("Prefab/Role/Player/Rank1/role_11");
  co_await NextFrame();
  Role_Role_Doc = ParkModel("Prefab/Role/Player/Rank1/role_13");
}

std::vector<SoldierMgr::RoleType> SoldierMgr::LineUp() const {
  if (!IsTowerBattle())
    return RolesDataManage::_instance->GetUnlockRole(RolesDataManage::LineUp).Items();
  if (!_is_revive) return RolesDataManage::_instance->GetDefenseInitRole();
  // Whoever comes back goes on with the same run. Who still waits to be picked up goes on waiting.
  std::vector<RoleType> heroes = DefenseStaticHelper::listBattledRole;
  // The list is a copy, so striking names out leaves the run's own record alone: with A, B and C
  // battled and B still waiting, A and C are built.
  for (const Ref<Soldier>& waiting : _land_solid_list)
    if (waiting) std::erase(heroes, waiting->Get<RoleController>()->_role_type);
  return heroes;
}

void SoldierMgr::Init() {
  const bool isThere = BuildSquad();
  if (StageDataManage::_instance)
    StageDataManage::_instance->InitStage(PlayerDataManage::_instance->_play_stage_id);
  if (!isThere) return OpenGameOverUI();  // only a battle that has begun can be lost
  InspectScout();
  if (!IsTowerBattle()) return;
  // Only the first angle becomes 70, a steep view from above; the other two stay as the scene has
  // them.
  if (_camera_rig) {
    const vec3 turn = _camera_rig->object->LocalEuler();
    _camera_rig->object->SetLocalEuler({70, turn.y, turn.z});
  }
  InitTower();
}

bool SoldierMgr::BuildSquad() {
  const std::vector<RoleType> heroes = LineUp();
  _soliderCount = static_cast<int>(heroes.size());
  for (const RoleType type : heroes) InitRoleByType(type);
  if (_soldiers.empty()) {
    Error("heroes", "none of the {} heroes of this line-up has a model", _soliderCount);
    return false;
  }
  // The captain is named before the event, because a soldier who leads ignores it and the others
  // set their targets from the captain's, which reads as zero while there is none.
  FollowFirst();
  _onFormationChange(FormationType::Surround);
  ShowIcon();
  return true;
}

void SoldierMgr::InitRoleByType(RoleType type) {
  if (!_solid_list.contains(type)) return;
  Soldier* soldier = NewUnit(_BirthPoint, HandleOnGetSoldierCount());
  _soldiers.push_back(soldier);
  Listen(soldier);
  soldier->Get<RoleController>()->SetRoleModel(type);
}

// The new unit is in no list and hears no event yet; that is left to the caller. The callbacks
// hold this manager's pointer, so it must outlive the units that ask it.
Soldier* SoldierMgr::NewUnit(vec3 point, int index) {
  SceneObject* unit = World::Instantiate(_soliderVessel, point, kNoTurn, object);
  Soldier* soldier = unit->Get<Soldier>();
  soldier->Init(index);
  soldier->_getSoldierCount = [this] { return HandleOnGetSoldierCount(); };
  soldier->_getCaptainTarget = [this] { return HandleOnGetCaptainTarget(); };
  soldier->_getCaptainPosition = [this] { return HandleOnGetCaptainPosition(); };
  soldier->_getCaptainDir = [this] { return HandleOnGetCaptainDir(); };
  soldier->_getStandingBefore = [this](int index) { return StandingBefore(index); };
  soldier->_getOthers = [this](const Soldier& than) { return Others(than); };
  return soldier;
}

// Whatever is added here must be removed in Forget, or the event would still call a soldier who
// has been destroyed.
void SoldierMgr::Listen(Soldier* soldier) {
  _onTargetPositionChange.Add(soldier, &Soldier::HandleOnTargetPositionChange);
  _onFormationChange.Add(soldier, &Soldier::HandleOnFormationChange);
}

// Works for squad members and for heroes waiting on the map alike, since erasing from a list he is
// not in changes nothing. The numbers of the others are not touched: Renumber is the caller's
// task.
void SoldierMgr::Forget(Soldier* soldier) {
  _onTargetPositionChange.Remove(soldier, &Soldier::HandleOnTargetPositionChange);
  _onFormationChange.Remove(soldier, &Soldier::HandleOnFormationChange);
  std::erase(_soldiers, Ref<Soldier>(soldier));
  std::erase(_land_solid_list, Ref<Soldier>(soldier));
  // Bodies vanish by themselves after a while; their empty references are swept out here.
  std::erase_if(_fallen, [](const Ref<Agent>& body) { return !body; });
}

void SoldierMgr::InitTower() {
  const SceneObject* place = World::Find("BirthDefense/birthDefenseTower");
  if (!place || !prefabTower) return Error("heroes", "there is no tower, or no place for it");
  World::Instantiate(prefabTower, place->Position(), place->Rotation());
}

// ------------------------------------------------------------------------------------ leading
void SoldierMgr::FollowFirst() {
  if (!_joystick) _joystick = World::First<Joystick>();
  _captain = _soldiers.front();
  _captain->_isCaptain = true;
  _captain->_move->canMove = false;  // the stick moves him
  _captain->Get<RoleController>()->SetRoleJoystick(_joystick);
  const SceneObject* shown = _camera_rig ? _camera_rig->follow.get() : nullptr;
  if (_camera_rig && (!shown || shown->name == kCamTarget))  // not a tower that falls
    _camera_rig->Watch(CamTargetOf(*_captain));
  if (TransparentControl::_instance) TransparentControl::_instance->targetObject = _captain->object;
}

bool SoldierMgr::IsCaptain(const SceneObject& unit) {
  return !_instance || !_instance->_captain || _instance->_captain->object == &unit;
}

// Closes the gaps: when number 2 of five falls, 3 and 4 become 2 and 3. StandingBefore relies on
// it, as a lower number has first claim to a place.
void SoldierMgr::Renumber() {
  for (size_t i = 0; i < _soldiers.size(); i++) _soldiers[i]->_index = static_cast<int>(i);
}

// The leader goes to the back: A, B, C becomes B, C, A with the numbers 0, 1, 2. A squad of one
// keeps its hero, and FollowFirst gives him back the stick just taken from him.
void SoldierMgr::ChangeCaptain() {
  if (_soldiers.empty()) return;
  Soldier& old = *_soldiers.front();
  old._isCaptain = false;
  old._move->canMove = true;
  old.Get<RoleController>()->CancelRoleJoystick();
  std::rotate(_soldiers.begin(), _soldiers.begin() + 1, _soldiers.end());
  Renumber();
  FollowFirst();
  _onFormationChange(FormationType::Surround);
}

void SoldierMgr::OpenUIOver() {
  if (_captain)
    _captain->Get<RoleController>()->HideDownJoystick();
  else if (_joystick)
    _joystick->Enable(false);
}

// The captain comes first, as in _soldiers. Without a manager the list is empty.
std::vector<RoleController*> SoldierMgr::Squad() {
  std::vector<RoleController*> heroes;
  if (_instance)
    for (const Ref<Soldier>& soldier : _instance->_soldiers)
      if (soldier) heroes.push_back(soldier->Get<RoleController>());
  return heroes;
}

vec3 SoldierMgr::HandleOnGetCaptainPosition() const {
  return _captain ? _captain->object->Position() : vec3(0);
}
vec3 SoldierMgr::HandleOnGetCaptainDir() const {
  return _captain ? _captain->object->Forward() : vec3(0);
}
vec3 SoldierMgr::HandleOnGetCaptainTarget() const {
  return _captain ? _captain->_targetPosition : vec3(0);
}
// Gives way by number, so that two heroes never both yield to each other: number 2 is told of 0
// and 1, but they are not told of him. Bodies count for everybody.
std::vector<Standing> SoldierMgr::StandingBefore(int index) const {
  std::vector<Standing> before;
  for (const Ref<Soldier>& soldier : _soldiers)
    if (soldier && soldier->_index < index) before.push_back(soldier->Stands());
  for (const Ref<Agent>& body : _fallen)
    if (body) before.push_back({body->object->Position(), kFriends * body->radius});
  return before;
}

// On the way numbers do not matter, so this names the whole squad but the one who asks.
std::vector<Passing> SoldierMgr::Others(const Soldier& than) const {
  std::vector<Passing> others;
  for (const Ref<Soldier>& soldier : _soldiers)
    if (soldier && soldier.get() != &than) others.push_back(soldier->Passes());
  return others;
}

// ------------------------------------------------------------------------------ what the HUD asks
void SoldierMgr::ShowIcon() const {
  if (GamingUI::_instance)
    GamingUI::_instance->UpdataRoleIcon(_captain->Get<RoleController>()->_role_type);
}

void SoldierMgr::ShowAndHide() {
  if (!GamingUI::_instance) return;
  if (_soldiers.size() < 2)
    GamingUI::_instance->CloseSwitchRole();
  else
    GamingUI::_instance->OpenSwitchRole();
}

bool SoldierMgr::InspectRoleType(RoleType type) const {
  return std::any_of(_soldiers.begin(), _soldiers.end(), [&](const Ref<Soldier>& soldier) {
    const RoleController* hero = soldier ? soldier->Get<RoleController>() : nullptr;
    return hero && !hero->_is_death && hero->_role_type == type;
  });
}

// The scout's flag is worked out anew at each call, whereas the right to revive is only ever
// granted here, not withdrawn when the Role_Doc falls.
void SoldierMgr::InspectScout() {
  _Scout_life = InspectRoleType(RoleType::Role_Scout);
  if (InspectRoleType(RoleType::Role_Doc)) _revive->_is_can_revive = true;
  ShowAndHide();
}

// One entry for each kind of hero, the readiest counts; scouts and rocketeers come last.
const std::vector<Skill_Pro>& SoldierMgr::GetSkillPro() {
  std::vector<Skill_Pro> first, last;
  for (const Ref<Soldier>& soldier : _soldiers) {
    const RoleController* hero = soldier ? soldier->Get<RoleController>() : nullptr;
    if (!hero || hero->_is_death || !hero->GetSKillState() ||
        hero->_role_type == RoleType::Role_Player)
      continue;
    const bool isLast =
        hero->_role_type == RoleType::Role_Scout || hero->_role_type == RoleType::Role_Rocketeer;
    std::vector<Skill_Pro>& list = isLast ? last : first;
    // Two heroes of one type at 0.3 and 0.8 leave a single entry of 0.8, in the place where the
    // first was met.
    const auto known = std::find_if(
        list.begin(), list.end(), [&](const Skill_Pro& s) { return s._type == hero->_role_type; });
    if (known == list.end())
      list.push_back({hero->_role_type, hero->GetSkillPro()});
    else
      known->_pro = std::max(known->_pro, hero->GetSkillPro());
  }
  // The result is a member that the next call overwrites; copy it to keep it.
  _skill_pro_list = std::move(first);
  _skill_pro_list.insert(_skill_pro_list.end(), last.begin(), last.end());
  return _skill_pro_list;
}

// -------------------------------------------------------------------------------------- dying
void SoldierMgr::DiePlayer(SceneObject* unit) {
  Soldier* fallen = unit->Get<Soldier>();
  Forget(fallen);
  _fallen.push_back(LayBody(*fallen));
  LayToRest(fallen->Container());
  Renumber();
  _onFormationChange(FormationType::Surround);
  InspectScout();
}

// Heroes on the map have numbers of their own, so the squad is neither renumbered nor lined up
// again, and no body is laid to walk round.
void SoldierMgr::DieLandSolid(SceneObject* unit) {
  Soldier* fallen = unit->Get<Soldier>();
  Forget(fallen);
  LayToRest(fallen->Container());
}

void SoldierMgr::DieCaptain() {
  if (_soldiers.empty()) return;
  Soldier* fallen = _soldiers.front();
  SceneObject* container = fallen->Container();
  fallen->Get<RoleController>()->CancelRoleJoystick();
  // Units are made at _BirthPoint, so a squad built again after this stands where its last captain
  // fell.
  _BirthPoint = fallen->object->Position();
  Forget(fallen);
  _fallen.push_back(LayBody(*fallen));
  // Cleared before anything else can ask, so that the getters answer zero rather than follow a
  // dead captain.
  _captain = nullptr;
  if (!_soldiers.empty()) {
    LayToRest(container);
    Renumber();
    FollowFirst();
    _onFormationChange(FormationType::Surround);
    ShowIcon();
    InspectScout();
  } else if (_revive->Begin()) {
    LayToRest(container);
  } else {
    // With nobody left and no revive, the container is not destroyed here, so the last captain
    // does not shrink away behind the defeat screen.
    Debug("heroes", "GameOver Defeated");
    OpenGameOverUI();
  }
}

void SoldierMgr::SetReviveEffectObj(const SceneObject* effect) {
  _revive->ShowWhereTheyFell(effect);
}

void SoldierMgr::OpenGameOverUI() {
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->SetData(GameSettlementState::Defeated,
                                         PublicSettlement::InSlowMotion);
}
