// All tables and texts, as the start scene loads them, for as long as this lives.
#pragma once
#include "engine/object/World.h"
#include "game/foundation/tables/ReadAchievementData.h"
#include "game/foundation/tables/ReadAirdropData.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/foundation/tables/ReadCavernStageData.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadGiftPackage.h"
#include "game/foundation/tables/ReadItemLibraryData.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRoleSkillData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadStrengthData.h"
#include "game/foundation/tables/ReadSurviveStageData.h"
#include "game/foundation/tables/ReadTaskData.h"
#include "game/foundation/tables/ReadTaskLibraryData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/tables/ReadUserData.h"

class ScopedTables {
 public:
  ScopedTables() : object_(World::New("LoadJsonData")) {
    Add<ReadRolesData, ReadRoleSkillData, ReadRoleEqData, ReadMonsterTable, ReadBossSkillTable,
        ReadStageStaticData, ReadChapterData, ReadCavernStageData, ReadSurviveStageData,
        ReadChestData, ReadItemLibraryData, ReadGiftPackage, ReadAirdropData, ReadTaskData,
        ReadTaskLibraryData, ReadAchievementData, ReadUserData, ReadDefenseRelateData,
        ReadStrengthData, ReadTextConfig>();
    World::Step();  // some fill at their first update
  }
  ~ScopedTables() {
    if (object_ != nullptr) World::Destroy(object_);
    World::Step();
  }
  ScopedTables(const ScopedTables&) = delete;

 private:
  template <class... Loader>
  void Add() {
    (object_->Add<Loader>(), ...);
  }
  Ref<SceneObject> object_;
};
