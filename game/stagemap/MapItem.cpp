#include "game/stagemap/MapItem.h"

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "engine/time/Chance.h"
#include "engine/time/Tween.h"
#include "game/battle/Mode.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/effects/MaterialHelper.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleChooseControl.h"
#include "game/menus/popups/Notices.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapSurvivalModel.h"
#include "game/stagemap/UIBossItem.h"
#include "game/store/offers/LimitedGiftPackControl.h"

REGISTER(MapItem, Component)

namespace {
constexpr int kFirstWorthKeeping = 1012;

constexpr float kBossScale = 0.6f;
constexpr float kGuardScale[] = {1, .55f, .42f};  // zombie, elite, boss
constexpr vec3 kBesideBoss{-1.6f, 0, .2f};
constexpr float kOldBossFalls = 0.5f, kNewBossDrops = 1.6f;
constexpr float kBlendStep = 0.03f, kBlendWait = 0.016f, kBlendTurns = 0.7f;
constexpr float kGrows = 0.15f, kPutIn = 0.45f;  // seconds; a new tile drops into its gap
constexpr float kDrops = 16;                     // units

constexpr const char *kLampOn = "#FFE88A", *kLampOff = "#7B1100";
constexpr const char *kSignAhead = "#1D6478", *kSignCleared = "#3FA83C";

MapGeneration& Board() { return *MapGeneration::_instance; }
}  // namespace

// ------------------------------------------------------------------------------ setting it up
void MapItem::SetData(const StageStruct& stage, const MapPreferStruct& art, const StageMode& mode) {
  chpter_ID = stage.Chapter_ID;
  map_ID = stage.ID;
  map_BossPoint = stage.BOSS_Point;
  map_BossID = stage.BOSS_ID;
  Coordinate = stage.Coordinate;
  _type = stage.Type;
  Last_ID = stage.Last_ID;
  _line_id = stage._line_id;
  _index = stage.Index;
  scence_pattern = stage.scence_pattern;
  _this_MapPreferStruct = art;
  scale_ = object->Scale();
  is_supermap = IsSurvival(scence_pattern);
  is_passstage = ReadChapterData::_instance->GetDataByID(chpter_ID).Pass_Stage == map_ID;

  GetEffects();
  GetRoadSign();
  GetMapModel(mode);
  if (map_BossPoint > 0) temp_MapBoss_Down = GetMapBossModel(map_BossID);
  ReadState();
  GetHighestPoint();
  UpdataClickState();
}

void MapItem::UpdateMapState() {
  ReadState();
  WriteRoadSign();
  MapTwinkle(true);
}

void MapItem::ReadState() {
  is_Unlock = Player()._unlock_stage_list.Contains(Coordinate);
  is_clearance = Player()._complete_stage_list.Contains(Coordinate);
  if (temp_MapBoss_Down) temp_MapBoss_Down->object->Show(!is_clearance);
  UpdataMapState(is_Unlock, is_clearance, is_supermap);
  if (is_Unlock && !is_clearance && !is_supermap) PostGuard();
  MapTwinkle(false);
}

// Whatever the tile's own scale and turn, things stand on it as they do on a plain one.
SceneObject* MapItem::Attach(const SceneObject* source, float height, float turn) {
  SceneObject* copy = World::Instantiate(source, object);
  copy->SetLocalPosition({0, height, 0});
  copy->SetEuler({0, turn, 0});
  copy->SetScale(Board().public_map_scale / scale_);
  return copy;
}

void MapItem::GetEffects() {
  const MapGeneration& board = Board();
  temp_MapClickEffect = Attach(board.click_effect, 0.1f);
  temp_MapSurroundEffect = Attach(board.surround_effect, -0.7f);
  temp_MiningEffect = Attach(board.mining_effect, 0);
  temp_Mining_Eq_Effect = Attach(board.mining_guangzhu_effect, -1);
  temp_Mining_Gift_Effect = Attach(board.mining_guangzhu_effect_gift, -1);
  temp_MapClickEffect->Show(false);
  temp_MiningEffect->Show(false);
}

