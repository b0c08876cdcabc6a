#include "game/stagemap/ChapterControl.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadChapterData.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIDatamManager.h"
#include "game/menus/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/ChapterItem.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"

REGISTER(ChapterControl, Component)

namespace {
constexpr int kLastEasyStage = 11331, kFirstHardChapter = 1015;
constexpr float kCardHeight = 273;

void PlaySound(int sound) { EffectSoundManager::PlaySingleMusic(EffectSoundType(sound)); }
void GuideStep(int step) {
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(step);
}
int TypeShown() { return PlayerDataManage::_instance->_save_data.IsHard != 0 ? 1 : 0; }
}  // namespace

std::string ChapterControl::NameOf(int chapter) {
  return GetText("章节名", "章节" + std::to_string(chapter) + "名称");
}

void ChapterControl::Started() {
  boardView_ = Camera::Main()->fieldOfView;
  DisplayChapterButton();
  IsDisplayRed();
  ReadTextConfig::languageChanged.Add(this, [this] {
    ChangeChapterText();
    for (const Ref<ChapterItem>& card : chapter_obj_list) card->SetData(card->chapter_ID);
  });
}

// ----------------------------------------------------------------------------- the map's button
// It appears once the first gift can be taken.
void ChapterControl::DisplayChapterButton() {
  const ChapterData* first = ChapterDataManager::_instance->GetChapterDataByID(1001);
  const int gifts = ReadChapterData::_instance->GetDataByID(1001)._reward_list.Count();
  const bool shown = first && first->_pass_number * gifts >= first->_all_number;
  openchapter_button->Show(shown);
  if (!shown) return;
  ToolControler::AddTriggersListener(openchapter_button, true, false, true);
  GuideStep(80);
}

int ChapterControl::GetUncollectedNumber() const {
  const ChapterDataManager& chapters = *ChapterDataManager::_instance;
  int waiting = 0;
  for (const ChapterData& chapter : chapters._chapter_data_list) {
    const int gifts = ReadChapterData::_instance->GetDataByID(chapter._id)._reward_list.Count();
    for (int i = 1; i <= gifts; i++)
      waiting += chapter._pass_number * gifts >= i * chapter._all_number &&
                 !chapters.GetChapterRewardByID(chapter._id).Contains(i);
  }
  return waiting;
}

void ChapterControl::IsDisplayRed() { red_dot->Show(GetUncollectedNumber() > 0); }

void ChapterControl::ChangeChapterText() {
  const int number = now_chapter_ID >= kFirstHardChapter ? now_chapter_ID - kFirstHardChapter + 1
                                                         : now_chapter_ID - 1000;
  chapter_number->SetText(GetText("UI", "ChapterNumber") + " " + std::to_string(number));
  chapter_text->SetText(NameOf(now_chapter_ID));
}

// ----------------------------------------------------------------------------------- the panel
void ChapterControl::SetData() {
  for (const Ref<ChapterItem>& card : chapter_obj_list) World::Destroy(card->object);
  chapter_obj_list.clear();
  new_chapter_ID = ChapterDataManager::_instance->GetLastPassChater();
  for (const ChapterData& chapter : ChapterDataManager::_instance->_chapter_data_list) {
    if (chapter.type != TypeShown()) continue;
    SceneObject* card = World::Instantiate(chapter_obj, chapter_parent);
    card->Show(true);
    card->Get<ChapterItem>()->SetData(chapter._id);
    chapter_obj_list.push_back(card->Get<ChapterItem>());
  }
  ChapterLocation();
  for (size_t i = 0; i < chapter_obj_list.size() && i < 6; i++)
    Swing(chapter_obj_list[i]->object, 0.06f * static_cast<float>(i));
}

void ChapterControl::OpenChapterPlane() {
  if (is_open_chapter) return;
  is_open_chapter = true;
  GuideStep(81);
  PlaySound(131);
  ChapterDataManager::_instance->UpdateChapterData();
  Chapter_Root->Show(true);
  SwitchButton->object->Show(
      PlayerDataManage::_instance->_save_data._past_stage_list.Contains(kLastEasyStage));
  SetData();
  MapControl::_instance->ShowSideButtons(false);
  MapControl::_instance->CloseBeginPlane();
  mask->Show(true);
  CallLater([this] { mask->Show(false); }, 0.4f);
  LookFrom(boardView_ + 50);
}

void ChapterControl::CloseChapterPlane() {
  if (!is_open_chapter) return;
  is_open_chapter = false;
  PlaySound(131);
  for (const Ref<ChapterItem>& card : chapter_obj_list) World::Destroy(card->object);
  chapter_obj_list.clear();
  Chapter_Root->Show(false);
  MapControl::_instance->ShowSideButtons(true);
  MapControl::_instance->OpenBeginPlane();
  LookFrom(boardView_);
}

