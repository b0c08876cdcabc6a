/*
 * Finds the model that a figure wears, poses it, and either hands its bones to the view or tells
 * where a named point is. Both ways lay clips through Layers and then bend the hands with
 * ReachOut. Show goes by way of Stand, which adds blending and Momentum's legs; PointPlace starts
 * from rest at the object's own place and depends on neither. The toy is looked up once and kept
 * until something such as a Dress coming or going drops it.
 */
#include "engine/render/Figure.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Gait.h"
#include "engine/object/Register.h"
#include "engine/platform/ParseNumber.h"

REGISTER(Figure, Visual)
REGISTER(Stage, Visual)
REGISTER(Dress, Component)
REGISTER(AtPoint, Component)

namespace {

constexpr float kBlendSeconds = .15f;
constexpr float kFlightSeconds = .35f, kFlightHeight = .15f;  // of its length

void AddParameters(recipe::Parameters& parameters, const std::string& text) {
  for (const std::string& word : recipe::Words(text))
    if (const size_t equals = word.find('='); equals != std::string::npos)
      parameters.Set(word.substr(0, equals), word.substr(equals + 1));
}

// On the object itself or the one above: templates set a body into its unit.
template <class T>
const T* Near(const SceneObject& object) {
  if (const T* own = object.Get<T>()) return own;
  return object.Parent() ? object.Parent()->Get<T>() : nullptr;
}

// A clip that loops may pass 100: 1.5 s of a 1 s clip is 150, while one that ends stays at 100.
// Without a length it counts as finished.
float PercentOf(const Animator::BodyClip& clip) {
  const float part = clip.length > 0 ? clip.seconds / clip.length : 1;
  return 100 * (clip.loop ? part : std::min(part, 1.f));
}

}  // namespace

const Model& Figure::Toy() const {
  if (toy_) return *toy_;
  recipe::Parameters parameters;
  AddParameters(parameters, with);
  std::string pieces = wear;
  for (const Dress* dress : object->AllBelow<Dress>()) {
    AddParameters(parameters, dress->with);
    if (!dress->wear.empty()) pieces += (pieces.empty() ? "" : " ") + dress->wear;
  }
  toy_ = &Model::Get(model, parameters, pieces);
  return *toy_;
}

void Figure::Enabled() {
  Visual::Enabled();
  stillChanges += still;
}

void Figure::Disabled() {
  Visual::Disabled();
  // Up again, not down: one piece gone and another come would cancel out and look like no change.
  stillChanges += still;
}

void Figure::Redress() { toy_ = nullptr; }
void Figure::LookLike(const Figure& other) {
  dye = other.dye;
  inFront = other.inFront;
  // Takes the finished toy, not its recipe: a later Redress goes back to this figure's own model,
  // with and wear.
  toy_ = &other.Toy();
}
void Figure::Destroyed() { toy_ = nullptr; }

// Lays every clip that runs now over the pose and answers a number that tells them apart.
uint64_t Figure::Layers(Pose* pose, bool backwards) const {
  const Model& toy = Toy();
  uint64_t layers = 0;
  const auto lay = [&](const Clip* clip, float percent) {
    if (!clip) return;
    // The order of the clips counts, their percent does not: the number stays while they merely
    // run on.
    layers = layers * 31 + reinterpret_cast<uintptr_t>(clip);
    if (pose) pose->Lay(toy.skeleton, *clip, percent);
  };
  // Shared by all figures to reuse its memory, so Layers must not run on two threads at once.
  static std::vector<Animator::BodyClip> running;
  running.clear();
  if (const Animator* animator = Near<Animator>(*object)) animator->BodyClips(running);
  if (!running.empty()) {
    for (const Animator::BodyClip& one : running) {
      const Clip* clip = toy.FindClip(one.name);
      const float percent = PercentOf(one);
      // Only clips with a stride are turned round: 130 % is 30 % of the second round and becomes
      // 70.
      const bool goesBack = backwards && clip && StrideOf(toy.skeleton, *clip) > 0;
      lay(clip, goesBack ? 100 - std::fmod(percent, 100.f) : percent);
    }
  } else if (const ClipPlayer* player = Near<ClipPlayer>(*object)) {
    // a crowd does not march in step
    const float own =
        player->Shown() && player->Shown()->loop ? float(object->Number() * 37 % 100) : 0;
    lay(player->Shown(), player->Percent() + own);
  } else if (toy.skeleton.bones.size() > 1) {
    for (const std::string& word : recipe::Words(clips)) {
      const size_t colon = word.find(':');
      const Clip* clip = toy.FindClip(std::string_view(word).substr(0, colon));
      if (!clip) continue;
      if (colon != word.npos)
        lay(clip, LeadingNumber<float>(std::string_view(word).substr(colon + 1)));
      else
        lay(clip, clip->loop ? float(std::fmod(Time::now / clip->length, 1.0)) * 100 : 0);
    }
  }
  return layers;
}

