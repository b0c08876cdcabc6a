/*
 * Fills one chapter card from its progress and its table row, and answers taps on the card and its
 * gifts. SetData is the way in: it copies the progress, works out the card's state and then
 * redraws each part from that state, and it runs again whenever something shown has changed. Which
 * chapter is on the board and which comes next is read from the panel, ChapterControl, which also
 * switches the board and closes itself after a tap. LockAnimal plays the unlocking and ends in the
 * same SetData.
 */
#include "game/stagemap/ChapterItem.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/tutorial/Moment.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ExpParticControler.h"
#include "game/stagemap/ChapterControl.h"

REGISTER(ChapterItem, Component)

namespace {

constexpr const char* kLockedFrame = "#555555";
constexpr const char* kTakenGift = "#878787";
constexpr float kBarWidth = 600;
constexpr int kExperience = 1;  // the one type of gift
constexpr int kMarkerLayer = 1, kUnlockLayer = 2;

ChapterControl& Panel() { return *ChapterControl::_instance; }
const PlayerSaveData& Profile() { return Player()._save_data; }

}  // namespace

void ChapterItem::Started() {
  for (Button* slot : reward_list)
    ToolControler::AddTriggersListener(slot->object, false, false, true);
  ToolControler::AddButtonScaleAndLiget(chapter_bg->Get<Button>(), ButtonDown::Scale, 1.05f, 1);
}

std::string ChapterItem::GetChapterStr(int chapter) {
  return GetText("章节名", fmt::format("章节{}名称", chapter));
}

// Multiplies instead of dividing, so no rounding creeps in. With 3 gifts and 20 stages, gift 1
// needs 7 passed (21 >= 20), gift 2 needs 14 (42 >= 40) and gift 3 all 20.
bool ChapterItem::IsReached(const ChapterData& chapter, int index) {
  const int gifts = ReadChapterData::_instance->GetDataByID(chapter._id)._reward_list.Count();
  return index >= 1 && index <= gifts &&
         chapter._pass_number * gifts >= index * chapter._all_number;
}

// -------------------------------------------------------------------------------- what it shows
void ChapterItem::SetData(const ChapterData& data, const DataStruct::ChapterStruct& row) {
  // The progress is a copy, so new passes show up only after another SetData. The row is kept by
  // address and must outlive the card.
  save_data = data;
  static_data = &row;
  chapter_ID = data._id;
  chapter_index = GetIndexByID(chapter_ID);
  Receive_list = Chapters().GetChapterRewardByID(chapter_ID);
  is_complete = Chapters().IsReceiveAll(chapter_ID);
  // Must come before the other parts: it sets is_unlock, which the background, the gifts and the
  // lock all read.
  SetChapterState();
  SetBGState();
  SetChapterText();
  SetRewardData();
  SetLockState();
}

void ChapterItem::SetChapterState() {
  is_unlock = Chapters().GetChapterState(chapter_ID) != ChapterDataManager::Locked;
  is_new = chapter_ID == Panel().new_chapter_ID;
  is_now = chapter_ID == Panel().now_chapter_ID;
  // The sign goes away with the first passed stage, or as soon as the chapter is on the board.
  new_icon->Show(is_new && !is_now && save_data._pass_number == 0);
}

void ChapterItem::SetBGState() {
  chapter_bg->SetSprite(fmt::format("UI/ChapterBG/{}", static_data->Icon));
  boss_icon->SetSprite(fmt::format("UI/ChapterBG/Boss_{}", static_data->Icon));
  Paint(is_unlock);
}

void ChapterItem::Paint(bool unlocked) {
  chapter_bg->SetMaterial(unlocked ? nullptr : black_material);
  boss_icon->SetMaterial(unlocked ? nullptr : black_material);
  chapter_outframe->color = ColorFrom(unlocked ? GetColorStrByIndex(chapter_index) : kLockedFrame);
}

// The frame colours repeat every four chapters: index 1 takes the second colour, index 4 the
// first. GetIndexByID gives no negative index, so the remainder stays within the array.
const char* ChapterItem::GetColorStrByIndex(int index) {
  constexpr const char* kFrames[] = {"#3baf08", "#A70580", "#0659B7", "#D5550A"};
  return kFrames[index % std::ssize(kFrames)];
}

void ChapterItem::SetChapterText() {
  chapter_text->SetText(GetChapterStr(chapter_ID));
  chapter_text->fontSize = ByLanguage({{Japanese, 25}}, 40);
  complete_text->SetText(GetText("UI", "COMPLETE"));
  complete_text->object->Show(is_complete);
}

void ChapterItem::SetRewardData() {
  // Hidden first, so that a locked card, or a row with no gifts or more gifts than slots, leaves
  // without showing a bar.
  progress_root->Show(false);
  if (!is_unlock) return;
  const int gifts = static_data->_reward_list.Count();
  if (gifts < 1 || gifts > std::ssize(reward_list)) return Error("ChapterItem", "章节奖励数据异常");
  progress_root->Show(true);
  progress_text->SetText(fmt::format("{:02}/{:02}", save_data._pass_number, save_data._all_number));
  progress_text->outline = ColorFrom(GetColorStrByIndex(chapter_index));
  // Capped at 1 so that the fill can't grow beyond the bar.
  RectOf(*progress_image)
      .SetWidth(std::min(Chapters().GetChapterProByID(chapter_ID), 1.f) * kBarWidth);
  for (int index = 1; index <= std::ssize(reward_list); index++) {
    reward_list[index - 1]->object->Show(index <= gifts);
    if (index <= gifts) ShowReward(index);
  }
}

