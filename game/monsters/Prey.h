// What enemies hunt: heroes and, where one is defended, the tower. The counterpart of Enemies.h.
//
//   for (SceneObject* hero : PreyIn(Circle{object->Position(), 4})) Hurt(*hero, damage);
#pragma once
#include <cstdint>
#include <vector>

#include "engine/object/Math.h"

class Agent;
class SceneObject;

SceneObject* Captain();  // none without a squad
SceneObject* Tower();    // none where no tower is defended

// A hero or the tower; false: it is neither. Small wounds that come fast are silent.
bool Hurt(SceneObject& prey, int64_t damage, bool cries = true);
// Three units away from a place, or as far as the next wall; on that very place: `otherwise`. The
// tower stands firm.
void PushBack(SceneObject& hero, vec3 from, vec3 otherwise);
void PushBack(SceneObject& hero, const SceneObject& by);

enum class Whom { Heroes, HeroesAndTower, TowerElseHeroes };

struct Circle {
  vec3 centre;
  float radius;
};
struct Cone {
  vec3 tip, forward;
  float reach, angle;  // degrees to either side, seen from above
};
struct Box {
  vec3 centre, half;
  quat turn;
};
Box Ahead(const SceneObject& who, float reach, float halfWidth, float halfHeight = 1);
std::vector<SceneObject*> PreyIn(const Circle& circle, Whom whom = Whom::Heroes);
std::vector<SceneObject*> PreyIn(const Cone& cone, Whom whom = Whom::Heroes);
std::vector<SceneObject*> PreyIn(const Box& box, Whom whom = Whom::Heroes);

// Walks there; where a tower is defended, to the tower, unless somebody lures it.
void HeadFor(Agent& walker, vec3 place, bool lured);
