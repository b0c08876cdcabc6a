// Between an elite and its clips: it tells the Animator what to play, and the clips call back at
// the frames where a blow lands, a skill acts or the elite is done.
#pragma once
#include <functional>
#include <string>

#include "game/monsters/EliteMonsterBase.h"

class EliteAnimatorController : public Component {
 public:
  OPERATIONS(AnimationResponseState, SphereHit, SphereHitAndRepulsion, RectHit, RectHitAndRepulsion,
             PlaySkillAction, SetTransformToFollowTarget, TransferToPoint, DisableAgent,
             EnableAgent, ShakeCamera, PlayAudio)

  void Init(EliteMonsterBase* eliteMonsterBase, Animator* animator);
  void SetState(EliteState eliteState, bool wor);  // wor: it walks
  std::function<void()> m_SkillAction;  // what the running skill does when its clip says so

  // Called by clips
  void AnimationResponseState(int state);  // an EliteState begins; -1: done
  void SphereHit() { Hit({}); }            // before it
  void SphereHitAndRepulsion() { Hit({.pushes = true}); }
  void RectHit() { Hit({.isBox = true}); }  // around it, as long as it reaches
  void RectHitAndRepulsion() { Hit({.isBox = true, .pushes = true}); }
  void PlaySkillAction();
  void SetTransformToFollowTarget();  // remembers the place before its prey
  void TransferToPoint();             // and is there
  void DisableAgent();
  void EnableAgent();
  void ShakeCamera();
  void PlayAudio(std::string sound);  // by name

 private:
  struct Shape {
    bool isBox = false, pushes = false;
  };
  void Hit(Shape shape);
  void Fall();
  void ShowEffects(const std::vector<Ref<SceneObject>>& effects, const std::vector<float>& delays);

  Ref<EliteMonsterBase> m_EliteMonsterBase;
  Ref<Animator> m_Animator;
  vec3 m_TransferPosition{0};
};
