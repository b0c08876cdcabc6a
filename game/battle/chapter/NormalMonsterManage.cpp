#include "game/battle/chapter/NormalMonsterManage.h"

#include <algorithm>
#include <span>
#include <utility>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/battle/hud/GameProgress.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/menus/popups/ShieldPop.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(NormalMonsterManage, MonsterManage)

namespace {

constexpr float kBetweenWaves = 10;    // seconds
constexpr float kNearbyChance = .1f;   // that one comes out close by
constexpr int kRun = 1, kSprint = 2;   // paces of zombies
constexpr int kStageOfTheDoor = 1201;  // always introduces the zombie who carries one
constexpr int kLastOnes = 10, kFew = 50;

std::vector<int> AllOf(const std::vector<List<int>>& waves) {
  std::vector<int> ids;
  for (const List<int>& wave : waves) ids.insert(ids.end(), wave.begin(), wave.end());
  return ids;
}

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void NormalMonsterManage::InitMonsterData(int stageId) {
  _stage_data = ReadStageStaticData::_instance->GetDataByID(stageId);
  _stage_id = _stage_data.ID;
  AddNormalMonster();
  AddEliteMonster();
  AddBOSSMonster();

  _wave = 0;
  _max_wave = _stage_data._time_list.Count();
  TakeWave();
  for (const auto& wave : _stage_data._time_list)
    _all_create_number +=
        static_cast<float>(wave._normal_number + wave._elite_number + wave._boss_number);
  _create_number = 0;
  ShowWaves();
  UpdateNumberText();

  if (IsTutorialDone()) StarGame();
  if (_stage_id == kStageOfTheDoor) CallLater(&NormalMonsterManage::ShowLayer, 1);
}

void NormalMonsterManage::ShowWaves() const {
  if (GamingUI::_instance) GamingUI::_instance->InitGameUI();
  if (!GameProgress::_instance) return;
  std::vector<GameProgressStruct> waves;
  int bosses = 0;
  for (const auto& wave : _stage_data._time_list) {
    const int enemies = wave._normal_number + wave._elite_number + wave._boss_number;
    const float share = enemies > 0 ? static_cast<float>(enemies) / _all_create_number : 0;
    waves.push_back({.proportion = share, .boss_id = std::max(wave._boss_number, 0)});
    if (wave._boss_number <= 0 || _b_monster.empty()) continue;
    waves.back().face = ReadMonsterTable::_Instance->GetDataByID(IdOf(BossInTurn(bosses))).Key;
    bosses += wave._boss_number;
  }
  GameProgress::_instance->SetData(waves);
}

void NormalMonsterManage::AddNormalMonster() {
  AddTemplates(AllOf(_stage_data._monster_list), "Prefab/Monster/Monster_", _n_monster);
  for (const SceneObject* kind : _n_monster) {
    const auto zombie = kind->Get<CommonMonsterBase>();
    if (zombie && !zombie->_card.empty())
      _show_monster_id.push_back(ReadMonsterTable::_Instance->GetDataByID(IdOf(kind)).Key);
  }
  if (!_show_monster_id.empty()) CallLater(&NormalMonsterManage::ShowMonsterTip, 1);
}

void NormalMonsterManage::AddEliteMonster() {
  AddTemplates(AllOf(_stage_data._elite_list), "Prefab/Monster/Elite/Elite_", _e_monster);
}
// Any of them may come first, but whoever stands on the stage's card comes.
void NormalMonsterManage::AddBOSSMonster() {
  AddTemplates(AllOf(_stage_data._boss_list), "Prefab/Monster/Boss/Boss_", _b_monster);
  for (std::span rest(_b_monster); !rest.empty(); rest = rest.subspan(1))
    std::swap(rest[0], Chance::Pick(rest));
}

void NormalMonsterManage::TakeWave() {
  _create_n_monster.clear();
  _create_cd_time = _stage_data.Create_Time;
  const auto wave = _wave < _max_wave ? _stage_data._time_list[_wave] : DataStruct::StageTime{};
  _n_number = wave._normal_number;
  _e_number = wave._elite_number;
  _b_number = wave._boss_number;
  _down_number = wave._down_number;
  if (_wave < std::ssize(_stage_data._monster_list))
    for (int id : _stage_data._monster_list[_wave])
      for (SceneObject* zombie : _n_monster)
        if (IdOf(zombie) == id) _create_n_monster.push_back(zombie);
  const bool lacksKinds = (_n_number > 0 && _create_n_monster.empty()) ||
                          (_e_number > 0 && _e_monster.empty()) ||
                          (_b_number > 0 && _b_monster.empty());
  if (lacksKinds)
    Error("NormalMonsterManage", "stage {}: wave {} counts enemies but names none", _stage_id,
          _wave + 1);
}

// The first battles begin when the tutorial says so.
bool NormalMonsterManage::IsTutorialDone() const {
  const NavalGuideControler* guide = NavalGuideControler::_instence;
  if (!guide || guide->IsNeedSatrtGame()) return true;
  return NavalGuideControler::IsLevelOneGuide() && guide->GuideStep == NavalGuideControler::Moved;
}

void NormalMonsterManage::ShowLayer() {
  if (ShieldPop::_instence) ShieldPop::_instence->ShowThisLayer();
}

void NormalMonsterManage::ShowMonsterTip() {
  if (!ShieldPop::_instence) return;
  for (int model : _show_monster_id) ShieldPop::_instence->ShowThisLayer(model);
}

// ----------------------------------------------------------------------------------- the waves
void NormalMonsterManage::StarGame() {
  if (!is_create_over && !IsRoutineRunning(&NormalMonsterManage::CreateMonster))
    StartRoutine(&NormalMonsterManage::CreateMonster);
}

Routine NormalMonsterManage::CreateMonster() {
  while (!is_create_over) {
    co_await Seconds(_create_cd_time);
    UpdateCreatePoint();
    if (!MayCome()) continue;
    CreateOneOfEach();
    if (_n_number + _e_number + _b_number <= 0) {
      _wave++;
      if (_wave >= _max_wave) {
        is_create_over = true;
        StartRoutine(&NormalMonsterManage::IsGameOver);
        co_return;
      }
      TakeWave();
      co_await Seconds(kBetweenWaves);
    }
    if (_monster_life_number >= _monster_max_number) HurryAll(kRun);
  }
}

void NormalMonsterManage::CreateNormalMonster() {
  _n_number--;
  Create(_create_n_monster, AnyPlace(kNearbyChance));
}

void NormalMonsterManage::CreateEliteMonster() {
  _e_number--;
  Create(_e_monster, FarPlace());
}

const Ref<SceneObject>& NormalMonsterManage::BossInTurn(int number) const {
  return _b_monster[static_cast<size_t>(number) % _b_monster.size()];
}

void NormalMonsterManage::CreateBossMonster() {
  _b_number--;
  const Templates next = _b_monster.empty() ? Templates() : Templates{BossInTurn(_bosses_sent++)};
  if (Create(next, FarPlace()) && GameProgress::_instance)
    GameProgress::_instance->InitChallengeModelBossCaution();
}

// What cannot come counts as created, so that the street still ends.
SceneObject* NormalMonsterManage::Create(const Templates& kinds, std::optional<vec3> place) {
  _create_number++;
  if (GameProgress::_instance)
    GameProgress::_instance->UpdataPublicProgress(_create_number / _all_create_number);
  SceneObject* enemy = SendAny(kinds, place);
  if (!enemy) UpdateNumberText();
  return enemy;
}

void NormalMonsterManage::CreateJumpMonster() {
  if (_jump_point_start && !_jump_point_end.empty())
    SendLeaping(_jump_point_start->Position(), Chance::Pick(_jump_point_end)->Position());
}

// ------------------------------------------------------------------------------------- the end
void NormalMonsterManage::MonsterDeath() {
  MonsterManage::MonsterDeath();
  UpdateNumberText();
}

Routine NormalMonsterManage::IsGameOver() {
  while (!is_game_over) {
    if (_monster_life_number <= 0) {
      Debug("NormalMonsterManage", "GameOver Victory");
      is_game_over = true;
      GameVictory();
    }
    const int left = _monster_parent ? _monster_parent->ChildCount() : 0;  // bodies too
    if (left <= kLastOnes)
      PointAtAll();
    else if (left <= kFew)
      HurryAll(kSprint);
    co_await Seconds(1);
  }
}

void NormalMonsterManage::HurryAll(int pace) {
  if (!_monster_parent) return;
  for (SceneObject* enemy : _monster_parent->Children())
    if (enemy->HasTag("Monster")) enemy->Get<CommonMonsterBase>()->ChangeRunState(pace);
}

void NormalMonsterManage::GameVictory() {
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->SetData(GameSettlementState::Victory,
                                         PublicSettlement::InSlowMotion);
}
