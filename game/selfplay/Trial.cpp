#include "game/selfplay/Trial.h"

#include "engine/content/Load.h"
#include "engine/platform/Answers.h"
#include "engine/platform/Files.h"
#include "engine/play/Driver.h"
#include "game/foundation/facade/SdkFuc.h"
#include "game/heroes/kinds/CookerLogic.h"
#include "game/heroes/kinds/DoctorLogic.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/BrantleSDK.h"
#include "game/services/LocalPeer.h"

namespace trial {

namespace {
constexpr int kFramesToWake = 60;
constexpr int kAfterTheLessons = 5;
}  // namespace

void NewPlayer(LogLevel lowestShown) {
  SetLogLevel(lowestShown);
  Quit();
  UseThrowAwayFolder();
  UseLocalPeer();
}

void Quit() {
  World::Reset();
  drive::Stick(0, 0);
  DropAnswers();
  SdkHelper::Reset();
  BrantleSDK::Reset();
  for (SquadSkill* skill : {&DoctorLogic::_shield, &CookerLogic::_run})
    *skill = {{skill->_skill_cd}};
}

void Start() {
  Quit();
  drive::Load("Loding");
  drive::Frames(kFramesToWake);
}

void StartProfile() {
  Quit();
  World::Instantiate(LoadTemplate("Prefab/LoadJsonData"));
  drive::Frames(kFramesToWake);
}

void StartForBattles() {
  StartProfile();
  for (const char* lasting : {"UIPrefab/Loading", "UIPrefab/Waiting"})
    World::Instantiate(LoadTemplate(lasting))->Keep();
  PlayerDataManage::_instance->SetNavalGuideStep(kAfterTheLessons);
}

}  // namespace trial