// Whoever comes first into the street; beside a boss stands the next one.
void MapItem::PostGuard() {
  const auto& street = ReadStageStaticData::_instance->GetDataByID(map_ID);
  const List<int> bosses = map_BossPoint > 0 ? street._boss_list.front() : List<int>();
  const bool elitesFirst = !street._time_list.empty() && street._time_list[0]._elite_number > 0;
  const int id = map_BossPoint > 0
                     ? (bosses.Count() > 1 ? bosses[1] : 0)
                     : (elitesFirst ? street._elite_list : street._monster_list)[0][0];
  SceneObject* guard = temp_MapSurroundEffect->Child("Guard");
  guard->Show(id > 0);
  if (id <= 0) return;
  const auto& row = ReadMonsterTable::_Instance->GetDataByID(id);
  const SceneObject* enemy = LoadTemplate(row.Template());
  if (!enemy) return;
  Figure& figure = *guard->Below<Figure>();
  figure.model = enemy->Below<Figure>()->model;
  figure.Redress();
  figure.object->SetScale(kGuardScale[static_cast<int>(row.Type) - 1]);
  if (map_BossPoint > 0) figure.object->SetLocalPosition(kBesideBoss);
}

void MapItem::GetRoadSign() {
  const MapGeneration& board = Board();
  Ref<SceneObject> sign = board.streetsign;
  if (scence_pattern == DataStruct::PlayType::ESCAPE) sign = board.escape_streetsign;
  if (map_BossPoint > 0)
    sign = _line_id.empty() ? board.boss_one_streetsign : board.boss_three_streetsign;
  temp_MapProp_RoadSign = Attach(sign, 0);
}

// A boss's sign has a lamp for each of its stages, lit when that is passed.
void MapItem::WriteRoadSign() {
  if (map_BossPoint <= 0) {
    SceneObject* board = temp_MapProp_RoadSign->Child("NumberBoard_01");
    board->Below<WorldText>(true)->text = std::to_string(_road_index);
    board->Get<Figure>()->dye = ColorFrom(is_clearance ? kSignCleared : kSignAhead);
    return;
  }
  const int passed = _line_id.empty() ? 0 : _road_index - 1;
  for (int lamp = 1; lamp < temp_MapProp_RoadSign->ChildCount(); lamp++)
    temp_MapProp_RoadSign->Child(lamp)->Get<Figure>()->dye =
        ColorFrom(is_clearance || lamp <= passed ? kLampOn : kLampOff);
}

void MapItem::GetMapModel(const StageMode& mode) {
  if (is_supermap) return;
  const MapPreferStruct& art = _this_MapPreferStruct;
  temp_MapProp_UP = GetProp(mode._is_up_public ? Board().mapprop_Up : art._up, mode._up_mode);
  if (map_BossPoint > 0) return;
  temp_MapProp_Down =
      GetProp(mode._is_down_public ? Board().mapprop_Down : art._down, mode._down_mode);
  if (art._Obj.empty()) return;
  Figure& ground = *Get<Figure>();
  ground.model = art._Obj[ArrayCrossover(mode._type_index, static_cast<int>(art._Obj.size()))];
  ground.Redress();
}

Figure* MapItem::GetProp(const std::vector<std::string>& models, int index) {
  if (models.empty()) return nullptr;
  Figure* prop = Attach(Board().map_prop, 0, 180)->Get<Figure>();
  prop->model = models[ArrayCrossover(index, static_cast<int>(models.size()))];
  return prop;
}

// A saved choice may come from a time when the list was longer.
int MapItem::ArrayCrossover(int index, int count) {
  if (index >= 0 && index < count) return index;
  Error("MapItem", "随机地图数据错误");
  return Chance::Int(0, count);
}

UIBossItem* MapItem::GetMapBossModel(int boss) {
  const int key = ReadMonsterTable::_Instance->GetDataByID(boss).Key;
  const SceneObject* source = LoadTemplate("UIPrefab/Boss/Boss_" + std::to_string(key));
  if (!source) {
    Error("MapItem", "boss {} has no figure for the map", boss);
    return nullptr;
  }
  SceneObject* figure = Attach(source, 0, 180);
  figure->SetScale(kBossScale);
  UIBossItem* item = figure->Get<UIBossItem>();
  item->ModifyMapMaterial(boss, is_passstage);
  item->map_obj = object;
  return item;
}

