#include "game/monsters/Prey.h"

#include "engine/navigation/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/Walls.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"

namespace {

constexpr float kPush = 3, kFromWall = .05f;

Who TagsOf(Whom whom) {
  if (whom == Whom::HeroesAndTower) return {"Player", "DefenseTower"};
  return whom == Whom::TowerElseHeroes && Tower() ? "DefenseTower" : "Player";
}

}  // namespace

Box Ahead(const SceneObject& who, float reach, float halfWidth, float halfHeight) {
  return {who.Position() + who.Forward() * (reach / 2),
          {halfWidth, halfHeight, reach / 2},
          who.Rotation()};
}

SceneObject* Captain() {
  const SoldierMgr* squad = SoldierMgr::_instance;
  return squad && squad->_captain ? squad->_captain->object : nullptr;
}

SceneObject* Tower() {
  return DefenseTowerManager::_instance ? DefenseTowerManager::_instance->object : nullptr;
}

bool Hurt(SceneObject& prey, int64_t damage, bool cries) {
  if (prey.HasTag("DefenseTower") && Tower()) {
    DefenseTowerManager::_instance->HitPlayer(damage, cries);
    return true;
  }
  RoleController* hero = prey.Get<RoleController>();
  if (hero) hero->HitPlayer(damage, cries);
  return hero != nullptr;
}

void PushBack(SceneObject& hero, const SceneObject& by) {
  PushBack(hero, by.Position(), by.Forward());
}

void PushBack(SceneObject& hero, vec3 from, vec3 otherwise) {
  CharacterCapsule* body = hero.Get<CharacterCapsule>();
  if (!body) return;
  const vec3 place = hero.Position(), way = place - from;
  vec3 direction = Normalized({way.x, 0, way.z});
  if (direction == vec3(0)) direction = otherwise;
  const std::optional<float> wall = WayToWall(place, direction, kPush);
  // With his whole body: a slit that lets a look through does not let him through.
  body->Move(direction * (wall ? *wall - kFromWall : kPush));
  if (auto unit = hero.Get<RoleController>()) unit->FlyFrom(place);
}

std::vector<SceneObject*> PreyIn(const Circle& circle, Whom whom) {
  std::vector<SceneObject*> found;
  Physics::Sphere(circle.centre, circle.radius, TagsOf(whom), found);
  return found;
}

std::vector<SceneObject*> PreyIn(const Cone& cone, Whom whom) {
  std::vector<SceneObject*> found = PreyIn(Circle{cone.tip, cone.reach}, whom);
  std::erase_if(found, [&](const SceneObject* one) {
    const vec3 way = one->Position() - cone.tip;
    return Angle(cone.forward, {way.x, 0, way.z}) >= cone.angle;
  });
  return found;
}

std::vector<SceneObject*> PreyIn(const Box& box, Whom whom) {
  std::vector<SceneObject*> found;
  Physics::Box(box.centre, box.half, box.turn, TagsOf(whom), found);
  return found;
}

void HeadFor(Agent& walker, vec3 place, bool lured) {
  walker.SetDestination(place);
  DefenseStaticHelper::SetTowerToDestination(&walker, lured);
}
