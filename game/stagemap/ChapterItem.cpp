#include "game/stagemap/ChapterItem.h"

#include <fmt/format.h>

#include "engine/content/Load.h"
#include "engine/platform/Log.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ExpParticControler.h"
#include "game/foundation/ReadChapterData.h"
#include "game/menus/LayerControler.h"
#include "game/menus/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/ChapterDataManager.h"

REGISTER(ChapterItem, Component)

namespace {
constexpr Color kLocked{0.333f, 0.333f, 0.333f, 1};
const char* kFrames[] = {"#3BAF08", "#A70580", "#0659B7", "#D5550A"};
}  // namespace

void ChapterItem::SetData(int chapter) {
  chapter_ID = chapter;
  const ChapterDataManager& chapters = *ChapterDataManager::_instance;
  const ChapterData* data = chapters.GetChapterDataByID(chapter);
  if (!data) return Error("ChapterItem", "there is no chapter {}", chapter);
  const std::string icon = std::to_string(ReadChapterData::_instance->GetDataByID(chapter).Icon);
  chapter_bg->SetSprite("UI/ChapterBG/" + icon);
  boss_icon->SetSprite("UI/ChapterBG/Boss_" + icon);
  chapter_text->SetText(ChapterControl::NameOf(chapter));
  complete->Show(chapters.IsReceiveAll(chapter));
  location_icon->Show(chapter == ChapterControl::_instance->now_chapter_ID);
  const bool unlocked = chapters.GetChapterState(chapter) != 0;
  lock_obj->Show(!unlocked);
  Paint(unlocked);
  SetRewardData(*data, unlocked);
}

void ChapterItem::Paint(bool unlocked) {
  const Material* grey = unlocked ? nullptr : Load<Material>("ui/grey");
  chapter_bg->SetMaterial(grey);
  boss_icon->SetMaterial(grey);
  chapter_outframe->color = unlocked ? ColorFrom(kFrames[chapter_ID % 4]) : kLocked;
}

bool ChapterItem::IsReached(const ChapterData& data, int index) const {
  const int count = ReadChapterData::_instance->GetDataByID(chapter_ID)._reward_list.Count();
  return data._pass_number * count >= index * data._all_number;
}

void ChapterItem::SetRewardData(const ChapterData& data, bool unlocked) {
  const auto& rewards = ReadChapterData::_instance->GetDataByID(chapter_ID)._reward_list;
  const int count = rewards.Count();
  const bool valid = count >= 1 && count <= static_cast<int>(reward_list.size());
  if (!valid) Error("ChapterItem", "章节奖励数据异常");
  progress_root->Show(unlocked && valid);
  progress_text->SetText(fmt::format("{:02}/{:02}", data._pass_number, data._all_number));
  progress_image->fill = data._all_number > 0
                             ? std::min(1.f, static_cast<float>(data._pass_number) /
                                                 static_cast<float>(data._all_number))
                             : 0;
  const List<int> taken = ChapterDataManager::_instance->GetChapterRewardByID(chapter_ID);
  for (int i = 0; i < static_cast<int>(reward_list.size()); i++) {
    Button& slot = *reward_list[i];
    slot.object->Show(i < count);
    if (i >= count) continue;
    const bool isTaken = taken.Contains(i + 1), waits = IsReached(data, i + 1) && !isTaken;
    slot.interactable = waits;
    slot.object->Child("Taken")->Show(isTaken);
    slot.object->Child("Number")->Get<Text>()->SetText(std::to_string(rewards[i]._number));
    StopTweens(slot.object);
    slot.object->SetScale(1);
    if (waits) Breathe(slot.object);
  }
}

void ChapterItem::ReceiveReward(int index) {
  ChapterDataManager& chapters = *ChapterDataManager::_instance;
  const ChapterData* data = chapters.GetChapterDataByID(chapter_ID);
  if (notouch_reward || !data || !IsReached(*data, index) ||
      chapters.GetChapterRewardByID(chapter_ID).Contains(index))
    return;
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(82);
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  EffectSoundManager::PlaySingleMusic(EffectSoundType(122));
  const PlayerSaveData& player = PlayerDataManage::_instance->_save_data;
  const int level = player._user_level;
  const auto exp = static_cast<float>(player._user_exp);
  chapters.ReceiveChapterReward(chapter_ID, index);
  SetData(chapter_ID);
  ChapterControl::_instance->IsDisplayRed();
  const auto arrived = [level, exp] {
    const PlayerSaveData& now = PlayerDataManage::_instance->_save_data;
    LayerControler::_instence->SetLevelAndProByAnim(level, now._user_level, exp,
                                                    static_cast<float>(now._user_exp));
  };
  SceneObject* slot = reward_list[index - 1]->object;
  ExpParticControler::_instence
      ->ShowExpParticByPos(slot, ChapterControl::_instance->exp_Icon, arrived)
      ->SetScale(5);
  Sequence().Append(ScaleTo(slot, 1.1f, 0.2f)).Append(ScaleTo(slot, 1.f, 0.15f));
}

void ChapterItem::Choose() {
  ChapterControl& panel = *ChapterControl::_instance;
  if (notouch_click || ChapterDataManager::_instance->GetChapterState(chapter_ID) == 0) return;
  const bool same = chapter_ID == panel.now_chapter_ID;
  if (!same) panel.ShowBoard(chapter_ID);
  panel.CallLater(&ChapterControl::CloseChapterPlane, same ? 0.1f : 0.3f);
}

Routine ChapterItem::LockAnimal() {
  Paint(false);
  lock_obj->Show(false);
  progress_root->Show(false);
  co_await Seconds(1);
  lock_effect->Show(true);
  co_await Seconds(0.1f);
  EffectSoundManager::PlaySingleMusic(EffectSoundType(216));
  co_await Seconds(0.3f);
  SetData(chapter_ID);
  FadeTo(lock_effect->Below<Image>(), 0, 0.5f);
}
