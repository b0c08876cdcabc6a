// Turns what a hero does into clips: legs and arms move apart from each other, so that he can run
// one way and shoot another. Knows how long each clip takes.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/object/Component.h"

class Animator;
class Particles;

enum class RoleAnimationType {
  StopRun,
  StartRun,
  StartAttackState,
  StopAttackState,
  Attack,
  Attack_1,
  Skill,
  StartDie,
  StopDie,
  StartParachute,
  StopParachute,
  Upgrade,
  ChangeWeapon
};

class RoleAnimatorController : public Component {
 public:
  Ref<Particles> m_RunDust, m_CaptainLands;
  FIELDS(Optional(m_RunDust), Optional(m_CaptainLands))
  OPERATIONS(BeginsToFall, HitsTheGround, RaiseDust)

  Ref<Animator> m_Animator;
  bool m_IsRun = false, m_IsDie = false, m_IsAttackState = false, m_IsParachute = false;
  bool m_FallsHeavily = false;
  std::vector<float> m_LayerProccess;  // how far each layer is blended in: 0 to 0.5
  float m_ChangeSpeed = 10;            // of blending
  // Seconds, by the clip's name before its first "_".
  std::map<std::string, float> m_AnimationLenths;

  void PlayAnimation(RoleAnimationType type);
  float GetAnimationTime(RoleAnimationType type) const;  // 0 for what has no clip of its own
  void SetAttackAnimationSpeed(float speed);
  Routine SetLayerC(int layer, bool on);
  void Stagger();       // under a heavy blow, unless he does something else
  void GetUp();         // who comes back to life lies there first
  void Hail(bool on);   // while he waits to be picked up and has nobody to shoot at
  void FallHeavily();   // the captain, slower than others: the player feels it
  void BeginsToFall();  // called by clips
  void HitsTheGround();
  void RaiseDust();  // each time he comes down as he runs

  void Created() override;

 private:
  void Blend(RoutineHandle& running, int layer, bool on);
  RoutineHandle m_SetUpper, m_SetLower;
};
