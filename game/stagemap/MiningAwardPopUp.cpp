#include "game/stagemap/MiningAwardPopUp.h"

#include <algorithm>
#include <optional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/rewards/GetChestBox.h"
#include "game/rewards/GetGoldDimondsControler.h"

REGISTER(MiningAwardItem, Component)
REGISTER(MiningAwardPopUp, UIBase)

using DataStruct::RewardData;

namespace {
constexpr float kAmountFont = 36, kNameFont = 30;
constexpr float kFirstCell = 0.15f, kNextCell = 0.05f, kFlightsLeave = 0.3f;  // seconds

struct CellLook {
  std::string icon, text;
  float font;
  vec2 size;
  float x = 0;
};

std::optional<CellLook> LookOf(const RewardData& find) {
  const std::string amount = "X" + AmountText(find._number);
  switch (find._type) {
    case MiningFind::Challenge:
      return CellLook{"史诗挑战按钮icon", GetText("UI", "Epic"), kNameFont, {115, 82}};
    case MiningFind::Gold:
      return CellLook{"icon-gold", amount, kAmountFont, {88, 80}};
    case MiningFind::Diamonds:
      return CellLook{"icon-dimond", amount, kAmountFont, {88, 85.8f}};
    case MiningFind::Shovels:
      return CellLook{"icon-shovel", amount, kAmountFont, {88, 80}};
    case MiningFind::Chest:
      return CellLook{"宝箱/" + std::to_string(find._number), "X1", kAmountFont, {112, 90}, 4};
    case MiningFind::Medals:
      return CellLook{"货币勋章icon", amount, kAmountFont, {88, 80}};
    case MiningFind::Gift:
      return CellLook{"礼包_" + std::to_string(MiningFind::GiftKind(find._number)),
                      MiningAwardItem::GetGiftName(find._number),
                      kNameFont,
                      {101.7f, 88.2f}};
    default:
      return {};
  }
}
}  // namespace

// ------------------------------------------------------------------------------------ one cell
bool MiningAwardItem::IsSurperReward(const RewardData& find) {
  if (find._type == MiningFind::Chest)
    return ReadChestData::_instance->GetDataByID(find._number).Type ==
           DataStruct::ChestType::ROLE_EQ;
  return find._type == MiningFind::Challenge || find._type == MiningFind::Medals ||
         find._type == MiningFind::Gift;
}

// Their keys count in the order of these ids.
std::string MiningAwardItem::GetGiftName(int gift) {
  const int place = List<int>{1, 2, 3, 4, 1001, 1002, 2001, 2002, 3001, 3002, 4001}.IndexOf(gift);
  return place < 0 ? "" : GetText("UI", "GiftName" + std::to_string(place + 1));
}

void MiningAwardItem::SetData(const RewardData& find) {
  _data = find;
  UpRewardIcon();
  _surper_reward_image->Show(IsSurperReward(find));
  _surper_reward_effect->Show(IsSurperReward(find));
}

void MiningAwardItem::UpRewardIcon() {
  const std::optional<CellLook> look = LookOf(_data);
  if (!look) return;
  SceneObject* icon = _reward_icon->object;
  _reward_icon->SetSprite("UI/公用/" + look->icon);
  RectOf(*icon).SetSize(look->size);
  icon->SetLocalPosition({look->x, icon->LocalPosition().y, 0});
  _reward_number->SetText(look->text);
  _reward_number->fontSize = look->font;
}

void MiningAwardItem::Move() {
  GetGoldDimondsControler& flights = *GetGoldDimondsControler::_instence;
  SceneObject* from = _reward_icon->object;
  switch (_data._type) {
    case MiningFind::Gold:
      return flights.GetGold(from, _data._number);
    case MiningFind::Diamonds:
      return flights.GetDimond(from, _data._number);
    case MiningFind::Shovels:
      return flights.GetShovol(from);
    case MiningFind::Chest:
      return GetChestBox::_instence->StartAnim(from, _data._number);
  }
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
