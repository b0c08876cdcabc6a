/*
 * Gives skill pieces their common ground: Init copies the table row into data and offers the piece
 * to its boss, and the helpers reach the boss's state, clip and prey through m_BossController.
 * That reference is set only when AddSkill accepts the piece. IsActive and IsBossDead allow for
 * its absence; Clip, Target and LookAtTarget need it.
 */
#include "game/bosses/pieces/BossSkillBase.h"

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/monsters/Prey.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(BossSkillBase, SkillPiece)

void BossSkillBase::Init(BossController* bossController, int id) {
  const DataStruct::BossSkillAttribute& row =
      ReadBossSkillTable::_Instance->AllBossSkillDataDic.At(id);
  // Attack is the one number scaled by the boss, and the scale is read here once: 200 in the row
  // with a scale of 1.5 gives 300.
  data = {.ID = row.ID,
          .Attack = ToInt64(bossController->_skill_attack_scale * static_cast<double>(row.Attack)),
          .HP_Pro = row.HP_Pro,
          .Attack_Dis = row.Attack_Dis,
          .Attack_Range = row.Attack_Range,
          .Attack_Width = row.Attack_Width,
          .CD_Time = row.CD_Time,
          .Duration = row.Duration,
          .Type = row.Type};
  if (bossController->AddSkill(*this)) m_BossController = bossController;
}

void BossSkillBase::PlaySkill() { Clip().SetState(m_SkillState, false); }

bool BossSkillBase::IsActive() const {
  return m_BossController && m_BossController->m_State == m_SkillState;
}

bool BossSkillBase::IsBossDead() const {
  return m_BossController && m_BossController->m_State == BossState::Die;
}

SkillAnimator& BossSkillBase::Clip() const { return *m_BossController->m_AnimatorController; }

SceneObject* BossSkillBase::Target() const { return m_BossController->m_FollowTarget; }

void BossSkillBase::LookAtTarget() const {
  if (!Target()) return;
  SceneObject& boss = *m_BossController->object;
  const vec3 way = Target()->Position() - boss.Position();
  // Height is dropped so that the boss turns level and does not tilt towards prey that stands
  // higher or lower.
  boss.SetForward({way.x, 0, way.z});
}

void BossSkillBase::HurtAround(vec3 place, float radius) const {
  for (SceneObject* hero : PreyIn(Circle{place, radius})) Hurt(*hero, data.Attack);
}

}  // namespace BossNew
