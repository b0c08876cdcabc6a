/*
 * Draws one player level as a bar with its gifts, and answers from the profile whether a gift is
 * waiting. The level shown is _reward_level, whose gifts are due; it can lag behind _user_level,
 * where experience is counted. SetData fills the labels and gifts, while the bar moves only with
 * SetExpProIma, which also lights the visible gifts, so a full redraw needs both.
 */
#include "game/progression/LevelTrack.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/LevelReward.h"

REGISTER(LevelTrack, Component)

namespace {
constexpr float kFirstGift = 52, kLastGift = 570;  // units along the bar

// The gifts of one level are taken before the next ones show, however far the player is.
const DataStruct::UserStruct& DueRow() {
  return ReadUserData::_instance->GetDataByLevel(Player()._save_data._reward_level);
}
}  // namespace

bool LevelTrack::IsMaxLevel() {
  const auto& rows = ReadUserData::_instance->UserDataList;
  return Player()._save_data._reward_level >= static_cast<int>(rows.size()) || DueRow().Level == 0;
}

// With gifts due for level 4 and the player at 6 this is 1, so the whole row is open; gifts due
// for a level above his give 0. Only when both are equal does his experience count.
float LevelTrack::Fraction() {
  const PlayerSaveData& player = Player()._save_data;
  if (player._reward_level != player._user_level)
    return player._reward_level < player._user_level ? 1 : 0;
  return PartOfLevel();
}

float LevelTrack::PartOfLevel() {
  const PlayerSaveData& player = Player()._save_data;
  const int need = ReadUserData::_instance->GetDataByLevel(player._user_level).Exp;
  return need > 0 ? static_cast<float>(player._user_exp) / static_cast<float>(need) : 0;
}

bool LevelTrack::HasGift() {
  return !IsMaxLevel() &&
         std::ranges::any_of(DueRow()._reward_list, [reached = 100 * Fraction()](const auto& gift) {
           // _reward_pro keeps percents, not gifts: with half the level done, reached is 50, and a
           // gift at 50 counts unless 50 is in that list. Two gifts of one level therefore need
           // different percents.
           return reached >= static_cast<float>(gift._exp_pro) &&
                  !Player()._save_data._reward_pro.Contains(gift._exp_pro);
         });
}

void LevelTrack::SetData(bool takesTaps) {
  const bool isMax = IsMaxLevel();
  const int level = Player()._save_data._reward_level;
  firstLevel->SetText(isMax ? "MAX" : "LV" + std::to_string(level));
  lastLevel->SetText(isMax ? "MAX" : "LV" + std::to_string(level + 1));
  const auto& gifts = DueRow()._reward_list;
  const size_t count = isMax ? 0 : gifts.size();
  // Units are reused and never removed: after a level with five gifts, one with three hides the
  // last two.
  while (rewardIconList.size() < count)
    rewardIconList.push_back(
        World::Instantiate(rewardListUnit->object, rewardListUnit->object->Parent())
            ->Get<LevelReward>());
  for (size_t i = 0; i < rewardIconList.size(); i++) {
    rewardIconList[i]->object->Show(i < count);
    if (i < count) rewardIconList[i]->SetData(gifts[i], 100 * Fraction(), takesTaps);
  }
  faceBookNode->SetFaceBookData();
}

void LevelTrack::SetExpProIma(float progress) {
  progress_ = progress;
  const float width = RectOf(*progreeImage->object).Width();
  // Progress 0.5 ends at 311 units. On a bar 600 wide that fills about 0.52, and the sparks stand
  // at 11, as their position counts from the middle.
  const float end = Lerp(kFirstGift, kLastGift, progress);
  progreeImage->fill = progress > 1 ? 1 : end / width;
  particPro->object->SetLocalPosition(
      {std::min(end, width) - width / 2, particPro->object->LocalPosition().y, 0});
  for (const Ref<LevelReward>& gift : rewardIconList)
    if (gift->object->IsOn()) gift->Light(100 * progress);
}

void LevelTrack::Sparkle(bool on) {
  if (on)
    particPro->Play();
  else
    particPro->Stop();
}
