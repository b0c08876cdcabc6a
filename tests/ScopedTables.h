// All tables and texts, as the start scene loads them, for as long as this lives.
#pragma once
#include "engine/object/World.h"
#include "game/foundation/ReadAchievementData.h"
#include "game/foundation/ReadAirdropData.h"
#include "game/foundation/ReadBossSkillTable.h"
#include "game/foundation/ReadCavernStageData.h"
#include "game/foundation/ReadChapterData.h"
#include "game/foundation/ReadChestData.h"
#include "game/foundation/ReadDefenseRelateData.h"
#include "game/foundation/ReadGiftPackage.h"
#include "game/foundation/ReadItemLibraryData.h"
#include "game/foundation/ReadMonsterTable.h"
#include "game/foundation/ReadRoleEqData.h"
#include "game/foundation/ReadRoleSkillData.h"
#include "game/foundation/ReadRolesData.h"
#include "game/foundation/ReadStageStaticData.h"
#include "game/foundation/ReadSurviveStageData.h"
#include "game/foundation/ReadTaskData.h"
#include "game/foundation/ReadTaskLibraryData.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/ReadUserData.h"

// The constructor puts the loaders on one object of the world and steps the world, the destructor
// takes that object away again. A test has to create it before it reads a table.
class ScopedTables {
 public:
  ScopedTables() : object_(World::New("LoadJsonData")) {
    Add<ReadRolesData, ReadRoleSkillData, ReadRoleEqData, ReadMonsterTable, ReadBossSkillTable,
        ReadStageStaticData, ReadChapterData, ReadCavernStageData, ReadSurviveStageData,
        ReadChestData, ReadItemLibraryData, ReadGiftPackage, ReadAirdropData, ReadTaskData,
        ReadTaskLibraryData, ReadAchievementData, ReadUserData, ReadTextConfig>();
    // Its Init is called here by hand, once the other loaders stand on the object.
    object_->Add<ReadDefenseRelateData>()->Init();
    World::Step();  // some fill at their first update
  }
  ~ScopedTables() {
    // Nothing is left to destroy if the reference has become null meanwhile; the world is stepped
    // in either case.
    if (object_ != nullptr) World::Destroy(object_);
    World::Step();
  }
  // A copy would destroy the same object a second time.
  ScopedTables(const ScopedTables&) = delete;

 private:
  // The fold over the comma adds the loaders from left to right, in the order of the list.
  template <class... Loader>
  void Add() {
    (object_->Add<Loader>(), ...);
  }
  Ref<SceneObject> object_;
};
