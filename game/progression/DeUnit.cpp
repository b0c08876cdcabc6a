#include "game/progression/DeUnit.h"

#include <fmt/format.h>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/heroes/ActorCloth.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleModelControl.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/Reward.h"

REGISTER(BaseDeUnit, Component)
REGISTER(DeUnitNoModel, BaseDeUnit)
REGISTER(DeUnitModel, BaseDeUnit)

namespace {
constexpr float kComesAfter = 0.5f, kComesIn = 0.2f;  // seconds
constexpr float kGoesIn = 0.3f;                       // with the road
constexpr float kDegreesASecond = 40;
}  // namespace

void BaseDeUnit::SetData(const DataStruct::UserRewardData& data, bool isReached) {
  rewardProText->SetText(data._exp_pro == 100 ? "" : fmt::format("{}%", data._exp_pro));
  ShowReached(isReached);
}

void BaseDeUnit::ShowReached(bool isReached) {
  BgImage->sprite = isReached ? reached_sprite : ahead_sprite;
  blackLine->Show(!isReached);
  yellowLine->Show(isReached);
}

std::string BaseDeUnit::RewardText() const {
  return ::GetText("用户升级奖励", fmt::format("用户升级{}00{}奖励", LocalLevel, Index));
}

void BaseDeUnit::GetText() { rewardName->SetText(RewardText()); }

// ---------------------------------------------------------------------------------------- icons
void DeUnitNoModel::SetData(const DataStruct::UserRewardData& data, bool isReached) {
  BaseDeUnit::SetData(data, isReached);
  icon->sprite = PictureOf(FromLevel(data._data), true);
}

// --------------------------------------------------------------------------------------- heroes
void DeUnitModel::SetData(const DataStruct::UserRewardData& data, bool isReached) {
  dataType = static_cast<DataStruct::RoleType>(data._data._number);
  BaseDeUnit::SetData(data, isReached);
  const DataStruct::RolesStruct& row = Heroes().GetRoleStaticData(dataType);
  hpText->SetText(AmountText(row.HP));
  attakText->SetText(
      ToolControler::UnitConversion(RolesDataManage::AttackComputing(dataType, row)));
  if (!modelObjb) PutUp();
}

void DeUnitModel::ShowReached(bool isReached) {
  BaseDeUnit::ShowReached(isReached);
  const bool isHere = isReached || Heroes().IsRoleUnLock(dataType);  // he may come another way
  clockNode->Show(!isHere);
  unclockNode->Show(isHere);
}

void DeUnitModel::GetText() {
  rewardName->SetText(UIDatamManager::GetRoleName(dataType));
  weapenName->SetText(
      UIDatamManager::GetWeaponName(dataType, Heroes().GetRoleStaticData(dataType).Weapon_Level));
  DesSpaceText->SetText(RewardText());
}

void DeUnitModel::PutUp() {
  const Maybe<SceneObject> toy =
      LoadTemplate("parts/herotoys")->Child(static_cast<int>(dataType) - 1);
  if (!toy) return;
  modelObjb = World::Instantiate(toy, stand);
  modelObjb->Show(true);
  RoleModelControl& hero = *modelObjb->Get<RoleModelControl>();
  hero.InitRoleModel();
  ActorCloth::Instance().ChangeClothDontCombine(hero.Bones_Root, hero.Bones_List, modelObjb);
  hero.InitMaterial();
  modelObjb->SetScale(0);
  ScaleTo(modelObjb, 1, kComesIn).Delay(kComesAfter);
}

void DeUnitModel::SetModelScaleZero() {
  if (!modelObjb) return;
  StopTweens(modelObjb);  // he may still wait to come
  ScaleTo(modelObjb, 0, kGoesIn).Ease(InQuadratic);
}

void DeUnitModel::Update() {
  if (modelObjb) modelObjb->Turn(kUp, kDegreesASecond * Time::delta);
}
