// What bosses shoot. A spent bullet is gone.
#pragma once
#include <set>

#include "game/bosses/pieces/BulletBase.h"
#include "game/bosses/pieces/Lob.h"

namespace BossNew {

// Flies level, as far as it was told, and hurts whom it touches, each once.
class CrossBullet : public BulletBase {
 public:
  bool m_IsDamage = true;
  bool m_IsCross = false;  // flies on after a hit
  FIELDS(m_IsDamage, m_IsCross)

  void Enabled() override;
  void Update() override;

 private:
  std::set<SceneObject*> m_HasAttackList;  // only compared
};

// Explodes where it touches somebody, at the end of its way, or where it comes down. Its damage is
// that of its skill: without one it only makes noise.
class BoomBullet : public BulletBase {
 public:
  bool m_IsParabola = false;  // in an arc, to where its prey stood
  float m_ParabolaHeight = 10;
  bool m_IsDamage = true;
  float m_BoomRange = 5;
  float m_ParabolaPointOffset = .5f;  // how far it may miss, to every side
  FIELDS(m_IsParabola, m_ParabolaHeight, m_IsDamage, m_BoomRange, m_ParabolaPointOffset)

  void Init() override;
  void Update() override;

 protected:
  bool FliesOn();  // level; false: it met somebody, or is at its end
  std::vector<SceneObject*> HurtAll() const;

 private:
  void Boom();

  Lob m_Lob;
};

// Dazes whom it hurts. Always flies level.
class GiddinessBoomBullet : public BoomBullet {
 public:
  Ref<SceneObject> m_GiddinessBoomPrefab;  // over the dazed
  FIELDS(m_GiddinessBoomPrefab)

  void Update() override;
};

}  // namespace BossNew
