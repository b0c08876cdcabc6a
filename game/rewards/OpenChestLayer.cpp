#include "game/rewards/OpenChestLayer.h"

#include <algorithm>

#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/Reward.h"

REGISTER(OpenChestLayer, UIBase)

// -------------------------------------------------------------------------------- what was in it
OpenChestLayer::Find OpenChestLayer::Money(bool gold, int64_t amount) {
  const PlayerDataManage& player = Player();
  const std::string total = AmountText(gold ? player.GetGoldNumber() : player.GetDiamondNumber());
  const Reward money{gold ? RewardKind::Gold : RewardKind::Gems, 0, amount};
  return {PictureOf(money), NameOf(money), "+" + AmountText(amount),
          GetText("UI", gold ? "YourGold" : "YourGems") + ": " + total};
}

OpenChestLayer::Find OpenChestLayer::Gear(int piece) {
  const std::string key = std::to_string(piece);
  return {PictureOf({RewardKind::Gear, piece}), GetText("装备名", "装备" + key + "名称"),
          "LV" + std::to_string(Heroes().GetEqLevel(piece)),
          GetText("装备描述", "装备" + key + "描述")};
}

std::vector<OpenChestLayer::Find> OpenChestLayer::Cards(const std::vector<int>& heroes) {
  std::vector<Find> finds;
  std::vector<int> known;
  const RolesDataManage& manager = Heroes();
  for (int id : heroes) {
    if (std::find(known.begin(), known.end(), id) != known.end()) continue;
    known.push_back(id);
    const auto hero = static_cast<DataStruct::RoleType>(id);
    const List<int> cards = manager.GetNeedFragment(hero);  // level, held, needed
    const bool owned = manager.IsRoleUnLock(hero), enough = cards[1] >= cards[2];
    const std::string state = GetText("UI", !owned ? "Locked" : enough ? "CanUp" : "YourGrade");
    finds.push_back({UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Bust),
                     UIDatamManager::GetRoleName(hero),
                     "x" + std::to_string(std::count(heroes.begin(), heroes.end(), id)),
                     state + "  " + std::to_string(cards[1]) +
                         (owned && cards[2] > 0 ? "/" + std::to_string(cards[2]) : "")});
  }
  return finds;
}

// ----------------------------------------------------------------------------------- the opening
void OpenChestLayer::Show(int chestId, std::vector<Find> finds) {
  StopRoutine(&OpenChestLayer::OpenIt);  // of the chest before
  CancelCalls();
  finds_ = std::move(finds);
  shown_ = 0;
  reward->Show(false);
  BgButton->interactable = false;
  chest->SetSprite(icons::Chest(chestId));
  OpenLayer();
  StartRoutine(&OpenChestLayer::OpenIt, chestId);
}

Routine OpenChestLayer::OpenIt(int chestId) {
  const Ref<SceneObject> box = chest->object;
  box->SetScale(1);
  co_await Seconds(0.35f);
  Punch(box, {0, 26, 0}, 0.5f, 4);
  Sequence()
      .Append(ScaleTo(box, {1.12f, 0.86f, 1}, 0.25f))
      .Append(ScaleTo(box, {0.92f, 1.12f, 1}, 0.12f))
      .Append(ScaleTo(box, 1.f, 0.18f).Ease(OutBack));
  co_await Seconds(0.37f);
  chest->SetSprite(icons::OpenChest(chestId));
  EffectSoundManager::PlaySingleMusic(EffectSoundType::开箱物品飘出1);
  ShowFind();
}

void OpenChestLayer::ShowFind() {
  const Find& find = finds_[shown_++];
  picture->sprite = find.picture;
  name->SetText(find.name);
  amount->SetText(find.amount);
  note->SetText(find.note);
  reward->Show(true);
  PopIn(reward);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::开箱物品飘出2);
  BgButton->interactable = false;
  CallLater([this] { BgButton->interactable = true; }, 0.4f);
}

void OpenChestLayer::Next() {
  if (shown_ < finds_.size()) return ShowFind();
  PlayClick();
  BgButton->interactable = false;
  CloseLayer();
}
