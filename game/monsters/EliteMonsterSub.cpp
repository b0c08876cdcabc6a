/*
 * Narrows an elite down to the skills listed in its AllowLoadSkillID and hides its shadow; an
 * empty list leaves it none.
 */
#include "game/monsters/EliteMonsterSub.h"

#include <algorithm>

#include "game/monsters/EliteSkillBase.h"

REGISTER(EliteMonsterSub, EliteMonsterBase)

void EliteMonsterSub::InitAttribute(int MonsterID) {
  EliteMonsterBase::InitAttribute(MonsterID);
  if (_shadow) _shadow->Show(false);
}

bool EliteMonsterSub::Knows(const EliteSkillBase& skill) const {
  const auto& known = baseAttribute.AllowLoadSkillID;
  return std::find(known.begin(), known.end(), skill.m_Id) != known.end();
}
