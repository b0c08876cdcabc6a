// Between a SkilledMonster and its clips: it tells the Animator what to play, and the clips call
// back at the frames where a blow lands, a skill acts, a leap begins or all is done. Skills write
// its fields before their clip begins.
//
// A clip: AnimationResponseState 3 (attack) or 4 to 6 (skill) at 0, its blows, and -1 at the end.
// Without the last one its owner stands still for ever.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/monsters/Prey.h"
#include "game/monsters/SkilledMonster.h"

class SkillAnimator : public Component {
 public:
  OPERATIONS(AnimationResponseState, SetAnimatorState, SphereHit, SphereHitAndRepulsion, RectHit,
             RectHitAndRepulsion, StartMove, StartForwardMove, SetBDown, EndMove,
             SetTransformToFollowTarget, TransferToPoint, DisableAgent, EnableAgent, ShakeCamera,
             PlaySkillAction, EnableMono, DiableMono, PlayAudio, PlaySustainAudio, StopSustainAudio,
             ClimbsOut, BeginsToFall, HasFallen)

  static constexpr float kStopsBefore = 1.6f;  // units: a dash, before its end

  void Init(SkilledMonster* owner, Animator* animator);
  void SetState(EliteState state, bool wor);  // wor: it walks
  void Rebirth();                             // back on its feet

  std::function<void()> m_SkillAction;  // what PlaySkillAction does
  float m_MoveSpeed = 0;                // of its leaps and dashes
  vec3 m_TargetPoint{0};                // where to
  std::vector<vec3> m_Path;             // a dash keeps to it, where there is one
  vec3 m_AttackOriginPoint{0};          // the middle of a skill's blows;
  bool m_IsSelfOriginPoint = false;     // they are around its owner instead,
  float m_HitCenterForwardOffset = 0;   // ahead by this part of their size
  Ref<Component> m_Mono;                // what EnableMono and DiableMono switch
  bool m_IsMove = false;                // a straight dash runs
  float m_SpeedOffset = 0;              // 1 / duration of the running move

  // Called by clips
  void AnimationResponseState(int state);  // an EliteState begins; -1: done
  void SetAnimatorState(int state);        // plays it, the owner's state stays
  void SphereHit() { Hit({}); }            // before it
  void SphereHitAndRepulsion() { Hit({.pushes = true}); }
  void RectHit() { Hit({.isBox = true}); }  // around the middle, as long as it reaches
  void RectHitAndRepulsion() { Hit({.isBox = true, .pushes = true}); }
  void StartMove(float duration);  // to m_TargetPoint; negative: straight, positive: in a hop
  void StartForwardMove(float duration);  // where it looks, until EndMove
  void SetBDown() { m_IsBDown = true; }   // the hop comes down
  void EndMove();
  void SetTransformToFollowTarget();  // remembers the place before its prey
  void TransferToPoint();             // and is there
  void DisableAgent();
  void EnableAgent();
  void ShakeCamera();
  void PlaySkillAction();
  void EnableMono() { SwitchMono(true); }
  void DiableMono() { SwitchMono(false); }
  void PlayAudio(std::string sound);  // by name
  void PlaySustainAudio(std::string sound);
  void StopSustainAudio(std::string sound);
  void ClimbsOut() { m_Owner->ClimbsOut(); }
  void BeginsToFall() { m_Owner->BeginsToFall(); }
  void HasFallen() { m_Owner->HasFallen(); }

  void Update() override;

 protected:
  struct Shape {
    bool isBox = false, pushes = false;
    float angle = 0;  // 0: as its owner's kind has it
    bool isNarrow = false;
  };
  void Hit(const Shape& shape);
  virtual void Warn();  // red ground where the next blow of the running clip will land

  // Where elites and bosses differ
  virtual void Fall();
  virtual Whom Prey() const = 0;
  virtual bool IsHarmless() const { return false; }
  virtual float AngleOf(const SkillPiece* skill, const Shape& shape) const = 0;
  virtual float BeforePrey() const = 0;  // units, after a teleport

  Ref<SkilledMonster> m_Owner;
  Ref<Animator> m_Animator;

 private:
  void PlayEffect(EliteState state);
  void PlayLater(const std::vector<Ref<SkillEffectBase>>& effects,
                 const std::vector<float>& delays);
  void ShowLater(const std::vector<Ref<SceneObject>>& effects, const std::vector<float>& delays);
  struct Area {
    Box box;
    Cone cone;
  };
  Area AreaOf(const Shape& shape);
  void Aim(const Shape& shape, bool isSkill, float size);
  void Hop();
  void FollowPath(float step);
  void SwitchMono(bool on);

  vec3 m_TransferPosition{0};
  bool m_IsBMove = false, m_IsBDown = false, m_IsForwardMove = false;
  float m_InitDistance = 0;  // to m_TargetPoint when the move began
};
