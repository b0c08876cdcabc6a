// What is particular to each hero and the same at every level: a line each in HeroKind.cpp.
#pragma once
#include <vector>

#include "game/foundation/tables/RoleType.h"

namespace DataStruct {
struct RoleSkillStruct;
}
enum class EffectSoundType;

// What he says: three calls that stand side by side, when he merges with another one, and when he
// dies. Some share a voice.
struct Voice {
  EffectSoundType calls, merges, dies;
};

// What a number of a skill is. Its column in role_skill and its word on the page stand in
// HeroKind.cpp.
enum class EqSkill_Type { Attack, Defense, Time, Rate, Range, Speed, CD, Shield, Number };

// What a number of a skill counts, and so how pages write it and what the fight gets.
enum class SkillUnit {
  More,       // "+20%": so much more, or so big a part. The fight gets .2
  OfUsual,    // "150%" of what he does without the skill. The fight gets 1.5
  Seconds,    // "3s"
  Countdown,  // "24s" until he can do it again; levels take off some
  Metres,     // "+3"
  Pieces      // "5": his word says what
};

// A number of a hero's skill, which grows with the level of his hat.
struct SkillNumber {
  EqSkill_Type type;
  SkillUnit unit;
  float first = 0;             // without a level
  float step = 1;              // what a 1 in the table adds
  const char* word = nullptr;  // his own one for it, a text of group "UI"
  float In(const DataStruct::RoleSkillStruct& level) const;  // as it stands in the table
  const char* Name() const;                                  // on the page: a text of group "UI"
  bool IsPercent() const { return unit == SkillUnit::More || unit == SkillUnit::OfUsual; }
};

struct HeroKind {
  const char* name;      // in the log
  const char* portrait;  // UI/RoleIcon/1/...
  const char* weapon;    // its texts: group 武器名
  Voice voice;
  const char* fells;               // the clip of a zombie that he kills
  std::vector<SkillNumber> skill;  // in the order of his page
  bool pushesBack = false;         // whom he hits
  bool breaksBoards = false;       // a shield with a single hit

  const SkillNumber* FindSkill(EqSkill_Type type) const;  // null: his has no such number
};

bool IsHero(DataStruct::RoleType number);
const HeroKind& KindOf(DataStruct::RoleType hero);
