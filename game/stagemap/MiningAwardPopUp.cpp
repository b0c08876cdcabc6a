#include "game/stagemap/MiningAwardPopUp.h"

#include <algorithm>

#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadChestData.h"
#include "game/foundation/ToolControler.h"
#include "game/rewards/GetChestBox.h"
#include "game/rewards/GetGoldDimondsControler.h"

REGISTER(MiningAwardItem, Component)
REGISTER(MiningAwardPopUp, UIBase)

using DataStruct::RewardData;

namespace {
// Their keys count in the order of these ids.
std::string GiftName(int gift) {
  constexpr int kGifts[] = {1, 2, 3, 4, 1001, 1002, 2001, 2002, 3001, 3002, 4001};
  const auto found = std::find(std::begin(kGifts), std::end(kGifts), gift);
  return found == std::end(kGifts) ? ""
                                   : "@GiftName" + std::to_string(found - std::begin(kGifts) + 1);
}
}  // namespace

bool MiningAwardPopUp::IsSurperReward(const RewardData& find) {
  if (find._type != MiningFind::Chest)
    return find._type == MiningFind::Challenge || find._type == MiningFind::Medals ||
           find._type == MiningFind::Gift;
  return static_cast<int>(ReadChestData::_instance->GetDataByID(find._number).Type) == 4;
}

bool MiningAwardPopUp::ISSurperReward(const std::vector<RewardData>& finds) {
  return std::any_of(finds.begin(), finds.end(), IsSurperReward);
}

void MiningAwardItem::SetData(const RewardData& find) {
  _data = find;
  _surper_reward_effect->Show(MiningAwardPopUp::IsSurperReward(find));
  std::string picture,
      words = "X" + ToolControler::UnitConversion(static_cast<float>(find._number));
  switch (find._type) {
    case MiningFind::Challenge:
      picture = "UI/公用/史诗挑战按钮icon", words = "@Epic";
      break;
    case MiningFind::Gold:
      picture = "UI/公用/icon-gold";
      break;
    case MiningFind::Diamonds:
      picture = "UI/公用/icon-dimond";
      break;
    case MiningFind::Shovels:
      picture = "UI/公用/icon-shovel";
      break;
    case MiningFind::Medals:
      picture = "UI/公用/货币勋章icon";
      break;
    case MiningFind::Chest:
      picture = "UI/公用/宝箱/" + std::to_string(find._number), words = "X1";
      break;
    case MiningFind::Gift:
      picture = "UI/公用/礼包_" + std::to_string(find._number / 1000),
      words = GiftName(find._number);
      break;
    default:
      return;
  }
  _reward_icon->SetSprite(picture);
  _reward_number->SetText(words);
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
    default:
      return;
  }
}

void MiningAwardPopUp::SetData(const std::vector<RewardData>& finds) {
  if (is_open) return;
  is_open = true;
  for (size_t i = 0; i < _reward_list.size(); i++) {
    SceneObject* cell = _reward_list[i]->object;
    cell->Show(i < finds.size());
    if (i >= finds.size()) continue;
    _reward_list[i]->SetData(finds[i]);
    PopIn(cell).Delay(0.15f + 0.05f * static_cast<float>(i));
  }
  EffectSoundManager::PlaySingleMusic(EffectSoundType(122));
  OpenLayer();
}

void MiningAwardPopUp::CloseRewardPlane() {
  if (!is_open) return;
  is_open = false;
  for (const Ref<MiningAwardItem>& cell : _reward_list)
    if (cell->object->IsOn()) cell->Move();
  CallLater(&MiningAwardPopUp::CloseLayer, 0.3f);
}
