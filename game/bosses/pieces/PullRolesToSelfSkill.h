// Pulls all heroes before it to its feet, where they stand dazed.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class PullRolesToSelfSkill : public BossSkillBase {
 public:
  Ref<SceneObject> m_GiddinessBoomPrefab;  // over the dazed
  FIELDS(m_GiddinessBoomPrefab)

  void PlaySkill() override;

 private:
  void Pull() const;
};

}  // namespace BossNew
