#include "game/bosses/pieces/PullRolesToSelfSkill.h"

#include "engine/physics/Collider.h"
#include "game/heroes/RoleController.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(PullRolesToSelfSkill, BossSkillBase)

namespace {
constexpr float kBoxHeight = 3;                // to either side
constexpr float kDazed = 2, kPullLasts = .1f;  // seconds
constexpr float kBeforeFeet = 2;
}  // namespace

void PullRolesToSelfSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { Pull(); };
  BossSkillBase::PlaySkill();
}

void PullRolesToSelfSkill::Announce() { m_BossController->Warn(Reach(), "PlaySkillAction"); }

Box PullRolesToSelfSkill::Reach() const {
  return Ahead(*object, data.Attack_Range, data.Attack_Width / 2, kBoxHeight);
}

void PullRolesToSelfSkill::Pull() const {
  for (SceneObject* prey : PreyIn(Reach())) {
    const auto hero = prey->Get<RoleController>();
    if (!hero) continue;
    hero->VertigoState(m_GiddinessBoomPrefab, kDazed);
    // A place that its feet can reach: between the trees beside it nobody would get out again.
    const vec3 feet = hero->Get<CharacterCapsule>()->PlaceAfter(object->Position(),
                                                                object->Forward() * kBeforeFeet);
    hero->MoveToPointByTime(feet, kPullLasts);
  }
}

}  // namespace BossNew
