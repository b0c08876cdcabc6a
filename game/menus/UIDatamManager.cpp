/*
 * Carries the state that outlives a single scene and runs the loading screen between scenes.
 * OpenLoad brings the screen down and starts the load; CloseLoad lifts it, lets the battle display
 * in, and for tower battles waits for their manager before setting the initial strength. The
 * animator's loading layer is itself the record of whether a load is under way. The rest are
 * lookups that build resource paths and text keys from hero, chest and scene numbers, along with
 * reward and time formatting helpers.
 */
#include "game/menus/UIDatamManager.h"

#include <fmt/format.h>

#include <iterator>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/render/WorldPicture.h"
#include "engine/time/Chance.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "game/battle/Mode.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/heroes/ActorCloth.h"
#include "game/menus/GM.h"
#include "game/menus/start/AsynchronousLoad.h"
#include "game/menus/start/LoadingScene.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/Reward.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"

REGISTER(UIDatamManager, Component)

using DataStruct::PlayScene;
using DataStruct::RoleType;

namespace {

// Seconds: the loading screen, over what is taken apart already.
constexpr float kComesDown = 0.35f;
constexpr int kLoadingLayer = 7, kDisplayLayer = 14;  // of the animator
}  // namespace

void UIDatamManager::Created() {
  _instance = this;
  gameState = GameState::Waiting;
}

void UIDatamManager::Started() {
  if (logo) logo->sprite = LogoOfThisBuild();
}

// Edition is asked first, then the platform, then the channel: on iOS the channel has no say. A
// channel not named here gets logoTolvar.
const Sprite* UIDatamManager::LogoOfThisBuild() const {
  if (!SdkHolder::IsChiese()) return logoNoChana;
  if (Build::Text("system") == "ios") return logoTolvar;
  const std::string& channel = SdkId::Channel;
  if (channel == "Toutiao" || channel == "_default_") return logoChana;
  return channel == "mj" ? logoKernyx : channel == "mirelo" ? logoMirelo : logoTolvar;
}

// ------------------------------------------------------------------------------------- scenes
// 12 is Scene_city_02, 103 Scene_desert_escape. A number without a scene reads the first one.
std::string UIDatamManager::GetScenesName(PlayScene scene) {
  constexpr const char* kLands[] = {"city", "forest", "desert"};
  // Above 100 the rest is the land and the place is the escape; otherwise tens are the land and
  // units the street. So 23 gives Scene_forest_03, while 100 itself gives land 10, which is
  // outside the table and falls back to the first city scene.
  const int number = static_cast<int>(scene), land = number > 100 ? number - 100 : number / 10;
  const std::string place = number > 100 ? "escape" : "0" + std::to_string(number % 10);
  // The range check must come before kLands is read, as 0 or 104 would index outside it.
  if (land >= 1 && land <= static_cast<int>(std::size(kLands)))
    if (const std::string name = fmt::format("Scene_{}_{}", kLands[land - 1], place);
        HasTemplate("Scene/" + name))
      return name;
  return "Scene_city_01";
}

// Any index other than 2 or 3 gets the desert.
std::string UIDatamManager::GetDefenseScenesName(int index) {
  return index == 3 ? "Scene_city_tower" : index == 2 ? "Scene_forest_tower" : "Scene_desert_Tower";
}

void UIDatamManager::OpenLoad(const std::string& scene) {
  const bool goesHome = scene == "MainUIScene";
  if (World::SceneName() == "MainUIScene" && !goesHome)
    EffectSoundManager::PlaySingleMusic(EffectSoundType::开始游戏);
  EffectSoundManager::PlayLoopMusic(Audio::Find(goesHome ? "homeward" : "shelf"));
  is_entergame = true;
  CancelCalls(&UIDatamManager::CloseLoad);  // of the scene before: the screen is needed again
  // If the screen is already down for an earlier load, its entrance is not played again; the new
  // load starts behind it.
  if (!IsLoading()) {
    Get<Animator>()->Play("OpenLoading", kLoadingLayer);
    HoldPicture(kComesDown, Get<Canvas>()->order);
  }
  AsynchronousLoad::_instance->StartRoutine(&AsynchronousLoad::loadScene, scene);
}

