#include "game/menus/guard/GuardModePopUp.h"

#include <fmt/format.h>

#include <map>

#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/UIReadImage.h"
#include "game/menus/guard/GuardModeControl.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"

REGISTER(GuardModePopUpItem, Component)
REGISTER(GuardModePopUp, UIBase)

using DataStruct::MilitaryRankData;

// ------------------------------------------------------------------------------------- one group
void GuardModePopUpItem::SetData(const Group& ranks) {
  const MilitaryRankData& first = *ranks.front();
  title_text->SetText(std::to_string(first.TypeGradation));
  if (!first.listRewardWeek.empty()) weekly_reward_item->Show(FromRank(first.listRewardWeek[0]));
  for (const MilitaryRankData* rank : ranks) {
    SceneObject* row = World::Instantiate(min_step_item, object);
    row->Show(true);
    UpMinStepItem(*row, *rank, ranks.size() == 1);
  }
}

void GuardModePopUpItem::UpMinStepItem(const SceneObject& row, const MilitaryRankData& rank,
                                       bool isAlone) {
  row.Child("阶级")->Get<Text>()->SetText(isAlone ? GetText("UI", rank.NameMilitaryRand)
                                                  : GuardModeControl::NameOf(rank));
  if (const Sprite* badge = UIReadImage::ReadMilitaryRankIcon(rank.ID))
    row.Child("阶级Icon")->Get<Image>()->sprite = badge;
  const Maybe<SceneObject> condition = row.Child("说明");
  condition->Show(rank.Layers > 0);  // everybody has the first one
  condition->Get<Text>()->SetText(
      fmt::format("<color=#F5C443>{}</color><color=#17D5F7>{}{}{}</color>",
                  GetText("UI", "Text_DefendTitleDes1"), GetText("UI", "Text_DefendTitleDes2"),
                  rank.Layers, GetText("UI", "Text_DefendTitleDes3")));
  const auto& cells = row.Child("奖励单元父级")->Children();
  for (int i = 0; i < std::ssize(cells); i++) {
    cells[i]->Show(i < rank.listRewardLayer.Count());
    if (cells[i]->IsOn()) cells[i]->Get<RewardCell>()->Show(FromRank(rank.listRewardLayer[i]));
  }
}

// -------------------------------------------------------------------------------------- the card
void GuardModePopUp::Started() {
  ReadTextConfig::languageChanged.Add(this, [this] {
    if (clone_parent->ChildCount() > 0) SetData();
  });
}

void GuardModePopUp::SetData() {
  for (SceneObject* group : clone_parent->Children()) World::Destroy(group);
  std::map<int, GuardModePopUpItem::Group> groups;
  for (const MilitaryRankData& rank :
       ReadDefenseRelateData::_instance->militaryRankDataClass.MilitaryRankData)
    groups[rank.TypeGradation].push_back(&rank);
  for (const auto& [number, ranks] : groups) {
    SceneObject* group = World::Instantiate(clone_obj, clone_parent);
    group->Show(true);
    group->Get<GuardModePopUpItem>()->SetData(ranks);
  }
}

void GuardModePopUp::OpenPlane() {
  if (std::exchange(is_open, true)) return;
  if (clone_parent->ChildCount() == 0) SetData();
  OpenLayer();
}

void GuardModePopUp::ClosePlane() {
  if (!std::exchange(is_open, false)) return;
  PlayClick();
  CloseLayer();
}