// A gift is out of reach, waiting or taken. Only a waiting one can be tapped and plays its effect;
// one out of reach keeps its icon in black_material, and a taken one is greyed and ticked.
void ChapterItem::ShowReward(int index) {
  const DataStruct::RewardData& reward = static_data->_reward_list[index - 1];
  const bool reached = IsReached(save_data, index);
  const bool taken = reached && ISReceiveReward(index), waits = reached && !taken;
  Button& slot = *reward_list[index - 1];
  slot.interactable = waits;
  slot.object->Child("勾勾")->Show(taken);
  slot.object->Child("Effect")->Show(waits);
  slot.object->Child("Number")->Get<Text>()->SetText(std::to_string(reward._number));
  slot.Get<Animator>()->Play(waits ? "Waits" : "None");
  Image& icon = *slot.object->Child("Icon")->Get<Image>();
  icon.sprite = GetRewardIcon(reward);
  icon.color = taken ? ColorFrom(kTakenGift) : Color();
  icon.SetMaterial(reached ? nullptr : black_material);
  // Fewer than three gifts lie further apart.
  const float part =
      static_cast<float>(index) / static_cast<float>(static_data->_reward_list.Count());
  // Measured from the middle of the bar, at the same share that IsReached asks for. Three gifts
  // lie at -100, 100 and 300, two at 0 and 300.
  slot.object->SetLocalPosition({(part - 0.5f) * kBarWidth, slot.object->LocalPosition().y, 0});
}

// An unknown type is logged and gets a stand-by icon, so the slot still has a picture.
const Sprite* ChapterItem::GetRewardIcon(const DataStruct::RewardData& reward) {
  if (reward._type == kExperience)
    return Load<Sprite>(fmt::format("UI/ChapterReward/Exp_{}", reward._number));
  Error("ChapterItem", "章节奖励图片读取错误");
  return Load<Sprite>("UI/ChapterReward/Exp_20");
}

void ChapterItem::SetLockState() {
  lock_obj->Show(!is_unlock);
  lock_text->SetText(GetText("UI", "UnlockFactor"));
}

// On closing, the marker is updated 0.3 seconds later, to let the animation play first.
// LocationState looks at the panel's current chapter when it runs, not when it was scheduled.
void ChapterItem::LocationAniam(bool open) {
  Get<Animator>()->Play(open ? "OpenLocationIcon" : "CloseLocationIcon", kMarkerLayer);
  if (open)
    LocationState();
  else
    CallLater(&ChapterItem::LocationState, 0.3f);
}

void ChapterItem::LocationState() { location_icon->Show(chapter_ID == Panel().now_chapter_ID); }

// ------------------------------------------------------------------------------ what a tap does
void ChapterItem::ReceiveReward(int index) {
  if (notouch_reward || ISReceiveReward(index) || !IsReached(save_data, index)) return;
  Teach(Moment::ChapterGiftTaken);
  PlayClick();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  // Level and experience are copied before the gift is credited below; the new values are read
  // when the callback runs. This order gives the animation both its start and its end.
  const auto arrived = [level = Profile()._user_level, exp = Profile()._user_exp] {
    LayerControler::_instence->SetLevelAndProByAnim(level, Profile()._user_level,
                                                    static_cast<float>(exp),
                                                    static_cast<float>(Profile()._user_exp));
  };
  Chapters().ReceiveChapterReward(chapter_ID, index);
  // Redraws the card with the gift now taken, which also makes its slot untappable.
  SetData(save_data, *static_data);
  Panel().IsDisplayRed();
  SceneObject* slot = reward_list[index - 1]->object;
  ExpParticControler::_instence->ShowExpParticByPos(slot, Panel().exp_Icon, arrived);
  Pulse(slot, 1.1f, 0.2f, 0.15f);
}

void ChapterItem::Click() {
  if (notouch_click || !is_unlock) return;
  ChapterControl& panel = Panel();
  if (chapter_ID == panel.now_chapter_ID)
    return panel.CallLater(&ChapterControl::CloseChapterPlane, 0.1f);
  // The old card has to be found before initMap turns the board over to the new chapter.
  if (ChapterItem* before = panel.CardOf(panel.now_chapter_ID)) before->LocationAniam(false);
  panel.initMap(chapter_ID);
  panel.CallLater(&ChapterControl::CloseChapterPlane, 0.3f);
}

// Expects a chapter that is already unlocked in the data. The card is first made to look locked,
// and SetData brings back its true look after 1.4 seconds.
Routine ChapterItem::LockAnimal() {
  Paint(false);
  // SetData decides the visibility of all four again, so hiding them here needs no undoing.
  for (SceneObject* part :
       {complete_text->object, progress_root.get(), lock_obj.get(), new_icon.get()})
    part->Show(false);
  Get<Animator>()->Play("Stirs", kUnlockLayer);
  co_await Seconds(1);
  lock_effect->Show(true);
  co_await Seconds(0.1f);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::解锁新章节破碎);
  co_await Seconds(0.3f);
  SetData(save_data, *static_data);
  // SetData has just painted the frame in its final colour. That colour is kept as the goal and
  // the frame set back to grey, so that it can fade in.
  const Color painted = std::exchange(chapter_outframe->color, ColorFrom(kLockedFrame));
  ColorTo(chapter_outframe, painted, 0.1f);
}
