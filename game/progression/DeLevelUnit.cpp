#include "game/progression/DeLevelUnit.h"

#include "engine/object/World.h"
#include "engine/ui/Text.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/DeUnit.h"
#include "game/rewards/Reward.h"

REGISTER(DeLevelUnit, Component)

namespace {
constexpr float kGiftX = 56, kBegin = 391,
                kPercent = -7.64f;  // 0 % at the row's top, 100 at its end
}  // namespace

void DeLevelUnit::SetData(const DataStruct::UserStruct& row) {
  const PlayerSaveData& player = Player()._save_data;
  level = row.Level;
  lvText->SetText("LV" + std::to_string(level + 1));
  const auto isReached = [&](int64_t percent) {
    if (player._user_level != level) return player._user_level > level;
    return row.Exp > 0 && 100 * player._user_exp >= percent * row.Exp;
  };

  for (const Ref<BaseDeUnit>& old : deUnitList) World::Destroy(old->object);
  deUnitList.clear();
  for (int i = 0; i < row._reward_list.Count(); i++) {
    const DataStruct::UserRewardData& gift = row._reward_list[i];
    SceneObject* made = World::Instantiate(
        FromLevel(gift._data).kind == RewardKind::Hero ? unitModel : unitNoModel, listParent);
    made->SetLocalPosition({kGiftX, kBegin + kPercent * static_cast<float>(gift._exp_pro), 0});
    made->Show(true);
    BaseDeUnit& unit = *made->Get<BaseDeUnit>();
    unit.LocalLevel = level;
    unit.Index = i + 1;
    unit.SetData(gift, isReached(gift._exp_pro));
    deUnitList.emplace_back(&unit);
  }
  GetText();
}

void DeLevelUnit::GetText() {
  for (const Ref<BaseDeUnit>& unit : deUnitList) unit->GetText();
}

void DeLevelUnit::HadeLayerModelUnit() {
  for (const Ref<BaseDeUnit>& unit : deUnitList) unit->SetModelScaleZero();
}
