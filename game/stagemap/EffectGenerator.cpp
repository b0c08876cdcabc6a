#include "game/stagemap/EffectGenerator.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/Danger.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/MapControl.h"

REGISTER(EffectGenerator, Component)
REGISTER(Fire, Component)

namespace {

constexpr vec3 kFall{0, -1, -1};  // down and towards the player
constexpr float kBlast = 1.3f;    // the ground that is marked, in sizes of a ball
constexpr float kLife = 20;       // seconds

float Draw(float low, float high) { return Chance::Float(low, high + 1); }

bool Holds(const std::vector<Ref<SceneObject>>& balls, SceneObject* one) {
  return std::ranges::find(balls, Ref<SceneObject>(one)) != balls.end();
}

// All of it scrolls with the board.
SceneObject* BoardView() { return MapControl::_instance->board; }

}  // namespace

// ------------------------------------------------------------------------------------ the rain
void EffectGenerator::Started() {
  if (_instance) return World::Destroy(object);
  _instance = this;
  DrawNextBurst();
}

void EffectGenerator::DrawNextBurst() {
  time = 0;
  randomTime = Draw(minTime, maxTime);
  randomAmount = static_cast<int>(Draw(minAmount, maxAmount));
}

void EffectGenerator::Update() {
  if (Player()._save_data.IsHard != 1) {
    for (SceneObject* ball : usingPool)
      if (ball) World::Destroy(ball);
    usingPool.clear();
    return;
  }
  if (!MapControl::_instance->is_Openmap) return;  // another tab covers the board
  time += Time::delta;
  if (time < randomTime) return;
  for (int i = 0; i < randomAmount; i++) Release();
  DrawNextBurst();
}

void EffectGenerator::Release() {
  const vec3 from{Draw(minPosX, maxPosX), PosY, Draw(minPosZ, maxPosZ)};
  const float speed = Draw(minSpeed, maxSpeed);
  SceneObject* ball = Pop(Effect, from);
  if (!ball) return;
  ball->SetScale(effectScale);
  const auto fire = ball->Get<Fire>();
  fire->velocity = speed;
  fire->InitPos = from;
  ball->Show(true);
  if (!Holds(usingPool, ball)) usingPool.push_back(ball);
  Announce(from, speed);
}

void EffectGenerator::Announce(vec3 from, float speed) {
  const vec3 way = glm::normalize(kFall);
  const auto ground = Physics::Ray(from, way);
  if (!ground) return;
  const float seconds = (from.y - ground->point.y) / speed;
  ShowDanger(Circle{ground->point, kBlast * effectScale}, seconds, BoardView());
}

SceneObject* EffectGenerator::Pop(const SceneObject* go, vec3 pos) {
  if (unUsingPool.empty()) return World::Instantiate(go, pos, kNoTurn, BoardView());
  const Ref<SceneObject> ball = unUsingPool.front();
  unUsingPool.erase(unUsingPool.begin());
  return ball;
}

void EffectGenerator::Push(SceneObject* go) {
  if (Holds(unUsingPool, go)) return;  // it hit two things at once
  if (static_cast<float>(unUsingPool.size()) > poolMaxCount)
    World::Destroy(go);
  else
    unUsingPool.push_back(go);
}

// ------------------------------------------------------------------------------------- one ball
void Fire::Created() { rigidbody = Get<FlyingBody>(); }

void Fire::Started() {
  init = World::Instantiate(effe, BoardView());
  init->Show(false);
}

void Fire::Enabled() {
  if (!init) return;  // it was just made, where it begins
  object->SetPosition(InitPos);
  init->Show(false);
}

void Fire::Update() {
  rigidbody->velocity = kFall * velocity;
  if (CountDown(lifeTime)) GiveBack();
}

void Fire::TriggerEnter(SceneObject& other) {
  if (other.Get<Fire>()) return;
  if (MapControl::_instance->is_Openmap)
    EffectSoundManager::PlaySingleMusic(EffectSoundType::爆炸音效);
  if (init) {
    init->SetPosition(object->Position());
    init->Show(true);
  }
  GiveBack();
}

void Fire::GiveBack() {
  lifeTime = kLife;
  object->Show(false);
  if (EffectGenerator::_instance) EffectGenerator::_instance->Push(object);
}

void Fire::Destroyed() {
  if (init) World::Destroy(init);
}