// OpenLoading remains the state of this layer until CloseLoad plays CloseLoading, so renaming
// either clip state breaks this answer.
bool UIDatamManager::IsLoading() const {
  return Get<Animator>()->State(kLoadingLayer) == "OpenLoading";
}

// Runs as a routine because a tower battle's manager may appear later than its scene. Outside
// tower battles it goes through without waiting.
Routine UIDatamManager::CloseLoad() {
  Get<Animator>()->Play("CloseLoading", kLoadingLayer);
  if (LoadingScene::_instance) LoadingScene::_instance->LetIn();
  if (gameState == GameState::Gaming && GamingUI::_instance)
    GamingUI::_instance->Get<Animator>()->Play("ComesIn", kDisplayLayer);
  if (IsTowerBattle()) {
    // Remembered so that the wait can end when the player leaves: without it, a scene that goes
    // away before its manager appears would keep this loop running.
    const std::string scene = World::SceneName();
    if (DefenseTowerManager::_instance) co_await RealSeconds(0.3f);
    while (!DefenseTowerManager::_instance && World::SceneName() == scene)
      co_await RealSeconds(0.01f);
    // Also covers a change of scene during the 0.3 seconds above. Past this line the manager is
    // known to exist.
    if (World::SceneName() != scene) co_return;  // the next run has a loading screen of its own
    DefenseTowerManager::_instance->SetInitStrength();
  }
  CallLater(&UIDatamManager::TriggerActivty, 1);
}

// CloseLoad schedules this a second ahead for battles as well as the menu, so the scene is checked
// here, when the call arrives.
void UIDatamManager::TriggerActivty() {
  if (World::SceneName() == "MainUIScene")
    PlayerDataManage::_instance->TriggerActivityWindows(occasion::Chapter, occasion::kNoItem);
}

// ------------------------------------------------------------------------------ heroes, chests
const Sprite* UIDatamManager::GetRoleIcon(RoleType hero, int kind) const {
  // Heads have one picture for all ranks. A portrait of a hero at rank 0 is read from
  // UI/RoleIcon/2/ under his portrait name followed by 初级; what is no hero gets the machine
  // gunner's name.
  const std::string rank = kind == Portrait || kind == Bust ? RankSuffix(hero) : "";
  return Load<Sprite>(fmt::format("UI/RoleIcon/{}/{}{}", kind,
                                  PortraitName(hero, RoleType::Role_MachineGun), rank));
}

std::string UIDatamManager::PortraitName(RoleType hero, RoleType otherwise) {
  return KindOf(IsHero(hero) ? hero : otherwise).portrait;
}

// The words are parts of file names, not text to show, so they must not be translated. A hero
// without a saved record counts as unranked.
std::string UIDatamManager::RankSuffix(RoleType hero) {
  const RolesDataSave* saved = RolesDataManage::_instance->GetRoleDataByType(hero);
  return saved && saved->_role_rank > 0 ? "进阶" : "初级";
}

std::vector<const SceneObject*> UIDatamManager::GetRoleModel(RoleType hero) {
  return ActorCloth::PartsOf(hero, "Prefab/ChangeModel/");
}
// The number is not read; passing one merely selects this overload and with it the detailed
// models.
std::vector<const SceneObject*> UIDatamManager::GetRoleModel(RoleType hero, int) {
  return ActorCloth::PartsOf(hero, "Prefab/ChangeModelHD/");
}
const AnimatorGraph* UIDatamManager::GetRoleModelAnimatorControl(RoleType hero) {
  return Load<AnimatorGraph>(
      fmt::format("Prefab/ChangeModelHD/ChangeModelHDAnimal/{}", static_cast<int>(hero)));
}

const Sprite* UIDatamManager::GetSkillEqIcon(int piece) const {
  // A missing icon is logged and returned as null, so callers must be ready for none.
  const Sprite* icon = Load<Sprite>("UI/RoleSkillEqIcon/eq_" + std::to_string(piece));
  if (!icon) Error("UIDatamManager", "获取机能图标失败 错误ID: {}", piece);
  return icon;
}

const Sprite* UIDatamManager::GetSpriteByChestID(int chest) const {
  return Load<Sprite>(icons::Chest(chest));
}

