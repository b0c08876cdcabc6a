// Throws darkness at its prey. Where it bursts everybody is blind for a while, and the player sees
// little more than his captain. It hurts nobody, but MoveKillSkill kills whoever is in it.
#pragma once
#include "engine/render/PostProcess.h"
#include "game/bosses/pieces/DashSkills.h"
#include "game/monsters/Prey.h"

class Particles;

namespace BossNew {

// One for each such boss, thrown again and again.
class MaskBullet : public Component {
 public:
  // set in the template
  Ref<SceneObject> m_MaskImage;       // over the whole screen, for players without visual effects
  Ref<SceneObject> m_MaskFlagPrefab;  // over a blind hero, and where he would be killed
  float m_MoveSpeed = 1;              // flights a second
  Ref<Particles> m_BoomEffect;
  Ref<SceneObject> m_Bullet;  // what flies
  FIELDS(m_MaskImage, m_MaskFlagPrefab, m_MoveSpeed, m_BoomEffect, m_Bullet)

  void Init(float duration, vec3 shootPoint, vec3 targetPoint, float hitDistance);
  void Created() override;
  void Update() override;
  void Destroyed() override;
  bool Covers(const SceneObject& hero) const;
  bool IsDark() const { return m_BoomFlag; }

 private:
  void Fly();
  void Land();
  void Mark();
  void CloseView(bool on);
  void SetView(float closed);

  std::vector<Ref<SceneObject>> m_Checks;    // who is in it
  std::vector<Ref<SceneObject>> m_MaskFlag;  // markers, some of them hidden
  vec3 m_ShootPoint{0}, m_TargetPoint{0};
  float m_HitDistance = 0, m_Duration = 5;
  float m_Time = 0;         // of the flight, which lasts 1; then seconds since
  Ref<SceneObject> m_View;  // the one image that is shown
  bool m_BoomFlag = false;  // it has burst and still lasts
  float m_Closed = 0;       // the view, 0 to 1
  // Of the picture. All scenes share it, and it outlives them. Whoever closes the view first keeps
  // how it was, for all who close it with him.
  PostProcessProfile::Vignette* m_Vignette = nullptr;
  static inline float m_OpenIntensity = 0;
  static float Darkest();
};

class MaskSkill : public BossSkillBase {
 public:
  Ref<MaskBullet> m_MaskBullet;
  Ref<SceneObject> m_Hand;
  FIELDS(m_MaskBullet, m_Hand)

  void Init(BossController* bossController, int id) override;
  void PlaySkill() override;
  void Update() override;
  void Destroyed() override;

 private:
  void Throw() const;
};

// A lunge whose blow kills at once whoever is blind. As long as it is dark, a skull stands on its
// red ground.
class MoveKillSkill : public MoveAttackSkill {
 public:
  void PlaySkill() override;
  void Announce() override;

 protected:
  const char* BlowEvent() const override { return "PlaySkillAction"; }

 private:
  void KillOrHit() const;
};

}  // namespace BossNew
