#include "game/battle/HeroDamage.h"

#include "game/battle/Mode.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/tables/ReadStrengthData.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"

namespace {

bool IsFirstLesson() {
  const NavalGuideControler* tutorial = NavalGuideControler::_instence;
  return tutorial && tutorial->GuideStep == 0 && NavalGuideControler::IsLevelOneGuide();
}

}  // namespace

float DamageFactor(float otherwise) {
  if (!UIDatamManager::_instance) return otherwise;
  const bool isLesson = IsFirstLesson();
  const int stage = isLesson ? kFirstStage : FoughtTile();
  const auto* easy = ReadStrengthData::_instance->firstStages.Find(stage);
  return easy && (isLesson || stage != kFirstStage) ? easy->Damage : otherwise;
}