std::string UIDatamManager::GetRoleName(RoleType hero) {
  return GetText("角色名", fmt::format("角色{}名称", static_cast<int>(hero)));
}
std::string UIDatamManager::GetWeaponName(RoleType hero, int level) {
  if (!IsHero(hero)) Error("UIDatamManager", "获取武器名出错");
  return GetText("武器名", fmt::format("{}{}名称", KindOf(hero).weapon, level));
}
std::string UIDatamManager::GetRoleOccupation(RoleType hero) {
  return GetText("职业", fmt::format("角色{}职业", static_cast<int>(hero)));
}

void UIDatamManager::PlayRoleUp(RoleType hero) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::士兵升级);
  const int call = Chance::Int(0, 3);
  if (IsHero(hero))
    EffectSoundManager::PlaySingleMusic(
        EffectSoundType(static_cast<int>(KindOf(hero).voice.calls) + call));
}

bool UIDatamManager::MapIsComplete(int stage) const {
  // With the GM's map unlock on, stages read as not completed, whatever the save says.
  if (GM::_instance && GM::_instance->_save_data._unlock_map) return false;
  return PlayerDataManage::_instance->_save_data._past_stage_list.Contains(stage);
}

// ------------------------------------------------------------------------------------ rewards
void UIDatamManager::GetRewardInter(const Reward& reward) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  Grant(reward);
}

// The reward is granted before the icon sets off, so the grant does not depend on the flight
// ending.
void UIDatamManager::RewardAnimMove(SceneObject* icon, const Reward& reward) {
  GetRewardInter(reward);
  FlyHome(reward, icon);
}

std::vector<DataStruct::DefenseStrengthData> UIDatamManager::RandomAttribute() {
  std::vector<DataStruct::DefenseStrengthData> cards;
  // The cards come back in this order. A kind without candidates is left out, so the result can
  // hold fewer than three cards, and Pick is not called on an empty list.
  for (int kind : {1, 2, 4}) {  // tower, heroes, machines
    std::vector<DataStruct::DefenseStrengthData> candidates;
    for (const auto& card :
         ReadDefenseRelateData::_instance->defenseStrengthDataClass.DefenseStrengthData)
      if (card.TypeStrength == kind) candidates.push_back(card);
    if (!candidates.empty()) cards.push_back(Chance::Pick(candidates));
  }
  return cards;
}

// -------------------------------------------------------------------------------------- tools
void UIDatamManager::AddTriggersListener(SceneObject* button, bool is_Light, bool is_destroy) {
  ToolControler::AddTriggersListener(button, is_Light, is_destroy, true);
}

bool UIDatamManager::IsFullScreen() { return ToolControler::IsFullScreen(); }

void UIDatamManager::SetUIPostion(SceneObject* object, int number) {
  // The sign turns round here: 40 units higher is passed on as -40.
  ToolControler::FullScreenMove(object, static_cast<float>(-number));
}

Color UIDatamManager::TurnColor(const std::string& html) { return ColorFrom(html); }

// Types: 0 is hours, minutes and seconds, 1 hours and minutes, 2 minutes and seconds, 3 puts the
// day in front. Larger units are dropped, not carried over: 90000 seconds, or 25 hours, read
// 01:00:00 as type 0. An unknown type is logged and written like 0.
std::string UIDatamManager::ToDate(double seconds, int type) {
  const int64_t all = std::max<int64_t>(static_cast<int64_t>(seconds), 0);
  // The day is counted from 1, as in a calendar: 90061 seconds as type 3 give 02,01:01:01.
  const int64_t s = all % 60, m = all / 60 % 60, h = all / 3600 % 24, day = all / 86400 + 1;
  switch (type) {
    case 1:
      return fmt::format("{:02}:{:02}", h, m);
    case 2:
      return fmt::format("{:02}:{:02}", m, s);
    case 3:
      return fmt::format("{:02},{:02}:{:02}:{:02}", day, h, m, s);
    case 0:
      break;
    default:
      Warn("UIDatamManager", "类型错误");
  }
  return fmt::format("{:02}:{:02}:{:02}", h, m, s);
}

// Counts full days from 0, unlike type 3 of ToDate: 90061 seconds give 01,01:01:01. Negative input
// is not raised to zero here, so pass zero or more.
std::string UIDatamManager::FormatDayTime(int seconds) {
  return fmt::format("{:02},{:02}:{:02}:{:02}", seconds / 86400, seconds / 3600 % 24,
                     seconds / 60 % 60, seconds % 60);
}