// The card of the newest open chapter comes into view.
void ChapterControl::ChapterLocation() {
  int open = 0;
  for (const ChapterData& chapter : ChapterDataManager::_instance->_chapter_data_list)
    open += chapter.type == TypeShown() &&
            ChapterDataManager::_instance->GetChapterState(chapter._id) != 0;
  Layout::ArrangeAll();
  const float hidden =
      static_cast<float>(chapter_obj_list.size()) * kCardHeight - column->ViewportHeight();
  const float top = static_cast<float>(std::max(0, open - 2)) * kCardHeight;
  column->StopMovement();
  column->SetPart(hidden > 0 ? 1 - std::min(1.f, top / hidden) : 1);
}

// The board falls back while the cards are up.
void ChapterControl::LookFrom(float view) {
  StopRoutine(&ChapterControl::MoveCamera);
  StartRoutine(&ChapterControl::MoveCamera, view);
}

Routine ChapterControl::MoveCamera(float end) {
  Camera* camera = Camera::Main();
  while (std::abs(end - camera->fieldOfView) > 2) {
    camera->fieldOfView = (camera->fieldOfView + end) / 2;
    co_await Seconds(0.016f);
  }
  camera->fieldOfView = end;
}

SceneObject* ChapterControl::GetRewardButton(int chapter) const {
  for (const Ref<ChapterItem>& card : chapter_obj_list)
    if (card->chapter_ID == chapter) return card->reward_list.front()->object;
  return nullptr;
}

void ChapterControl::Notouch(int type, int chapter) {
  column->Enable(type == 3);
  for (const Ref<ChapterItem>& card : chapter_obj_list) {
    card->notouch_click = type != 3;
    card->notouch_reward = type == 1 || (type == 2 && card->chapter_ID != chapter);
  }
}

// ----------------------------------------------------------------------------------- the board
void ChapterControl::ShowBoard(int chapter) {
  now_chapter_ID = chapter;
  SelectMapData& chosen = *UIDatamManager::_instance->Now_Select_Map;
  MapControl::_instance->CloseBeginPlane();
  chosen._select_obj = nullptr;
  chosen._chapter_id = chapter;
  chosen.is_click = false;
  is_open_updatamapitem = true;
  MapGeneration::_instance->RecoveryMapItem();
  CancelCalls(&ChapterControl::RebuildBoard);  // two cards in a hurry
  CallLater(&ChapterControl::RebuildBoard, 0.2f);
}

void ChapterControl::RebuildBoard() {
  MapGeneration::_instance->SetData();
  SwitchButton->interactable = true;
}

void ChapterControl::SwitchMode() {
  PlayerDataManage& player = *PlayerDataManage::_instance;
  if (!player._save_data._past_stage_list.Contains(kLastEasyStage)) return;
  SwitchButton->interactable = false;
  player._save_data.IsHard = 1 - TypeShown();
  player.SaveData(false);
  ShowBoard(ChapterDataManager::_instance->GetLastPassChater());
  SetData();
}

void ChapterControl::Tint(bool hard) {
  if (SceneObject* sun = World::FirstWithTag("MainLight"))
    sun->Get<Light>()->Use(hard ? "board.hard" : "board");
}

// ----------------------------------------------------------------------------- a chapter opens
void ChapterControl::LockAnimalBegin() { StartRoutine(&ChapterControl::LockAnimal); }

Routine ChapterControl::LockAnimal() {
  MapControl::_instance->OpenNoTouch();
  is_lockanimal = true;
  co_await Seconds(2);
  lockanimal_root->Show(true);
  lockanimal_card->SetData(new_chapter_ID);
  HangUp(lockanimal_card->object);
  PlaySound(215);
  co_await Seconds(2);
  Sequence()
      .Append(ScaleTo(openchapter_button, 0.8f, 0.2f))
      .Append(ScaleTo(openchapter_button, 1.1f, 0.2f))
      .Append(ScaleTo(openchapter_button, 1.f, 0.1f));
  co_await Seconds(0.7f);
  lockanimal_root->Show(false);
  if (MapControl::_instance->is_Openmap)
    OpenChapterPlane();  // else the player has gone to another tab
  for (const Ref<ChapterItem>& card : chapter_obj_list)
    if (card->chapter_ID == new_chapter_ID) card->StartRoutine(&ChapterItem::LockAnimal);
  co_await Seconds(1.2f);
  MapControl::_instance->CloseNoTouch();
  is_lockanimal = false;
}