// Needs the place that the bones get afterwards, or the hands miss their targets. A freed hand
// stays in the map without an object and is skipped.
void Figure::ReachOut(Pose& pose, const mat4& place) const {
  for (const auto& [name, target] : reached_)
    if (const ModelPoint* hand = Toy().Point(name); hand && target)
      pose.Reach(Toy().skeleton, place, hand->bone, vec3(hand->place[3]), target->Position());
}

mat4 Figure::PointPlace(std::string_view name) const {
  const ModelPoint* point = Toy().Point(name);
  if (!point) return object->Matrix();
  pose_.Rest(Toy().skeleton);
  Layers(&pose_);
  ReachOut(pose_, object->Matrix());
  const mat4 place =
      PlaceOfBone(Toy().skeleton, pose_, object->Matrix(), point->bone) * point->place;
  const auto reached = reached_.find(name);
  if (reached == reached_.end() || !reached->second) return place;
  // The arm may be too short, so the position comes from the pose and only the rotation from the
  // object.
  return glm::translate(mat4(1), vec3(place[3])) * glm::mat4_cast(reached->second->Rotation());
}

// From how it stood when other clips began.
void Figure::Stand() {
  const bool aims = heavy && Near<Animator>(*object);  // others look where they go
  const bool goesBack = aims && momentum_.Backwards();
  const uint64_t layers = Layers(nullptr) * 2 + goesBack;
  if (layers != shownLayers_) {
    // The number is 0 before the first pose: there is nothing to blend from, and -1 leaves
    // blending out.
    changed_ = shownLayers_ ? Time::unscaledNow : -1;
    shownLayers_ = layers;
    // The legs are turned anew after blending; left turned in the old pose, they would be turned
    // twice.
    shown_.TurnLegs(Toy().skeleton, -legs_);
    std::swap(shown_, before_);
  }
  shown_.Rest(Toy().skeleton);
  Layers(&shown_, goesBack);
  const auto part = static_cast<float>(Time::unscaledNow - changed_) / kBlendSeconds;
  if (changed_ >= 0 && part < 1) shown_.Blend(before_, 1 - Eased(Smooth, part));
  legs_ = aims ? momentum_.Legs() : 0;
  shown_.TurnLegs(Toy().skeleton, legs_);
  if (aims) shown_.LiftFoot(Toy().skeleton, momentum_.Lifts());
}

void Figure::FlyFrom(vec3 place) {
  flewFrom_ = place;
  flew_ = Time::now;
}

vec3 Figure::Flight() const {
  const auto part = static_cast<float>(Time::now - flew_) / kFlightSeconds;
  if (flew_ < 0 || part >= 1) return vec3(0);
  const float left = 1 - Eased(OutQuadratic, std::max(part, 0.f));
  const vec3 way = flewFrom_ - object->Position();
  // An arc, 0 at both ends: with half of 10 units left it is 4 * .5 * .5 * .15 * 10 = 1.5 high.
  const float height = 4 * left * (1 - left) * kFlightHeight * glm::length(way);
  return way * left + kUp * height;
}

mat4 Figure::DrawnPlace() {
  mat4 place = heavy ? momentum_.Carry(*object, Toy().skeleton.scale) : object->Matrix();
  place[3] += vec4(Flight(), 0);
  return place;
}

void Figure::Show(View& view, const Frustum& seen) {
  const Model& toy = Toy();
  // Comes before the test for sight, so Momentum is carried on for figures out of view too.
  const mat4 place = DrawnPlace();
  const float size = glm::length(vec3(place[1])) * toy.skeleton.scale;
  if (!seen.MaySee(vec3(place[3]) + vec3(0, 2 * size, 0), 9 * size)) return;

  if (still && !drawn_.empty()) {
    // stands as it stood
  } else if (toy.skeleton.bones.size() == 1) {
    drawn_.assign(1, glm::scale(place, vec3(toy.skeleton.scale)));
  } else {
    Stand();
    // After Stand, since clips, blending and turned legs would move the hands off their targets
    // again.
    ReachOut(shown_, place);
    PlaceBones(toy.skeleton, shown_, place, drawn_);
  }
  FigureLook how = LookOf(*this);
  how.dye = {dye.r, dye.g, dye.b};
  // The view gets the address of the bones, so drawn_ must stay untouched until the view has been
  // drawn.
  view.figures.push_back({&toy, drawn_.data(), how, shadow, StandsStill(), inFront});
}

void Dress::Enabled() {
  if (auto figure = object->Above<Figure>()) figure->Redress();
}
// Going off needs nothing else: the next Toy() collects the pieces afresh.
void Dress::Disabled() { Enabled(); }

void AtPoint::LateUpdate() {
  // Searches from the parent on: a figure on this very object would be moved by its own point.
  const Figure* figure = object->Parent() ? object->Parent()->Above<Figure>() : nullptr;
  if (!figure) return;
  const mat4 place = figure->PointPlace(point);
  object->SetPosition(vec3(place[3]));
  if (turns) object->SetRotation(LookRotation(vec3(place[2]), vec3(place[1])));
}
