/*
 * Brings thrown bombs to their place and bursts them. The thrower sets skillData first and then
 * calls StartMove or SetTargetAndMove, as the damage comes from that row. A tween or Update does
 * the moving. At the end HitAround hurts those in a circle, while BurstAt hurts just the one it
 * ran into; both ways finish in Burst, which destroys the bomb.
 */
#include "game/bosses/numbered/Mines.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "engine/time/Tween.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/Danger.h"

REGISTER(BossBomb, Component)
REGISTER(Skill1LandMineMove, BossBomb)
REGISTER(Skill2LandMineMove, BossBomb)
REGISTER(Skill3LandMineMove, Skill2LandMineMove)
REGISTER(Skill1BulletMove, BossBomb)

namespace {
constexpr float kSlides = .5f, kTicks = 2;  // seconds
constexpr float kBombBurstStays = 3;
constexpr int kMinePoints = 40, kShellPoints = 100;
}  // namespace

void BossBomb::Burst(EffectSoundType sound) {
  // A shell keeps its red ground here because it can burst on somebody before that ground's time
  // is up. Ticking mines leave danger_ empty, and theirs runs out by itself.
  if (danger_) World::Destroy(danger_);
  ShowEffect(BoombParticle, object->Position(), kBombBurstStays);
  EffectSoundManager::PlaySingleMusic(sound);
  World::Destroy(object);
}

void BossBomb::HitAround(Whom whom, float radius, int64_t damage) {
  if (damage <= 0) return;
  for (SceneObject* prey : PreyIn(Circle{object->Position(), radius}, whom)) Hurt(*prey, damage);
}

void BossBomb::BurstAt(SceneObject& other) {
  // Touching anything else, such as the ground, does not set it off.
  if (!other.HasTag("Player") && !other.HasTag("DefenseTower")) return;
  Hurt(other, skillData.Attack);
  Burst(EffectSoundType::爆炸_小);
}

// ------------------------------------------------------------------------------------- slides
void Skill1LandMineMove::StartMove(vec3 point) {
  MoveWorldTo(object, point, kSlides).Then(this, [this] { Arrive(); });
}

void Skill1LandMineMove::Arrive() {
  HitAround(Whom::Heroes, skillData.Attack_Range, skillData.Attack);
  Burst(EffectSoundType::爆炸_小);
}

// -------------------------------------------------------------------------------------- ticks
void Skill2LandMineMove::SetTargetAndMove(vec3 point) {
  flight_.Begin(object->Position(), point, kUp * static_cast<float>(Chance::Int(5, 10)),
                kMinePoints, kMinePoints - 1);
  // The ground stays red through flight and ticking: a flight of .8 seconds gives 2.8.
  ShowDanger(Circle{point, Radius()}, flight_.Seconds() + kTicks);
}

void Skill2LandMineMove::Update() {
  // This relies on Fly telling of the landing in one frame only; otherwise later frames would plan
  // further bursts.
  if (!flight_.Fly(*object)) return;
  TimeCountParticle->Show(true);
  CallLater(&Skill2LandMineMove::DelayBoomb, kTicks);
}

void Skill2LandMineMove::DelayBoomb() {
  HitAround(Whom::HeroesAndTower, Radius(), Damage());
  Burst(EffectSoundType::爆炸_中);
}

int64_t Skill3LandMineMove::Damage() const {
  // A share of .5 and an attack of 300 make 150.
  return ToInt64(share * static_cast<float>(skillData.Attack));
}

// ----------------------------------------------------------------------------------- whistles
void Skill1BulletMove::SetTargetAndMove(vec3 point) {
  const vec3 bend(Chance::Int(-5, 5), Chance::Int(20, 25), Chance::Int(-5, 5));
  flight_.Begin(object->Position(), point, bend, kShellPoints, kShellPoints - 1);
  danger_ = ShowDanger(Circle{point, skillData.Attack_Range}, flight_.Seconds());
}

void Skill1BulletMove::Update() {
  if (!flight_.Fly(*object)) return;
  HitAround(Whom::Heroes, skillData.Attack_Range, skillData.Attack);
  Burst(EffectSoundType::爆炸_小);
}
