#include "game/bosses/pieces/PullRolesToSelfSkill.h"

#include "game/heroes/RoleController.h"
#include "game/monsters/Prey.h"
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

void PullRolesToSelfSkill::Pull() const {
  const vec3 place = object->Position(), forward = object->Forward();
  const Box reach{place + forward * (data.Attack_Range / 2),
                  {data.Attack_Width / 2, kBoxHeight, data.Attack_Range / 2},
                  object->Rotation()};
  for (SceneObject* prey : PreyIn(reach)) {
    const auto hero = prey->Get<RoleController>();
    if (!hero) continue;
    hero->VertigoState(m_GiddinessBoomPrefab, kDazed);
    hero->MoveToPointByTime(place + forward * kBeforeFeet, kPullLasts);
  }
}

}  // namespace BossNew
