#include "game/stagemap/ChapterControl.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/WorldPicture.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/guard/GuardModeControl.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/stagemap/ChapterItem.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"

REGISTER(ChapterControl, Component)

namespace {

constexpr int kEasyChapters = kFirstHardChapter - kFirstChapter;
constexpr float kCardPitch = 273, kCardInView = 688;  // its lower edge, below the column's top
constexpr float kTallDrop = 50;
constexpr float kFallsBack = 50;  // degrees that the view widens by
constexpr Color kHardRed{200 / 255.f, 0, 0, 1}, kEasyBlue{27 / 255.f, 57 / 255.f, 116 / 255.f, 1};

bool IsHard() { return Player()._save_data.IsHard != 0; }

void Play(SceneObject* object, const char* state) { object->Get<Animator>()->Play(state); }
void Write(SceneObject* object, const char* path, const std::string& text) {
  object->Child(path)->Get<Text>()->SetText(text);
}

float HeadingSize() { return ByLanguage({{Japanese, 45}}, 55); }

void Fill(ChapterItem& card, int chapter) {
  if (const ChapterData* data = Chapters().GetChapterDataByID(chapter))
    card.SetData(*data, ReadChapterData::_instance->GetDataByID(chapter));
}

}  // namespace

void ChapterControl::Started() {
  boardView_ = Camera::Main()->fieldOfView;
  DisplayChapterButton();
  IsDisplayRed();
  FullScence();
  SwitchButton->clicked.Add(this, &ChapterControl::SwitchMode);
  ReadTextConfig::languageChanged.Add(this, &ChapterControl::GetText);
}

// On tall windows the top bar reaches further in.
void ChapterControl::FullScence() {
  if (!ToolControler::IsFullScreen()) return;
  Rect& window = RectOf(*Column().object);
  ToolControler::FullScreenMove(title_root, kTallDrop);
  window.SetHeight(window.Height() - 2 * kTallDrop);
}

void ChapterControl::GetText() {
  ChangeChapterText();
  if (is_open_chapter) {
    Text& title = *title_root->Child("界面名字提示/界面名字提示")->Get<Text>();
    title.object->SetLocalPosition({0, SpeaksChinese() ? 10 : 0, 0});
    title.fontSize = HeadingSize();
    title.SetText(::GetText("UI", "CHAPTER"));
    new_chapter_ID = Chapters().GetLastPassChater();
    for (ChapterItem* card : chapter_obj_list) Fill(*card, card->chapter_ID);
  }
  Write(more_chapter, "背景/章节文本提示", ::GetText("UI", "MoreCapterTitle"));
  Write(more_chapter, "背景/完成文本", ::GetText("UI", "MoreCapterTip"));
}

// ------------------------------------------------------------------------ the button on the map
void ChapterControl::ChangeChapterText() {
  chapter_number->SetText(
      GetTextWith("ChapterNumber", {ChapterItem::GetIndexByID(now_chapter_ID)}));
  chapter_text->SetText(ChapterItem::GetChapterStr(now_chapter_ID));
  chapter_text->fontSize = HeadingSize();
}

// It appears once the first gift can be taken.
void ChapterControl::DisplayChapterButton() {
  const ChapterData* first = Chapters().GetChapterDataByID(kFirstChapter);
  const bool shown = first && ChapterItem::IsReached(*first, 1);
  openchapter_button->Show(shown);
  if (!shown) return;
  ToolControler::AddTriggersListener(openchapter_button, true, false, true);
  Teach(Moment::ChapterButtonAppears);
}

bool ChapterControl::ISReceiveReward(int index, int chapter) {
  return Chapters().GetChapterRewardByID(chapter).Contains(index);
}

int ChapterControl::GetUncollectedNumber() const {
  int waiting = 0;
  for (const ChapterData& chapter : Chapters()._chapter_data_list)
    for (int index = 1; ChapterItem::IsReached(chapter, index); index++)
      waiting += !ISReceiveReward(index, chapter._id);
  return waiting;
}

void ChapterControl::IsDisplayRed() {
  openchapter_button->Child("红点")->Show(GetUncollectedNumber() > 0);
}

