#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadChestData.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/rewards/RewardPopUp.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/MiningAwardPopUp.h"

using DataStruct::RewardData;

namespace {
void PlaySound(int sound) { EffectSoundManager::PlaySingleMusic(EffectSoundType(sound)); }

// The epic challenge and timed offers have no screens yet: whoever hits one digs on.
RewardData Dig() {
  RewardData find;
  for (int tries = 0; tries < 20; tries++) {
    find = ItemLibraryManage::_instance->GetItemIDByType(DataStruct::ItemLibraryType::Shovel);
    if (find._type != MiningFind::Challenge && find._type != MiningFind::Gift) break;
  }
  return find;
}

std::string BoxOf(const RewardData& find) {
  const std::string folder = "UIPrefab/MiningBox/";
  switch (find._type) {
    case MiningFind::Challenge:
      return folder + "Item_skull";
    case MiningFind::Gold:
      return folder + "MiningBox_gold";
    case MiningFind::Diamonds:
      return folder + "MiningBox_diamond";
    case MiningFind::Gift:
      return folder + "Gift_" + std::to_string(find._number / 1000);
    case MiningFind::Chest: {
      const auto& chest = ReadChestData::_instance->GetDataByID(find._number);
      const int kind = static_cast<int>(chest.Type);
      return folder + (kind == 4   ? "MiningBox2"
                       : kind == 2 ? "MiningBox0_Diamond"
                       : kind == 1 ? "MiningBox0_Glod"
                                   : "MiningBox1_" + std::to_string(chest.Rank));
    }
    default:
      return {};
  }
}
}  // namespace

void MapItem::InitMiningAnimal() { BeginDig(&MapItem::MiningAnimal); }
void MapItem::InitTenMiningAnimal() { BeginDig(&MapItem::TenMiningAnimal); }

// A dig runs by delayed calls: they go on when the player turns to another tab.
void MapItem::BeginDig(void (MapItem::*unearth)()) {
  World::Destroy(box_);
  MapControl::_instance->ToMove(static_cast<float>(stage.Coordinate._stage_y), false);
  digging->Play();
  CallLater(&MapItem::Shake, 0.58f);
  CallLater(unearth, 1.08f);
}

void MapItem::Shake() {
  PlaySound(133);
  Punch(object, {0, -1, 0}, 0.2f, 3, 1);
}

void MapItem::MiningAnimal() {
  const RewardData find = Dig();
  box_ = GetMiningBox(find);
  PlaySound(find._type == MiningFind::Gold ? 134 : 135);
  if (box_) MoveBy(box_, {0, 1.25f, 0}, 0.6f).Ease(OutElastic);
  CallLater(
      [this, find] {
        MapControl::_instance->CloseNoTouch();
        OpenRewardPlane(find);
        World::Destroy(box_);
      },
      0.8f);
}

void MapItem::TenMiningAnimal() {
  std::vector<RewardData> finds;
  for (int i = 0; i < 10; i++) finds.push_back(Dig());
  if (MiningAwardPopUp::ISSurperReward(finds)) treasure->Play();
  PlaySound(136);
  CallLater(
      [finds] {
        MapControl::_instance->CloseNoTouch();
        MiningAwardPopUp::_instance->SetData(finds);
      },
      0.2f);
}

SceneObject* MapItem::GetMiningBox(const RewardData& find) {
  const SceneObject* model = LoadTemplate(BoxOf(find));
  if (!model) {
    Error("MapItem", "挖矿模型读取错误 类型: {} 数量或ID:{}", find._type, find._number);
    model = LoadTemplate("UIPrefab/MiningBox/MiningBox_gold");
  }
  if (MiningAwardPopUp::IsSurperReward(find)) treasure->Play();
  return model ? World::Instantiate(model, object) : nullptr;
}

// The challenge and the timed gift have buttons of their own, where the player finds them.
void MapItem::OpenRewardPlane(const RewardData& find) {
  int type = 0;
  switch (find._type) {
    case MiningFind::Gold:
      type = RewardPopUp::Gold;
      break;
    case MiningFind::Diamonds:
      type = RewardPopUp::Diamonds;
      break;
    case MiningFind::Chest:
      type = RewardPopUp::Chest;
      break;
    case MiningFind::Challenge:
    case MiningFind::Gift:
      return MiningAwardPopUp::_instance->SetData({find});
    default:
      return;
  }
  RewardPopUp::_instence->SetData(type, find._number, false);
  RewardPopUp::_instence->OpenLayer();
}
