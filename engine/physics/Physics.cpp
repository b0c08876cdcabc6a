#include "engine/physics/Physics.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contacts.h"

namespace {

struct Mirror {  // the scene's colliders as bodies
  CollisionWorld world;
  Contacts contacts{world};
  std::vector<Collider*> colliders;
  std::vector<BodyId> placing;                // by the callback that showed them
  std::vector<std::pair<BodyId, int>> fresh;  // with the frame in which they came
  std::vector<SceneObject*> moved;
};
Mirror& All() {
  static auto* mirror = new Mirror;  // outlives every component
  return *mirror;
}

bool IsGround(const Collider& collider) {
  return collider.object->layer() == Layer::Grounds && !collider.trigger &&
         collider.Class().IsA(&kClassKey<BoxCollider>);
}

bool IsObstacle(const Collider& collider) {
  return !collider.trigger &&
         MaskOf(collider.object->layer()) & MaskOf(Layer::TransparentObj, Layer::SceneBounds);
}

constexpr size_t kTags = 64;  // the last number is shared by all tags beyond

void Tell(Contact contact, SceneObject& object, SceneObject& other) {
  static std::vector<Component*> components;  // hundreds touch in every step: one list for all
  components = object.Components();           // a callback may add some
  for (Component* c : components) {
    if (object.IsGone() || other.IsGone()) return;
    if (c->IsGone() || !(c->Class().callbacks & kHearsContacts) ||
        (c->IsEnabled() && !c->HasStarted()))
      continue;
    switch (contact) {
      case Contact::Enter:
        World::Guard(*c, "TriggerEnter", [&] { c->TriggerEnter(other); });
        break;
      case Contact::Stay:
        World::Guard(*c, "TriggerStay", [&] { c->TriggerStay(other); });
        break;
      case Contact::Exit:
        World::Guard(*c, "TriggerExit", [&] { c->TriggerExit(other); });
        break;
    }
  }
}

}  // namespace

uint8_t Physics::TagNumber(std::string_view tag) {
  static auto* tags = new std::vector<std::string>;
  const auto known = std::find(tags->begin(), tags->end(), tag);
  const size_t number = known - tags->begin();
  if (known == tags->end() && tags->size() < kTags - 1) tags->emplace_back(tag);
  return static_cast<uint8_t>(std::min(number, kTags - 1));
}

Who::Who(std::initializer_list<const char*> tags) {
  filter_.tags = 0;
  for (const char* tag : tags) filter_.tags |= 1ull << Physics::TagNumber(tag);
}

struct PhysicsTurns {
  static inline const bool taken = World::AtPhase(Phase::Shown, Physics::NotePlaces) &&
                                   World::AtPhase(Phase::Agents, Physics::BeginFrame) &&
                                   World::AtPhase(Phase::Contacts, Physics::Step);
};

// ------------------------------------------------------------------------------------- bodies
void Physics::Add(Collider& collider) {
  Mirror& all = All();
  collider.made_ = collider.Now();
  collider.body_ = all.world.Add(collider.Describe());
  collider.object->reportsMoves = true;
  all.colliders.push_back(&collider);
  all.placing.push_back(collider.body_);
  all.fresh.emplace_back(collider.body_, Time::frame);
  sceneryChanges += IsGround(collider) || IsObstacle(collider);
}

void Physics::Remove(Collider& collider) {
  Mirror& all = All();
  if (!collider.body_) return;
  all.world.Remove(collider.body_);
  collider.body_ = {};
  std::erase(all.colliders, &collider);
  sceneryChanges += IsGround(collider) || IsObstacle(collider);
}

const CollisionWorld& Physics::Bodies() {
  Mirror& all = All();
  World::TakeMoved(all.moved);
  for (SceneObject* object : all.moved)
    for (Component* c : object->Components()) {
      if (!c->Class().IsA(&kClassKey<Collider>)) continue;
      Collider& collider = static_cast<Collider&>(*c);
      if (!collider.body_) continue;
      if (&object->tag() == collider.made_.tag && object->layer() == collider.made_.layer)
        all.world.Move(collider.body_, collider.Place());
      else
        Remake(collider);
    }
  return all.world;
}

void Physics::Remake(Collider& collider) {
  collider.made_ = collider.Now();
  All().world.Change(collider.body_, collider.Describe());
}

// A shot's way begins where it was put: it may fly on before it is admitted to contacts.
void Physics::NotePlaces() {
  Mirror& all = All();
  if (all.placing.empty()) return;
  Bodies();
  for (BodyId body : all.placing) all.world.BeginHere(body);
  all.placing.clear();
}

// Fields that were written since the last frame count from here on, and so do new colliders for
// contacts: by now everything on their objects has started.
void Physics::BeginFrame() {
  Mirror& all = All();
  Bodies();
  for (Collider* collider : all.colliders)
    if (collider->made_ != collider->Now()) Remake(*collider);
  std::erase_if(all.fresh, [&](const auto& one) {
    if (one.second == Time::frame) return false;
    all.world.Admit(one.first);
    return true;
  });
}

void Physics::Step() {
  Bodies();
  All().contacts.Step([](Contact contact, SceneObject& a, SceneObject& b) {
    Tell(contact, a, b);
    Tell(contact, b, a);
  });
}

// ------------------------------------------------------------------------------------ queries
void Physics::Answer(const Volume& volume, Who who, Found& found) {
  Bodies().Touching(volume, who.filter_, found);
  std::erase_if(found, [](SceneObject* object) { return object->IsGone(); });
}

void Physics::Sphere(vec3 centre, float radius, Who who, Found& found) {
  Answer(Volume::Sphere(centre, radius), who, found);
}

void Physics::Box(vec3 centre, vec3 half, const quat& rotation, Who who, Found& found) {
  Answer({centre, glm::mat3_cast(rotation), half, 0}, who, found);
}

std::vector<RayHit> Physics::RayAll(vec3 from, vec3 direction, float length, Who who) {
  std::vector<RayHit> hits;
  Bodies().Along(from, direction, length, who.filter_, hits);
  std::erase_if(hits, [](const RayHit& hit) { return hit.object->IsGone(); });
  return hits;
}

std::optional<RayHit> Physics::Ray(vec3 from, vec3 direction, float length, Who who) {
  const std::vector<RayHit> hits = RayAll(from, direction, length, who);
  return hits.empty() ? std::nullopt : std::optional(hits[0]);
}

void Physics::Scenery(std::vector<Volume>& ground, std::vector<Volume>& obstacles) {
  for (Collider* collider : All().colliders) {
    if (IsGround(*collider)) ground.push_back(collider->Place());
    if (IsObstacle(*collider)) obstacles.push_back(collider->Place());
  }
}
