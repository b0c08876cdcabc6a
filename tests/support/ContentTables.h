// The delivered tables, and a few questions that several rules ask. Here a warning fails the test,
// as an error does everywhere.
#pragma once
#include <gtest/gtest.h>

#include "engine/platform/Log.h"
#include "game/selfplay/ScopedTables.h"

class ContentTables : public testing::Test {
 protected:
  ~ContentTables() override {
    for (const LogLine& line : log_.Lines())
      if (line.level == LogLevel::Warn) ADD_FAILURE() << line.source << ": " << line.text;
  }
  static bool IsHero(int type) { return type >= 1 && type <= DataStruct::kHeroNumber; }
  static bool IsChest(int id) { return ReadChestData::_instance->ChestDataList.Contains(id); }
  static bool IsEquipment(int id) { return ReadRoleEqData::_instance->RoleEqDataList.Contains(id); }

 private:
  LogRecorder log_;
  ScopedTables tables_;
};
