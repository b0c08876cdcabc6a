#include "game/menus/heroes/UIMonsterManager.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Controls.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"
#include "engine/ui/Joystick.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/menus/UIDatamManager.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/MonsterBase.h"
#include "game/services/SdkHolder.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/UIBossItem.h"

REGISTER(UIMonsterManager, Component)

namespace {

constexpr Key kRebuildKey{'u'};  // for developers
constexpr vec3 kOutOfSight{10000};
constexpr float kZombieScale = 35, kEliteScale = 30, kBossScale = 25;
constexpr size_t kPlaces = 5;  // on the squad screen's platform

const auto& RowOf(int id) { return ReadMonsterTable::_Instance->GetDataByID(id); }

std::vector<int> DistinctIds(const std::vector<List<int>>& waves) {
  std::vector<int> ids;
  for (const List<int>& wave : waves)
    for (int id : wave)
      if (id != 0 && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
  return ids;
}

std::vector<int> FirstWave(const std::vector<List<int>>& waves) {
  std::vector<int> ids = waves.empty() ? std::vector<int>() : waves.front().Items();
  std::erase(ids, 0);
  return ids;
}

Material Lit(const Material& plain, float brightness) {
  Material look = plain;
  look.SetColor("_LightCol", {1, 1, 1, 1});
  look.SetFloat("_Saturation", 1);
  look.SetFloat("_Brightness", brightness);
  look.SetFloat("_Contrast", 1.05f);
  return look;
}

// On its own tile a boss wears the skin of its figure there.
Material BossLook() {
  const SelectMapData& chosen = ChosenStage();
  const MapItem* tile = chosen._select_obj ? chosen._select_obj->Get<MapItem>() : nullptr;
  const UIBossItem* figure = tile ? tile->temp_MapBoss_Down.get() : nullptr;
  if (chosen._boss_point <= 0 || !figure)
    return Lit(*MapGeneration::_instance->boss_material, 1.5f);
  Material look = *figure->GetBossMaterial();
  look.SetFloat("_Transition", 1);  // in full colour, though the tile may be getting its own still
  return look;
}

// Whatever a battle would have it do, it stands and breathes.
void PutOnShow(SceneObject& model, int id, const Material& look) {
  Figure& figure = *model.Below<Figure>();
  figure.SetMaterial(&look);
  if (MonsterBase* large = model.Get<MonsterBase>()) {
    large->SetUIState(id, figure.Shown());
    model.SetScale(model.Scale() * large->_size_on_show);
  }
  CommonMonsterBase* zombie = model.Get<CommonMonsterBase>();
  if (zombie) {
    zombie->_monster_id = id;
    zombie->SetUIState();
  }
  if (RowOf(id).Type == DataStruct::MonsterType::Normal) return;

  if (zombie) {  // a boss who hunts as zombies do would take their size and their clips
    zombie->Enable(false);
    World::Destroy(model.Get<ClipPlayer>());
  }
  Animator* animator = model.Below<Animator>();
  if (!animator) animator = model.Add<Animator>();
  animator->SetGraph(Load<AnimatorGraph>("Animator/MonsterOnShow"));
  if (const MonsterBase* enemy = model.Get<MonsterBase>()) enemy->_blood_obj->Show(false);
}

}  // namespace

void UIMonsterManager::Update() {
  if (ui::IsKeyPressed(kRebuildKey) && SdkHolder::IsOpenGM()) InitMonsterObj(kFirstStage);
}

void UIMonsterManager::Clear() {
  for (SceneObject* model : ShowList()) World::Destroy(model);
  _show_list.clear();
  bosses_.clear();
}

const std::vector<Ref<SceneObject>>& UIMonsterManager::ShowList() {
  std::erase_if(_show_list, [](const Ref<SceneObject>& model) { return !model; });
  return _show_list;
}

void UIMonsterManager::InitMonsterObj(int level_id) {
  Clear();
  if (!MapGeneration::_instance) return;  // no menu, nobody to show them
  const auto& stage = ReadStageStaticData::_instance->GetDataByID(level_id);
  const Material bossLook = BossLook();
  const Material eliteLook = Lit(*MapGeneration::_instance->jingying_material, 2);
  const Material zombieLook = Lit(*zombie_material, 2.5f);
  // Twins, a pack, a street only of runners: a special one shows as many of a kind as there is
  // room.
  const bool isSpecial = !stage.Name.empty();
  const auto shown = isSpecial ? FirstWave : DistinctIds;
  for (int id : shown(stage._boss_list)) bosses_.push_back(Add(id, kBossScale, bossLook));
  for (int id : shown(stage._elite_list)) Add(id, kEliteScale, eliteLook);
  std::vector<int> zombies = shown(stage._monster_list);
  std::ranges::sort(zombies, std::greater());
  for (int id : zombies) Add(id, kZombieScale, zombieLook);
  for (size_t i = 0; isSpecial && !zombies.empty() && _show_list.size() < kPlaces; i++)
    Add(zombies[i % zombies.size()], kZombieScale, zombieLook);
}

SceneObject* UIMonsterManager::Add(int id, float scale, const Material& look) {
  const SceneObject* source = LoadTemplate(RowOf(id).Template());
  if (!source) {
    Error("UIMonsterManager", "monster {} has no template", id);
    return nullptr;
  }
  SceneObject* model = World::Instantiate(source, kOutOfSight);
  model->name = std::to_string(id);
  model->SetScale(scale);
  PutOnShow(*model, id, look);
  _show_list.push_back(model);
  return model;
}

void UIMonsterManager::PlayBosses(const char* state) {
  for (const Ref<SceneObject>& boss : bosses_)
    if (boss) boss->Below<Animator>(true)->Play(state);
}