// ------------------------------------------------------------------------------------ the panel
void ChapterControl::OpenChapterPlane() {
  if (is_open_chapter) return;
  is_open_chapter = true;
  CancelCalls(&ChapterControl::CloseChapterPlane);  // a card asked for it, and was overtaken
  Teach(Moment::ChaptersOpen);
  PlayClick();
  Chapters().UpdateChapterData();
  SetData();
  Play(BG_Mask, "OpenBG");
  Chapter_Root->Show(true);
  MapControl::_instance->ShowSideButtons(false);
  MapControl::_instance->CloseBeginPlane();
  StartRoutine(&ChapterControl::OpenChapterAnimal);
  Zoom(boardView_, boardView_ + kFallsBack);
  ChapterLocation();
}

void ChapterControl::CloseChapterPlane() {
  if (!is_open_chapter) return;
  is_open_chapter = false;
  Dissolve();
  PlayClick();
  StopRoutine(&ChapterControl::OpenChapterAnimal);
  ChearChapter();
  Play(BG_Mask, "CloseBG");
  Chapter_Root->Show(false);
  MapControl::_instance->ShowSideButtons(true);
  MapControl::_instance->OpenBeginPlane();
  Zoom(boardView_ + kFallsBack, boardView_);
}

void ChapterControl::SetData() {
  GetText();
  for (const ChapterData& chapter : Chapters()._chapter_data_list) {
    if (chapter.type != (IsHard() ? 1 : 0)) continue;
    ChapterItem* card = CloneChapterItem();
    if (IsHard()) card->object->Child("背景")->Get<Image>()->color = kHardRed;
    Fill(*card, chapter._id);
  }
  more_chapter->SetPlace(chapter_parent->ChildCount());
  more_chapter->Show(false);
}

ChapterItem* ChapterControl::CloneChapterItem() {
  SceneObject* card = World::Instantiate(chapter_obj, chapter_parent);
  card->Show(true);
  card->Child("背景")->Get<CanvasGroup>()->alpha = 0;  // until its turn to arrive
  return chapter_obj_list.emplace_back(card->Get<ChapterItem>());
}

void ChapterControl::ChearChapter() {
  for (ChapterItem* card : chapter_obj_list) World::Destroy(card->object);
  chapter_obj_list.clear();
}

Routine ChapterControl::OpenChapterAnimal() {
  mask->Show(true);
  if (is_lockanimal) {
    Play(Chapter_Root, "CloseLock");
    for (ChapterItem* card : chapter_obj_list) Play(card->object, "OpenChapter_Lock_Item");
  } else {
    Play(title_root, "OpenChapter_public");
    co_await Seconds(0.08f);
    for (ChapterItem* card : chapter_obj_list) {  // closing ends this routine before the cards go
      Play(card->object, "OpenChapter_public_Item");
      co_await Seconds(0.06f);
    }
  }
  co_await Seconds(0.04f);
  if (ChapterItem* here = CardOf(now_chapter_ID)) here->LocationAniam(true);
  mask->Show(false);
}

ScrollView& ChapterControl::Column() const { return *chapter_parent->Parent()->Get<ScrollView>(); }

// The card of the newest open chapter comes into view.
void ChapterControl::ChapterLocation() {
  int open = 0;
  for (const ChapterData& chapter : Chapters()._chapter_data_list)
    open += Chapters().GetChapterState(chapter._id) != ChapterDataManager::Locked;
  if (open >= kEasyChapters && IsHard()) open -= kEasyChapters;
  Layout::ArrangeAll();
  Column().StopMovement();
  RectOf(*chapter_parent)
      .SetAnchoredPosition({0, open > 1 ? static_cast<float>(open) * kCardPitch - kCardInView : 0});
  Column().SetPart(Column().Part());  // not beyond its ends
}

void ChapterControl::Zoom(float begin, float end) {
  StopRoutine(&ChapterControl::MoveCamera);
  StartRoutine(&ChapterControl::MoveCamera, begin, end);
}

// The board falls back as the cards come up, and returns to its place unseen behind the wall.
Routine ChapterControl::MoveCamera(float begin, float end) {
  const Ref<Camera> camera = Camera::Main();
  for (float now = begin; now != end;) {
    now = std::abs(end - now) <= 2 ? end : (now + end) / 2;
    camera->fieldOfView = now;
    co_await Seconds(0.016f);
  }
  co_await Seconds(0.5f);
  camera->fieldOfView = boardView_;
}

