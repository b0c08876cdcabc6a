#include "game/stagemap/MiningAwardPopUp.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/epic/ChallengeLayer.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardCell.h"
#include "game/stagemap/OpenChallengePop.h"
#include "game/store/gifts/ShovolGiftControler.h"

REGISTER(MiningAwardItem, Component)
REGISTER(MiningAwardPopUp, UIBase)

using DataStruct::RewardData;

namespace {
constexpr float kAmountFont = 36, kNameFont = 30;
constexpr float kFirstCell = 0.15f, kNextCell = 0.05f, kFlightsLeave = 0.3f;  // seconds

}  // namespace

// ------------------------------------------------------------------------------------ one cell
bool MiningAwardItem::IsSurperReward(const RewardData& find) {
  if (find._type == MiningFind::Chest)
    return ReadChestData::_instance->GetDataByID(find._number).Type ==
           DataStruct::ChestType::ROLE_EQ;
  return find._type == MiningFind::Challenge || find._type == MiningFind::Medals ||
         find._type == MiningFind::Gift;
}

// Their texts are GiftName1 to GiftName11, in the order of these ids.
std::string MiningAwardItem::GetGiftName(int gift) {
  const int place = List<int>{1, 2, 3, 4, 1001, 1002, 2001, 2002, 3001, 3002, 4001}.IndexOf(gift);
  return place < 0 ? "" : GetText("UI", "GiftName" + std::to_string(place + 1));
}

void MiningAwardItem::SetData(const RewardData& find) {
  _data = find;
  _reward_icon->object->Show(true);
  UpRewardIcon();
  _surper_reward_image->Show(IsSurperReward(find));
  _surper_reward_effect->Show(IsSurperReward(find));
}

void MiningAwardItem::UpRewardIcon() {
  if (_data._type == MiningFind::Challenge)
    return ShowOffer("史诗挑战按钮icon", GetText("UI", "Epic"), {115, 82});
  if (_data._type == MiningFind::Gift)
    return ShowOffer("礼包_" + std::to_string(MiningFind::GiftKind(_data._number)),
                     GetGiftName(_data._number), {101.7f, 88.2f});
  _reward_number->fontSize = kAmountFont;
  Get<RewardCell>()->Show(FromLoot(_data));
}

void MiningAwardItem::ShowOffer(const std::string& picture, const std::string& name, vec2 size) {
  SceneObject* icon = _reward_icon->object;
  _reward_icon->SetSprite("UI/公用/" + picture);
  RectOf(*icon).SetSize(size);
  icon->SetLocalPosition({0, icon->LocalPosition().y, 0});
  _reward_number->SetText(name);
  _reward_number->fontSize = kNameFont;
}

void MiningAwardItem::Move() {
  if (_data._type == MiningFind::Challenge)
    return FlyToButton(*_reward_icon, ChallengeLayer::_instence->ShowMainIcon());
  if (_data._type == MiningFind::Gift)
    return FlyToButton(*_reward_icon, ShovolGiftControler::_instence->ShowMainGift());
  if (_data._type == MiningFind::Medals) return;  // they have no way to go
  FlyHome(FromLoot(_data), _reward_icon->object);
}

// ------------------------------------------------------------------------------------ the card
void MiningAwardPopUp::Started() {
  ToolControler::AddTriggersListener(sure_button->object, false, false, true);
}

bool MiningAwardPopUp::ISSurperReward(const std::vector<RewardData>& finds) {
  return std::ranges::any_of(finds, MiningAwardItem::IsSurperReward);
}

void MiningAwardPopUp::SetData(const std::vector<RewardData>& finds) {
  if (std::exchange(is_open, true)) return;
  CancelCalls(&MiningAwardPopUp::WaitClose);
  for (size_t i = 0; i < _reward_list.size(); i++) {
    SceneObject* cell = _reward_list[i]->object;
    cell->Show(i < finds.size());
    if (i >= finds.size()) continue;
    _reward_list[i]->SetData(finds[i]);
    PopIn(cell).Delay(kFirstCell + kNextCell * static_cast<float>(i));
  }
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  OpenLayer();
}

void MiningAwardPopUp::CloseRewardPlane() {
  if (!std::exchange(is_open, false)) return;
  for (const Ref<MiningAwardItem>& cell : _reward_list)
    if (cell->object->IsOn()) cell->Move();
  CallLater(&MiningAwardPopUp::WaitClose, kFlightsLeave);
}