void MapItem::GetHighestPoint() const {
  if (!is_Unlock) return;
  std::optional<StagePoint>& highest = Board().Coordinate_Highest;
  if (!highest || highest->_stage_y < Coordinate._stage_y) highest = Coordinate;
  if (!is_clearance) Board().Coordinate_Incomplete.push_back(Coordinate);
}

void MapItem::SurperMapCoinDisplay() {
  if (!is_supermap) return;
  SurviveStageDataManage& survival = *SurviveStageDataManage::_instance;
  const int chapter = SurvivalChapterOf(scence_pattern);
  object->Child(0)->Child(0)->Show(survival.IsOpenQuick(chapter) &&
                                   survival.GetDataByChapter(chapter)._play_time > 0);
}

// ------------------------------------------------------------------------------------ its look
std::vector<Figure*> MapItem::Painted() const {
  std::vector<Figure*> figures{Get<Figure>(), temp_MapProp_UP.get(), temp_MapProp_Down.get()};
  std::erase(figures, nullptr);
  return figures;
}

void MapItem::UpdataMapState(bool unlocked, bool cleared, bool survival) {
  const MapPreferStruct& art = _this_MapPreferStruct;
  const float gray = (unlocked && cleared) || survival ? 0 : 1;
  const Color plastic = ColorFrom(unlocked ? art.unlock_str : art.lock_str);
  for (Figure* figure : Painted()) {
    MaterialHelper::GUPInstanceSetFloats({{"_Gray", gray}, {"_Sketch", 0}}, *figure);
    MaterialHelper::GUPInstanceSetColor("_GrayColor", plastic, *figure);
  }
  if (!is_mapboss_color || !temp_MapBoss_Down) return;
  temp_MapBoss_Down->SetMaterial(UIBossItem::Gray, gray);
  temp_MapBoss_Down->SetMaterial(UIBossItem::Sketch, 0);
  temp_MapBoss_Down->SetMaterialColor(art.lock_str, UIBossItem::Gray);
}

// Its rim glows where one can fight.
void MapItem::MapTwinkle(bool off) {
  const bool isClosed = is_supermap && !MapSurvivalModel::IsOpen(SurvivalChapterOf(scence_pattern));
  temp_MapSurroundEffect->Show(!off && is_Unlock && !is_clearance && !isClosed);
}

// ----------------------------------------------------------------------------------------- tap
void MapItem::Click() {
  ClickAnimal();
  if (!NewLimitedGiftPackControl::_instance->hasComeUp)  // one between two battles is enough
    Player().TriggerActivityWindows(occasion::PlayerLevel, occasion::kNoItem);
  OfferCloudBackup();
  if (map_ID == kFirstStage) Teach(Moment::FirstTileTapped);
  const bool mayBeChosen = !is_cliking && is_Unlock && is_click_mappalne;  // a lesson may lock it
  if (map_ID == kSecondStage) Teach(Moment::SecondTileTapped);
  if (!mayBeChosen) return;
  if (is_supermap) Teach(Moment::SurvivalTileChosen);
  if (map_BossPoint > 0) Teach(Moment::BossTileChosen);
  Select();
}

void MapItem::ClickAnimal() {
  Sequence().Append(ScaleTo(object, scale_ + 1.f, 0.15f)).Append(ScaleTo(object, scale_, 0.1f));
}

// Once, when there is something worth keeping.
void MapItem::OfferCloudBackup() const {
  const List<int> earlySurvivals{10001, 10002, 10011};
  if (map_ID < kFirstWorthKeeping || earlySurvivals.Contains(map_ID)) return;
  if (!ICloudPop::_instence || !Settings::Text("ICloudTips").empty()) return;
  Settings::Set("ICloudTips", "1");
  const List<std::string> withCloud{"Toutiao", "_default_", "Taptap", "Hykb",
                                    "mj",      "kuaishou",  "mirelo"};
  if (!SdkHolder::IsChiese() || withCloud.Contains(SdkId::Channel))
    ICloudPop::_instence->OpenLayer_New_QRW(ICloudPop::CloudBackup);
}

