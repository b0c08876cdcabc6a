#include "game/monsters/SkillPiece.h"

#include "engine/content/Words.h"
#include "engine/time/Timers.h"

REGISTER(SkillPiece, Component)
WORDS(SkillPiece, m_SkillState, "idle run ready attack skill1 skill2 skill3 die")

void SkillPiece::CoolDown() { CountDown(m_NeedTime); }
