// What is particular to each hero and the same at every level: a line each in HeroKind.cpp.
#pragma once
#include "game/foundation/tables/RoleType.h"

enum class EffectSoundType;

// What he says: three calls that stand side by side, when he merges with another one, and when he
// dies. Some share a voice.
struct Voice {
  EffectSoundType calls, merges, dies;
};

struct HeroKind {
  const char* name;      // in the log
  const char* portrait;  // UI/RoleIcon/1/...
  const char* weapon;    // its texts: group 武器名
  Voice voice;
  const char* fells;          // the clip of a zombie that he kills
  bool pushesBack = false;    // whom he hits
  bool breaksBoards = false;  // a shield with a single hit
};

bool IsHero(DataStruct::RoleType number);
const HeroKind& KindOf(DataStruct::RoleType hero);
