// A game to throw away, for tests, tools, benchmarks and the game that plays by itself. It knows
// neither the player's files nor the network, and leaves nothing behind.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/platform/Log.h"
#include "game/foundation/tables/PlayType.h"
#include "game/foundation/tables/RoleType.h"

struct RolesDataSave;

namespace trial {

// On an empty machine: with the same seed he plays the same game, whatever ran before.
void NewPlayer(LogLevel lowestShown = LogLevel::Warn);

void Quit();  // forgets all that ends with the program; the files stay

// Each quits first, and returns when the day's reset is through.
void Start();            // at the logo, as the program does
void StartProfile();     // tables and managers alone
void StartForBattles();  // with what a battle needs, for somebody who has had his lessons

struct Battle {
  int stage = 1001;
  std::optional<DataStruct::PlayType> mode = {};  // unless the stage's own
  std::vector<DataStruct::RoleType> squad = {};   // unless the last choice
  std::string scene = {};                         // unless the stage's own; the tower: among houses
};
void Choose(const Battle& battle);  // as the map does it: the next scene is this battle
void Enter(const Battle& battle);   // at its first frame

// A scene without enemies, to try heroes in.
inline constexpr const char* kQuietStreet = "../Gallery/QuietStreet";

// The squad of the running battle
void ProtectSquad();  // nobody hurts it any more
void HoldFire();      // it only walks and watches

// As if all streets up to this one were won. Twenty of them bring the epic challenge.
void PassUpTo(int last);

// All as far along their own ranks and levels (0 to 1), and dressed as who has come so far.
void Bring(const std::vector<RolesDataSave*>& heroes, float share);
// The squad as strong as a street asks, which it fights next; or with a part of that power.
void BringTo(int stage, const std::vector<DataStruct::RoleType>& squad, float part = 1);

}  // namespace trial
