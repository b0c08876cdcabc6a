// The fixture for rules that need no screen: a new player with all that is saved of him.
#pragma once
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "tests/support/TestMachine.h"

class ProfileTest : public TestMachine {
 protected:
  void SetUp() override {
    Chance::Seed(7);
    StartGame();
  }
  void TearDown() override { World::Reset(); }

  void StartGame() { trial::StartProfile(); }  // again: as after quitting
  PlayerDataManage& Player() { return *PlayerDataManage::_instance; }
  RolesDataManage& Heroes() { return *RolesDataManage::_instance; }
};
