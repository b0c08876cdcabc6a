// Fire rains on the hard map: bursts of balls fall at random places of the board. Red ground shows
// where each will strike.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class FlyingBody;

class EffectGenerator : public Component {
 public:
  static inline Ref<EffectGenerator> _instance;

  // set in the scene file. What is drawn lies between a lower value and an upper one plus 1.
  Ref<SceneObject> Effect;             // a ball
  float poolMaxCount = 10;             // balls that wait to fall again
  float minTime = 0, maxTime = 0;      // seconds between two bursts
  float minAmount = 0, maxAmount = 0;  // balls in a burst
  float effectScale = 0;               // of a ball, on the board
  float minSpeed = 5, maxSpeed = 10;   // units a second, down and towards the player each
  float minPosX = -65, maxPosX = 15, PosY = 130, minPosZ = -37, maxPosZ = 170;  // where they begin
  FIELDS(Effect, poolMaxCount, minTime, maxTime, minAmount, maxAmount, effectScale, minSpeed,
         maxSpeed, minPosX, maxPosX, PosY, minPosZ, maxPosZ)

  void Started() override;  // a second one destroys itself
  void Update() override;

  SceneObject* Pop(const SceneObject* go, vec3 pos);  // none: it was destroyed while it waited
  void Push(SceneObject* go);

  std::vector<Ref<SceneObject>> unUsingPool;  // free balls
  std::vector<Ref<SceneObject>> usingPool;    // all that ever fell, the free ones too
  float time = 0, randomTime = 0;             // seconds since the last burst, and to the next one
  int randomAmount = 0;                       // balls in it

 private:
  void DrawNextBurst();
  void Release();
  void Announce(vec3 from, float speed);
};

// A ball of fire. It bursts on what it hits and waits in the generator's pool.
class Fire : public Component {
 public:
  Ref<SceneObject> effe;  // its burst
  float lifeTime = 20;    // seconds until it gives up falling
  FIELDS(effe, lifeTime)

  float velocity = 0;
  vec3 InitPos{0};  // where it begins

  void Created() override;
  void Started() override;
  void Enabled() override;
  void Update() override;
  void TriggerEnter(SceneObject& other) override;
  void Destroyed() override;

 private:
  void GiveBack();
  Ref<FlyingBody> rigidbody;
  Ref<SceneObject> init;  // its own burst, hidden until it strikes
};
