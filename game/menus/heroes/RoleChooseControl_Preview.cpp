// The upper half of the squad screen: which stage it is, and who waits there.
#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleChooseControl.h"
#include "game/menus/heroes/UIMonsterManager.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/NewFightButton.h"

namespace {

constexpr Color kTitleGold{1, 0.92156863f, 0.38039216f, 1}, kTitleRed{1, 0.62f, 0.47f, 1};
constexpr float kTitleHeight = 258, kBadgeX = -25;

constexpr float kCentred[] = {180, 150, 100, 50, 0};  // the anchor's x for one to five monsters
constexpr float kFallsFrom = 1000, kStands = 380, kGives = 370;  // its heights
constexpr float kApart = 90, kFeet = -85;
constexpr float kSquashed = 180;  // who is pressed down that far would be flat

// Bosses who hold a tile one after the other are known by name.
bool IsBossLine() {
  const SceneObject* tile = ChosenStage()._select_obj;
  return tile && tile->Get<MapItem>()->_line_id.size() > 1;
}

}  // namespace

// ------------------------------------------------------------------------------------ the title
std::string RoleChooseControl::GetLuoMaStr(int _index) {
  constexpr const char* kFromTen[] = {"X",   "XI",   "XII",   "XIII", "XIV", "XV",
                                      "XVI", "XVII", "XVIII", "XIX",  "XX"};
  return _index >= 10 && _index <= 20 ? kFromTen[_index - 10] : "";
}

void RoleChooseControl::UpRoleChooseTitle() {
  const auto write = [this](const std::string& title, float size, Color color, vec2 place) {
    top_tip_1->SetText(title);
    top_tip_1->fontSize = size;
    top_tip_1->color = color;
    top_tip_1->object->SetLocalPosition(vec3(place, 0));
  };
  const SelectMapData& chosen = ChosenStage();
  const int chapter = chosen._chapter_id - kFirstChapter;
  const bool ordinary = chosen._boss_point <= 0;
  const bool badged = ordinary && chapter >= 0 && chapter < std::ssize(_alb_list);
  const std::string road = fmt::format("-{}", chosen._road_index);
  const std::string& name = ReadStageStaticData::_instance->GetDataByID(chosen._id).Name;
  alaibo_tip->object->Show(badged && name.empty());
  if (!name.empty()) {
    write(GetText("StageName", name), 45, kTitleRed, {0, kTitleHeight});
  } else if (badged) {
    alaibo_tip->sprite = _alb_list[chapter];
    alaibo_tip->object->SetLocalPosition({kBadgeX, alaibo_tip->object->LocalPosition().y, 0});
    write(road, 62, kTitleGold, {});  // "1" and "-4" are read as one
    top_tip_1->object->SetLocalPosition({kBadgeX + top_tip_1->PreferredWidth() / 2, 263, 0});
  } else if (ordinary) {
    write(GetLuoMaStr(chapter + 1) + road, 50, kTitleGold, {0, kTitleHeight});
  } else if (IsBossLine()) {
    const int boss = ReadMonsterTable::_Instance->GetDataByID(chosen._boss_id).Key;
    write(GetText("BossDescription", fmt::format("BossDescription{}", boss)), 45, kTitleGold,
          {0, kTitleHeight});
  } else {
    write(GetText("BossDescription", "BossDescription"), 50, kTitleRed, {0, 265});
  }
}

// --------------------------------------------------------------------------------- the monsters
void RoleChooseControl::UpModelData() {
  UIMonsterManager::_instance->InitMonsterObj(ChosenStage()._id);
}

void RoleChooseControl::UpGuaiWuModel() {
  const std::vector<Ref<SceneObject>>& _guawu_list = UIMonsterManager::_instance->ShowList();
  const int count = static_cast<int>(std::min(_guawu_list.size(), std::size(kCentred)));
  if (count > 0) model_root->SetLocalPosition({kCentred[count - 1], kStands, 0});
  for (int i = 0; i < count; i++) {
    SceneObject* model = _guawu_list[i];
    model->SetParent(model_root, false);
    model->SetScale(model->Scale().x);
    model->SetLocalEuler({30, 180, 0});
    model->SetLocalPosition({kApart * static_cast<float>(i - 2), kFeet, -200});
  }
  GuaiWuDrop();
}

void RoleChooseControl::GuaiWuDrop() {
  drop_.Complete();  // opened again in a hurry: what it shakes is back at its place first
  LiftMonsters(kFallsFrom);
  const auto move = [this](float from, float to, float seconds) {
    return CountTo(this, from, to, seconds, [this](float height) { LiftMonsters(height); });
  };
  Sequence drop;
  drop.Append(move(kFallsFrom, kStands, 0.5f).Ease(InOutBack))
      .Append(move(kStands, kGives, 0.2f))
      .Append(move(kGives, kStands, 0.2f));
  for (SceneObject* shaken : std::initializer_list<SceneObject*>{
           alaibo_tip->object, top_tip_1->object, platform.get(), close_button->object})
    drop.Insert(0.7f, Punch(shaken, {0, 15, 0}, 0.5f));
  drop_ = drop;
  CancelCalls(&RoleChooseControl::BossDropBegin);
  CancelCalls(&RoleChooseControl::BossDropEnd);
  CallLater(&RoleChooseControl::BossDropBegin, 0.5f);
  CallLater(&RoleChooseControl::BossDropEnd, 1.1f);
}

// Their fall goes on below the platform's top: there it squashes them instead of hiding them.
void RoleChooseControl::LiftMonsters(float height) {
  model_root->SetLocalPosition({model_root->LocalPosition().x, height, 0});
  const float pressed = std::max(kStands - height, 0.f);
  for (SceneObject* model : model_root->Children()) {
    const float size = model->Scale().x;
    model->SetScale({size, size * (1 - pressed / kSquashed), size});
    const vec3 place = model->LocalPosition();
    model->SetLocalPosition({place.x, kFeet + pressed, place.z});
  }
}

void RoleChooseControl::BossDropBegin() { UIMonsterManager::_instance->PlayBosses("Drop"); }
void RoleChooseControl::BossDropEnd() { UIMonsterManager::_instance->PlayBosses("Idle"); }

// ------------------------------------------------------------------------------------ the stars
void RoleChooseControl::DifficultyAnimtion() {
  StopRoutine(&RoleChooseControl::ShowStars);
  StartRoutine(&RoleChooseControl::ShowStars);
}

Routine RoleChooseControl::ShowStars() {
  const int rated = Rate();
  const int difficulty =
      _selected_role_list.empty() ? static_cast<int>(difficulty_list.size()) : rated;
  while (_last_difficulty != difficulty) {
    if (_last_difficulty < difficulty)
      difficulty_list[_last_difficulty++]->Play("Open_Start");
    else
      difficulty_list[--_last_difficulty]->Play("Close_Start");
    co_await Seconds(0.04f);
  }
  const int bonus = NewFightButton::Bonus(difficulty);
  difficulty_reward_tip->SetText(bonus > 0 ? fmt::format("{} +{}%", GetText("UI", "Reward"), bonus)
                                           : "");
}