ChapterItem* ChapterControl::CardOf(int chapter) const {
  for (ChapterItem* card : chapter_obj_list)
    if (card->chapter_ID == chapter) return card;
  return nullptr;
}

SceneObject* ChapterControl::GetRewardButton(int chapter) const {
  const ChapterItem* card = CardOf(chapter);
  return card ? card->reward_list.front()->object : nullptr;
}

void ChapterControl::Notouch(int type, int chapter) {
  const bool free = type == kEverything;
  if (type != kGiftsOnly) Column().Enable(free);
  close_button->interactable = free;
  for (ChapterItem* card : chapter_obj_list) {
    card->notouch_reward = !free && !(type == kGiftsOnly && card->chapter_ID == chapter);
    card->notouch_click = !free;
    card->chapter_bg->Get<Button>()->interactable = free;
  }
}

// ------------------------------------------------------------------------------------ the board
// The wait is the panel's, not a card's: the board must come even if the panel is closed meanwhile.
void ChapterControl::initMap(int chapter) {
  now_chapter_ID = chapter;
  SelectMapData& chosen = ChosenStage();
  if (!is_open_chapter) MapControl::_instance->CloseBeginPlane();
  chosen._select_obj = nullptr;
  chosen._chapter_id = chapter;
  chosen.is_click = false;
  is_open_updatamapitem = true;
  MapGeneration::_instance->RecoveryMapItem();
  CancelCalls(&ChapterControl::UpDataMapItem);  // two cards in a hurry
  CallLater(&ChapterControl::UpDataMapItem, 0.2f);
}

void ChapterControl::UpDataMapItem() {
  MapGeneration::_instance->SetData();
  SwitchButton->interactable = true;
}

void ChapterControl::SwitchMode() {
  if (!ChapterDataManager::AreHardOnesOpen()) return;
  PlayBigClick();
  SwitchButton->interactable = false;
  Player()._save_data.IsHard = IsHard() ? 0 : 1;
  Player().SaveData(false);
  initMap(Chapters().GetLastPassChater());
  if (IsHard())
    HarderOpen();
  else
    EasyOpen();
  GuardModeControl::_instance->SwitchIcon(IsHard());
}

void ChapterControl::HarderOpen() { Tint(kHardRed, "board.hard"); }
void ChapterControl::EasyOpen() { Tint(kEasyBlue, "board"); }

void ChapterControl::Tint(Color color, const char* light) {
  MapControl::_instance->ui_map_bg->color = color;
  Image& wall = *BG_Mask->Child("背景底图")->Get<Image>();
  color.a = wall.Alpha();  // its clips fade it
  wall.color = color;
  if (SceneObject* sun = World::FirstWithTag("MainLight")) sun->Get<Light>()->Use(light);
}

// ------------------------------------------------------------------------------ a chapter opens
void ChapterControl::LockAnimalBegin() {
  Debug("ChapterControl", "chapter {} opens", new_chapter_ID);
  StartRoutine(&ChapterControl::LockAnimal);
}

// The new card is shown and flies into the button, which opens the panel; there it gets its
// colours.
Routine ChapterControl::LockAnimal() {
  MapControl::_instance->OpenNoTouch();
  is_lockanimal = true;
  SceneObject* shown = lockanimal_root->Child("章节克隆单元");
  Fill(*shown->Get<ChapterItem>(), new_chapter_ID);
  Write(shown, "背景/解锁文本", ::GetText("UI", "NewChapter"));
  co_await Seconds(2);  // the boss falls

  lockanimal_root->Show(true);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::解锁新章节bgm);
  Play(lockanimal_root, "OpenLock");
  co_await Seconds(2);

  Sequence()
      .Append(ScaleTo(openchapter_button, 0.8f, 0.2f))
      .Append(ScaleTo(openchapter_button, 1.1f, 0.2f))
      .Append(ScaleTo(openchapter_button, 1.f, 0.1f));
  co_await Seconds(0.3f);
  if (MapControl::_instance->is_Openmap) OpenChapterPlane();  // else he has gone to another tab
  co_await Seconds(0.1f);
  for (ChapterItem* card : chapter_obj_list)
    if (card->is_new) card->StartRoutine(&ChapterItem::LockAnimal);
  co_await Seconds(0.1f);
  ChapterLocation();
  co_await Seconds(1);

  MapControl::_instance->CloseNoTouch();
  lockanimal_root->Show(false);
  is_lockanimal = false;
}
