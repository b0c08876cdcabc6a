#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/rewards/Reward.h"
#include "game/rewards/RewardPopUp.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapItem.h"
#include "game/stagemap/MiningAwardPopUp.h"
#include "game/stagemap/OpenChallengePop.h"

using DataStruct::ChestType;
using DataStruct::RewardData;

namespace {
constexpr float kShovelStrikes = 0.58f, kDustSettles = 0.5f;  // seconds
constexpr float kFindIsShown = 0.8f, kTenFindsWait = 0.2f;
constexpr float kBoxScale = 1.8f, kGiftScale = 2.6f;
constexpr float kBoxRises = 10;  // units of the board
constexpr int kManyDigs = 10;
const std::string kBoxes = "UIPrefab/MiningBox/";

std::string BoxOfChest(const DataStruct::ChestStruct& chest) {
  if (chest.Type == ChestType::ROLE_EQ) return "MiningBox2";
  if (chest.Type == ChestType::CHEST_DIAMOND) return "MiningBox0_Diamond";
  if (chest.Type == ChestType::CHEST_GOlD) return "MiningBox0_Glod";
  return "MiningBox1_" + std::to_string(chest.Rank);
}

std::string BoxOf(const RewardData& find) {
  switch (find._type) {
    case MiningFind::Challenge:
      return "Item_skull";
    case MiningFind::Gold:
      return "MiningBox_gold";
    case MiningFind::Diamonds:
      return "MiningBox_diamond";
    case MiningFind::Chest:
      return BoxOfChest(ReadChestData::_instance->GetDataByID(find._number));
    case MiningFind::Medals:
      return "MiningBox2";
    case MiningFind::Gift:
      return "Gift_" + std::to_string(MiningFind::GiftKind(find._number));
    default:
      return {};
  }
}
}  // namespace

void MapItem::InitMiningAnimal() {
  BeginDig();
  StartRoutine(&MapItem::MiningAnimal);
}

void MapItem::InitTenMiningAnimal() {
  BeginDig();
  StartRoutine(&MapItem::TenMiningAnimal);
}

void MapItem::BeginDig() {
  DestroyMiningBox();
  MapControl::_instance->ToMove(static_cast<float>(Coordinate._stage_y), false);
  temp_MiningEffect->Show(true);
  temp_MapClickEffect->Get<Animator>()->Play("Dig", 1);
}

void MapItem::Strike() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挖掘);
  Punch(object, {0, -1, 0}, 0.2f, 3, 1);
}

Routine MapItem::MiningAnimal() {
  co_await Seconds(kShovelStrikes);
  Strike();
  co_await Seconds(kDustSettles);
  temp_MiningEffect->Show(false);
  const RewardData find = DrawFinds(1).front();
  temp_MiningBox = GetMiningBox(find);
  PlayMiningSound(find);
  MoveBy(temp_MiningBox, {0, kBoxRises / scale_.y, 0}, 0.6f).Ease(OutElastic);
  co_await Seconds(kFindIsShown);
  MapControl::_instance->CloseNoTouch();
  OpenRewardPlane(find);
  DestroyMiningBox();
}

Routine MapItem::TenMiningAnimal() {
  co_await Seconds(kShovelStrikes);
  Strike();
  co_await Seconds(kDustSettles);
  temp_MiningEffect->Show(false);
  const std::vector<RewardData> finds = DrawFinds(kManyDigs);
  if (MiningAwardPopUp::ISSurperReward(finds)) temp_Mining_Gift_Effect->Get<Particles>()->Play();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挖掘掉落3);
  co_await Seconds(kTenFindsWait);
  MapControl::_instance->CloseNoTouch();
  MiningAwardPopUp::_instance->SetData(finds);
}

// Shovels and finds reach the disk together.
std::vector<RewardData> MapItem::DrawFinds(int shovels) {
  std::vector<RewardData> finds;
  for (int i = 0; i < shovels; i++) finds.push_back(GetMiningData());
  Player().shovelsInTheGround = std::max(Player().shovelsInTheGround - shovels, 0);
  Player().SaveData(false);
  return finds;
}

// The draw grants what it finds.
RewardData MapItem::GetMiningData() {
  return ItemLibraryManage::_instance->GetItemIDByType(DataStruct::ItemLibraryType::Shovel);
}

SceneObject* MapItem::GetMiningBox(const RewardData& find) {
  const std::string name = BoxOf(find);
  const SceneObject* model = name.empty() ? nullptr : LoadTemplate(kBoxes + name);
  if (!model) {
    Error("MapItem", "挖矿模型读取错误 类型: {} 数量或ID:{}", find._type, find._number);
    model = LoadTemplate(kBoxes + "MiningBox_gold");
  }
  const bool isGift = find._type == MiningFind::Gift;
  if (name == "MiningBox2") temp_Mining_Eq_Effect->Get<Particles>()->Play();
  if (isGift) temp_Mining_Gift_Effect->Get<Particles>()->Play();
  SceneObject* box = Attach(model, 0, 180);
  box->SetScale(box->Scale() * (isGift ? kGiftScale : kBoxScale));
  return box;
}

void MapItem::PlayMiningSound(const RewardData& find) {
  switch (find._type) {
    case MiningFind::Gold:
      return EffectSoundManager::PlaySingleMusic(EffectSoundType::挖掘掉落1);
    case MiningFind::Diamonds:
    case MiningFind::Chest:
    case MiningFind::Gift:
      return EffectSoundManager::PlaySingleMusic(EffectSoundType::挖掘掉落2);
    case MiningFind::Medals:
      return EffectSoundManager::PlaySingleMusic(EffectSoundType::挖掘掉落3);
  }
}

// What the reward card cannot show comes on the card of the finds.
void MapItem::OpenRewardPlane(const RewardData& find) {
  if (find._type == MiningFind::Challenge) return OpenChallengePop::_instence->OpenLayer();
  if (find._type == MiningFind::Gift) return OpenChallengePop::_instence->OpenLayer(find._number);
  if (find._type == MiningFind::Medals) return MiningAwardPopUp::_instance->SetData({find});
  const Reward reward = FromLoot(find);
  if (reward.kind == RewardKind::None || reward.kind == RewardKind::Shovels) return;  // not paid
  RewardPopUp::_instence->SetData(reward, false);
  RewardPopUp::_instence->OpenLayer();
}

// It is seen until the popup covers it.
void MapItem::DestroyMiningBox() { World::Destroy(std::exchange(temp_MiningBox, {}).get(), 0.2f); }
