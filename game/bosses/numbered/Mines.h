// What bosses throw that bursts: the miner's mines and the cannoneer's shells. Who throws one gives
// it its row and says where to.
#pragma once
#include "engine/object/Component.h"
#include "game/bosses/numbered/Spots.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/monsters/Prey.h"

enum class EffectSoundType;

class BossBomb : public Component {
 public:
  Ref<SceneObject> BoombParticle;
  FIELDS(BoombParticle)

  DataStruct::BossSkillAttribute skillData;

 protected:
  Ref<SceneObject> danger_;  // red ground where it will land
  void Burst(EffectSoundType sound);
  void HitAround(Whom whom, float radius, int64_t damage);
  void BurstAt(SceneObject& other);  // it ran into somebody: only he is hit
};

// Slides over the ground; bursts at its end or at whoever is in its way.
class Skill1LandMineMove : public BossBomb {
 public:
  void StartMove(vec3 point);
  void TriggerEnter(SceneObject& other) override { BurstAt(other); }

 private:
  void Arrive();
};

// Comes down in a curve, ticks for two seconds.
class Skill2LandMineMove : public BossBomb {
 public:
  Ref<SceneObject> TimeCountParticle;
  FIELDS(TimeCountParticle)

  void SetTargetAndMove(vec3 point);
  void Update() override;
  void DelayBoomb();

 protected:
  virtual float Radius() const { return skillData.Attack_Range; }
  virtual int64_t Damage() const { return skillData.Attack; }

 private:
  ArcFlight flight_;
};

// One of three that fall out when the miner lands: weaker than his leap.
class Skill3LandMineMove : public Skill2LandMineMove {
 public:
  // set in the template
  float reach = 0, share = 0;  // of the leap's damage
  FIELDS(reach, share)

 protected:
  float Radius() const override { return reach; }
  int64_t Damage() const override;
};

// Goes up high, comes down whistling.
class Skill1BulletMove : public BossBomb {
 public:
  void SetTargetAndMove(vec3 point);
  void Update() override;
  void TriggerEnter(SceneObject& other) override { BurstAt(other); }

 private:
  ArcFlight flight_;
};