void MapItem::Select() {
  MapItem* last = ChosenStage()._select_obj ? ChosenStage()._select_obj->Get<MapItem>() : nullptr;
  if (last) last->Mark(false);
  temp_same = last && last->is_Unlock == is_Unlock && last->is_clearance == is_clearance &&
              last->is_supermap == is_supermap;
  Mark(true);
  ClickData();
  MapControl::_instance->ToMove(static_cast<float>(Coordinate._stage_y), false);
  MapControl::_instance->UpdateBeginGamePlane();
  ChosenStage().is_click = true;
}

void MapItem::Mark(bool chosen) {
  is_cliking = chosen;
  temp_MapClickEffect->Show(chosen);
  MapTwinkle(false);
}

void MapItem::ClickData() {
  SelectMapData& chosen = ChosenStage();
  chosen.Coordinate = Coordinate;
  chosen._select_obj = object;
  chosen._chapter_id = chpter_ID;
  chosen._id = map_ID;
  chosen._road_index = _road_index;
  chosen._boss_point = map_BossPoint;
  chosen._boss_id = map_BossID;
  chosen._type = _type;
  chosen._index = _index;
  chosen.scence_pattern = scence_pattern;
  chosen._is_mining = is_clearance;
  chosen._is_supermap = is_supermap;
  chosen._last_same = temp_same;
  chosen.is_init = true;
  UIDatamManager::_instance->Now_Location_Coordinate = {Coordinate._stage_x, Coordinate._stage_y};
  if (!is_supermap && RoleChooseControl::_instance) RoleChooseControl::_instance->UpModelData();
}

void MapItem::UpdataClickState() { is_click_mappalne = MapControl::_instance->is_click_mappalne; }

// -------------------------------------------------------------------------------- newly opened
void MapItem::MapExcessiveAnimtion() {
  object->Show(true);
  if (!object->IsVisible()) return;  // a screen covers the board: nobody watches
  temp_MapClickEffect->Show(false);
  UpdataMapState(false, false, is_supermap);
  MapTwinkle(true);
  object->SetScale(0);
  ScaleTo(object, scale_, kGrows);
  const vec3 gap = object->LocalPosition();
  object->SetLocalPosition(gap + kUp * kDrops);
  MoveYTo(object, gap.y, kPutIn).Ease(OutBounce);
  StartRoutine(&MapItem::Excessive);
}

// The plastic takes on its colours, then settles into what an open tile looks like.
Routine MapItem::Excessive() {
  for (float t = 0; t < kBlendTurns; t += kBlendStep) {
    Blend(t);
    co_await Seconds(kBlendWait);
  }
  UpdataMapState(is_Unlock, is_clearance, is_supermap);
  for (float t = 1; t > 0; t -= kBlendStep) {
    Blend(t);
    co_await Seconds(kBlendWait);
  }
  Blend(0);
  Mark(is_cliking);
}

void MapItem::Blend(float transition) {
  for (Figure* figure : Painted()) figure->OwnMaterial().SetFloat("_Transition", transition);
  if (temp_MapBoss_Down) temp_MapBoss_Down->SetMaterialAnim(transition);
}

// ------------------------------------------------------------------------------ a beaten boss
void MapItem::BossReplaceAnimal() {
  GetOldBossMode(is_clearance ? map_ID : Last_ID);
  CallLater(&MapItem::BossDieAnimal, kOldBossFalls);
  if (!is_clearance) CallLater(&MapItem::BossDropAnimal, kNewBossDrops);
}

void MapItem::GetOldBossMode(int stage) {
  if (temp_MapBoss_Down) temp_MapBoss_Down->object->Show(false);
  if (const StageStruct* beaten = Board().GetMapData(stage))
    temp_OldBoss = GetMapBossModel(beaten->BOSS_ID);
}

void MapItem::BossDieAnimal() {
  if (temp_OldBoss) temp_OldBoss->StartRoutine(&UIBossItem::BossDieAnimal);
}

void MapItem::BossDropAnimal() {
  if (!temp_MapBoss_Down) return;
  temp_MapBoss_Down->object->Show(true);
  temp_MapBoss_Down->BossDropAnimal();
}
