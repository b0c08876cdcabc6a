// Comes behind its front door. Bullets only rattle it; rockets, mines and magic knock boards out
// of it, and after the last one it is a zombie like any other.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/monsters/CommonMonsterBase.h"

class BossBlood;

class ShieldMonster : public CommonMonsterBase {
 public:
  // set in the template
  Ref<SceneObject> m_BloodUI;              // its bars
  Ref<SceneObject> m_DiscardShieldEffect;  // the door flies apart
  std::string _bare_model;                 // what it looks like then
  int _shield_number = 5;
  FIELDS(m_BloodUI, m_DiscardShieldEffect, _bare_model, _shield_number)

  bool m_HasShield = true;

  ShieldMonster() { rest_ = 1; }
  void Created() override;
  void StartDetectionPlayer() override;
  void MonsterBeHit(int64_t _attack_hp, RoleType _type, float _repel_number) override;

 protected:
  void Chase() override;
  void Wander() override;
  void ShowWound(int64_t wound) override;  // its bar does

 private:
  bool Breaks(RoleType hero);
  void LoseBoard();
  Ref<BossBlood> m_Blood;
  int _other_attack_number = 0;  // hits that only rattled it
  double last_rattle_ = 0;       // game time, as below
  double holds_until_ = 0;       // then the next hit breaks a board
};
