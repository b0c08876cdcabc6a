#include "game/progression/AchiveUnit.h"

#include "engine/render/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/ui/LightSweep.h"
#include "game/menus/UIDatamManager.h"
#include "game/progression/AchievementPropControl.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/RewardCell.h"

REGISTER(AchiveUnit, ProgressRow)

using DataStruct::AchievementType;

void AchiveUnit::SetData(const AchievementSave& line) {
  data = line;
  const auto& level =
      ReadAchievementData::_instance->GetDataByLevel(line._type, line._level, line._target_id);
  if (line._type == AchievementType::Role_level || line._type == AchievementType::Role_Kill_Monster)
    icon->sprite = UIDatamManager::_instance->GetRoleIcon(
        static_cast<DataStruct::RoleType>(line._target_id), UIDatamManager::Head);
  else
    icon->SetSprite(AchievementPropControl::GetAchiveIcon(level.Icon));
  GetText();
  Show({AchievementPropControl::AsTold(line, line._complete_number),
        AchievementPropControl::AsTold(line, line._need_number), line._is_complete,
        line._is_Receive},
       level._reward_list);
}

void AchiveUnit::GetText() { taskName->SetText(AchievementPropControl::GetAchiveName(data)); }

void AchiveUnit::Pay() {
  AchievementManager::_instance->ReceiveReward(data._type, data._target_id);
}

void AchiveUnit::Refill() { InformationControler::_instence->SetAchiveData(false); }
