/*
 * Holds the fixed description of each hero and finds it by number. KindOf leads from a number to
 * its line in kHeroes, or to kNobody, and FindSkill picks one skill number from that line. A
 * SkillNumber then reads its value from a level's row through kColumns, which ties a skill type to
 * a column and a name.
 */
#include "game/foundation/tables/HeroKind.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/ReadRoleSkillData.h"

using DataStruct::RoleType;

namespace {
using enum EffectSoundType;
using Skill = EqSkill_Type;
using Unit = SkillUnit;
using Level = DataStruct::RoleSkillStruct;

// Makes one plain function for each column. They share a signature and give a float, so kColumns
// can hold them side by side whatever number type the column has.
template <auto column>
float In(const Level& level) {
  return static_cast<float>(level.*column);
}

struct Column {
  Skill type;
  float (*in)(const Level& level);
  const char* name;
};
// Searched by type, so the order is free. Shield and Defense both read the Defense column and
// differ only in name.
constexpr Column kColumns[] = {
    {Skill::Attack, In<&Level::Attack>, "Attack"},
    {Skill::Defense, In<&Level::Defense>, "Defense"},
    {Skill::Time, In<&Level::Time>, "SkillTime"},
    {Skill::Rate, In<&Level::Rate>, "Rate"},
    {Skill::Range, In<&Level::Range>, "Range"},
    {Skill::Speed, In<&Level::Speed>, "Speed"},
    {Skill::CD, In<&Level::CD>, "CD"},
    {Skill::Shield, In<&Level::Defense>, "Shield"},
    {Skill::Number, In<&Level::Number>, "Number10"},
};

// A skill type used in kHeroes but absent from kColumns is not noticed when building; it throws
// here when its value, or a name it does not bring itself, is asked for. A new type therefore
// needs its line above.
const Column& ColumnOf(Skill type) {
  const auto found = std::ranges::find(kColumns, type, &Column::type);
  if (found == std::end(kColumns)) throw std::out_of_range("a number that no skill has");
  return *found;
}

// Stands in for numbers that belong to no hero, so that KindOf can always return a reference. It
// lists no skills.
const HeroKind kNobody = {.name = "No_Role",
                          .portrait = "士兵",
                          .weapon = "",
                          .voice = {角色升级1_游戏者, 角色合成_游戏者, 角色死亡_游戏者},
                          .fells = "Die1"};
// By their numbers, from 1 on.
const HeroKind kHeroes[] = {
    {.name = "Role_MachineGun",
     .portrait = "士兵",
     .weapon = "机枪兵武器",
     .voice = {角色升级1_突击兵, 角色合成_突击兵, 角色死亡_突击兵},
     .fells = "Die2",
     .skill = {{Skill::Attack, Unit::OfUsual, 150}, {Skill::Defense, Unit::More, 50}},
     .pushesBack = true},
    {.name = "Role_Medic",
     .portrait = "护士",
     .weapon = "医务兵武器",
     .voice = {角色升级1_医疗兵, 角色合成_医疗兵, 角色死亡_医疗兵},
     .fells = "Die1",
     .skill = {{Skill::Time, Unit::Seconds, 3}}},
    {.name = "Role_Sniper",
     .portrait = "狙击手",
     .weapon = "狙击手武器",
     .voice = {角色升级1_狙击兵, 角色合成_狙击兵, 角色死亡_狙击兵},
     .fells = "Die2",
     .skill = {{Skill::Attack, Unit::More, 10}},
     .pushesBack = true},
    {.name = "Role_Rocketeer",
     .portrait = "火箭筒兵",
     .weapon = "火箭手武器",
     .voice = {角色升级1_火箭兵, 角色合成_火箭兵, 角色死亡_火箭兵},
     .fells = "Die3",
     .skill = {{Skill::Attack, Unit::OfUsual, 100}, {Skill::Number, Unit::Pieces, 5}},
     .breaksBoards = true},
    {.name = "Role_Shotgun",
     .portrait = "霰弹枪",
     .weapon = "霰弹兵武器",
     .voice = {角色升级1_霰弹兵, 角色合成_霰弹兵, 角色死亡_霰弹兵},
     .fells = "Die3",
     .skill = {{Skill::Range, Unit::Metres, 3}, {Skill::Rate, Unit::OfUsual, 150}},
     .pushesBack = true},
    {.name = "Role_Engineer",
     .portrait = "地雷兵",
     .weapon = "工兵武器",
     .voice = {角色升级1_工兵, 角色合成_工兵, 角色死亡_工兵},
     .fells = "Die3",
     .skill = {{Skill::Attack, Unit::OfUsual, 100}, {Skill::Number, Unit::Pieces, 5, 1, "Number6"}},
     .breaksBoards = true},
    {.name = "Role_Cook",
     .portrait = "厨师",
     .weapon = "厨师武器",
     .voice = {角色升级1_厨师, 角色合成_厨师, 角色死亡_厨师},
     .fells = "Die2",
     .skill = {{Skill::Time, Unit::Seconds, 10}, {Skill::Speed, Unit::More, 20}},
     .pushesBack = true},
    {.name = "Role_Scout",
     .portrait = "望远镜",
     .weapon = "侦察兵武器",
     .voice = {角色升级1_侦察兵, 角色合成_侦察兵, 角色死亡_侦察兵},
     .fells = "Die1",
     .skill = {{Skill::Attack, Unit::More, 30}, {Skill::Time, Unit::Seconds, 3}},
     .pushesBack = true},
    {.name = "Role_Hunter",
     .portrait = "猎人",
     .weapon = "猎人武器",
     .voice = {角色升级1_猎人, 角色合成_猎人, 角色死亡_猎人},
     .fells = "Die2",
     .skill = {{Skill::Time, Unit::Seconds, 3}}},
    {.name = "Role_Signalman",  // boards break only under his heavy guns
     .portrait = "通讯兵",
     .weapon = "通信兵武器",
     .voice = {角色升级1_通讯兵, 角色合成_通讯兵, 角色死亡_通讯兵},
     .fells = "Die3",
     .skill = {{Skill::Attack, Unit::OfUsual, 100}, {Skill::Number, Unit::Pieces, 5}}},
    {.name = "Role_Ninja",
     .portrait = "忍者",
     .weapon = "忍者武器",
     .voice = {角色升级1_忍者, 角色合成_忍者, 角色死亡_忍者},
     .fells = "Die1",
     .skill = {{Skill::Attack, Unit::OfUsual, 100, 10}, {Skill::CD, Unit::Countdown, 24}}},
    {.name = "Role_Player",
     .portrait = "无人机",
     .weapon = "游戏者武器",
     .voice = {角色升级1_游戏者, 角色合成_游戏者, 角色死亡_游戏者},
     .fells = "Die1",
     .skill = {{Skill::Attack, Unit::OfUsual, 100},
               {Skill::Number, Unit::Pieces, 1, 1, "Number12"}}},
    {.name = "Role_Doc",
     .portrait = "冰冻兵",
     .weapon = "冰冻兵武器",
     .voice = {角色升级1_猎人, 角色合成_医疗兵, 角色死亡_狙击兵},
     .fells = "Die2",
     .skill = {{Skill::Shield, Unit::More, 20, 100},
               {Skill::Time, Unit::Seconds, 4},
               {Skill::Range, Unit::More}},
     .breaksBoards = true},
    {.name = "Role_Magicboy",
     .portrait = "魔法师",
     .weapon = "魔法师武器",
     .voice = {角色升级1_工兵, 角色合成_火箭兵, 角色死亡_火箭兵},
     .fells = "Die2",
     .skill = {{Skill::Attack, Unit::OfUsual, 100}, {Skill::CD, Unit::Countdown, 15}},
     .breaksBoards = true},
};
// Checks the count, not the order. Two swapped lines would still build, and each of the two
// numbers would then get the other hero's name, weapon and skills.
static_assert(std::size(kHeroes) == DataStruct::kHeroNumber, "each hero needs his line here");
}  // namespace

float SkillNumber::In(const Level& level) const { return ColumnOf(type).in(level); }
// A hero's own word goes before the column's name: Role_Engineer's number is called "Number6",
// while Role_Rocketeer, who gives none, gets "Number10". Both read the same Number column.
const char* SkillNumber::Name() const { return word ? word : ColumnOf(type).name; }

// Null when the hero has no number of this type, so callers must test it: Role_Medic has Time but
// no Attack. The result points at the entry itself, not at a copy.
const SkillNumber* HeroKind::FindSkill(EqSkill_Type type) const {
  const auto found = std::ranges::find(skill, type, &SkillNumber::type);
  return found == skill.end() ? nullptr : &*found;
}

// Both ends count. KindOf relies on this test to keep its index within kHeroes.
bool IsHero(RoleType number) {
  return number >= RoleType{1} && number <= RoleType{DataStruct::kHeroNumber};
}

// Numbers begin at 1 and the array at 0: hero 3 is kHeroes[2], Role_Sniper. Hero 0, or one past
// the last, gives kNobody.
const HeroKind& KindOf(RoleType hero) {
  return IsHero(hero) ? kHeroes[static_cast<int>(hero) - 1] : kNobody;
}
