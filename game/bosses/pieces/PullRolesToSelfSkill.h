// Pulls all heroes before it to its feet, where they stand dazed.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"
#include "game/monsters/Prey.h"

namespace BossNew {

class PullRolesToSelfSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_GiddinessBoomPrefab;  // over the dazed
  FIELDS(m_GiddinessBoomPrefab)

  void PlaySkill() override;
  void Announce() override;

 private:
  Box Reach() const;
  void Pull() const;
};

}  // namespace BossNew
