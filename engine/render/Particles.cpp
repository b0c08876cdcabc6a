/*
 * Plays effects as specks whose place and size follow from their birth and age, not from steps per
 * picture. Play sets the clock, the dice and the specks back; Show then emits all births that fell
 * due since the last picture, drops the specks that are too old and hands the others to the view
 * as quads or toy figures. Stop ends the births alone. Specks point at emitters inside their
 * Effect, which must therefore stay where it is while they live.
 */
#include "engine/render/Particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/object/Register.h"
#include "engine/render/Effect.h"

REGISTER(Particles, Visual)

void Particles::Enabled() {
  Visual::Enabled();
  if (playsWhenShown) Play();
}

void Particles::Play() {
  for (Particles* below : object->AllBelow<Particles>(true)) {
    // Setting the start back makes the first picture catch up: with `ahead` 3 it emits the births
    // of the first three seconds, and those specks are already in flight.
    below->started_ = Time::now - below->ahead;
    // Marks the next picture as the first: Show then chooses `part_` anew and collects births from
    // the very beginning.
    below->drawn_ = kNever;
    below->stopped_ = false;
    // The lowest bit is set because the dice in Random would stay at zero for ever if they began
    // there.
    below->seed_ = uint32_t(below->object->Number() * 2654435761u + Time::frame) | 1;
    below->specks_.clear();
  }
}

void Particles::Stop() {
  for (Particles* below : object->AllBelow<Particles>(true)) below->stopped_ = true;
}

bool Particles::IsPlaying() const {
  // Judged by the clock, not by the specks: after the end of its length some may still be flying.
  const Effect* what = started_ > kNever && !stopped_ ? Effect::Find(effect) : nullptr;
  return what && (what->loop || Time::now - started_ < what->length);
}

// Its own small dice: what is only seen must not take from the rules' chance.
float Particles::Random(float from, float to) {
  // A xorshift step. The upper 24 bits fit a float exactly, so Random() stays below 1 and an index
  // made from it stays below the count: with 3 colours the highest is 2.
  seed_ ^= seed_ << 13, seed_ ^= seed_ >> 17, seed_ ^= seed_ << 5;
  return from + (to - from) * float(seed_ >> 8) / float(1 << 24);
}

vec3 Particles::RandomDirection(const Emitter& emitter) {
  // Drawing the cosine evenly, not the angle, spreads the directions evenly over the cap. A cone
  // of 0 gives exactly the emitter's direction, 180 the whole sphere.
  const float lowest = std::cos(glm::radians(emitter.cone));
  const float y = Random(lowest, 1), turn = Random(0, 6.2831853f),
              r = std::sqrt(std::max(0.f, 1 - y * y));
  const vec3 up = Normalized(emitter.direction);
  // The cross product needs a helper that is not parallel to `up`, hence another one for steep
  // directions.
  const vec3 side = Normalized(glm::cross(std::fabs(up.y) > .9f ? kRight : kUp, up));
  return up * y + (side * std::cos(turn) + glm::cross(up, side) * std::sin(turn)) * r;
}

void Particles::Emit(const Emitter& emitter, double born) {
  Speck speck{&emitter};
  vec3 from = emitter.at + emitter.spread * vec3(Random(-1, 1), Random(-1, 1), Random(-1, 1));
  vec3 away =
      RandomDirection(emitter) * Random(emitter.speed.x, emitter.speed.y) + vec3(0, emitter.up, 0);
  // Specks of a ring start on a level circle and fly outwards from its middle; the direction from
  // the cone is replaced.
  if (emitter.around > 0) {
    const float turn = Random(0, 6.2831853f);
    const vec3 out(std::cos(turn), 0, std::sin(turn));
    from += out * emitter.around;
    away = out * Random(emitter.speed.x, emitter.speed.y) + vec3(0, emitter.up, 0);
  }
  // Specks that do not follow are put into the world at birth and no longer move with the object.
  // The others stay in its own space until PlaceOf.
  if (!emitter.follows) {
    const mat4& place = object->Matrix();
    speck.unit = glm::length(vec3(place[1]));
    from = vec3(place * vec4(from, 1));
    // Moves the birth back along the way since the last picture: a speck born halfway between the
    // two starts halfway. `place_` and `drawn_` must still be the old ones here.
    if (drawn_ != kNever)  // it may have flown far since the last picture
      from += (place_ - object->Position()) * float((Time::now - born) / (Time::now - drawn_));
    away = glm::mat3(place) * away;
  }
  speck.from = from;
  speck.velocity = away;
  speck.axis = Normalized(vec3(Random(-1, 1), Random(-1, 1), Random(-1, 1)) + vec3(0, .01f, 0));
  speck.turn = emitter.turned ? Random(0, 360) : 0;
  speck.spin = Random(emitter.spin.x, emitter.spin.y);
  speck.size = part_ * Random(emitter.size.x, emitter.size.y);
  // Never zero, because Show divides the age by it.
  speck.life = std::max(part_ * Random(emitter.life.x, emitter.life.y), .01f);
  speck.born = born;
  speck.look =
      int(Random() * float(emitter.toys.empty() ? emitter.colors.size() : emitter.toys.size()));
  specks_.push_back(speck);
}

// Told by the age alone, so that a late frame shows what an early one would.
vec3 Particles::PlaceOf(const Speck& speck, float age) const {
  const Emitter& e = *speck.emitter;
  // The way under drag is the integral of a fading speed: with drag 2, one second brings .43 of
  // the undamped way, and the way never exceeds 1 / drag. Gravity is not damped.
  const float way = e.drag > 0 ? (1 - std::exp(-e.drag * age)) / e.drag : age;
  vec3 at = speck.from + speck.velocity * way - vec3(0, speck.unit * e.gravity * age * age / 2, 0);
  if (e.follows) return vec3(object->Matrix() * vec4(at, 1));
  if (e.rests) at.y = std::max(at.y, .06f);
  return at;
}

// What has come between two moments of the effect, each speck with its own time of birth: a picture
// taken after a long pause shows the same as one that was watched.
void Particles::EmitDue(const Emitter& emitter, const Effect& what, double before, double since) {
  const double oldest = std::max(before, since - emitter.life.y);  // those before have vanished
  // A round this long means that an effect without a loop has its bursts once.
  const double round = what.loop ? what.length : 1e9;
  for (double t = emitter.delay; t <= since; t += round) {
    if (emitter.count <= 0) break;
    // `before` is left out and `since` taken in, so pictures that follow one another emit no birth
    // twice.
    if (t > oldest)
      for (int i = 0; i < emitter.count; i++) Emit(emitter, started_ + t);
  }
  if (emitter.rate <= 0) return;
  const double until = what.loop ? since : std::min<double>(since, what.length);
  // With rate 10, from .25 to .5 seconds, this is 3 and the births are at .3, .4 and .5. At the
  // first picture `before` is -1, and the lower limit of 0 gives the birth at the start.
  const int first = std::max(int(std::floor(oldest * emitter.rate)) + 1, 0);  // one comes at once
  for (int i = first; i <= int(until * emitter.rate); i++)
    Emit(emitter, started_ + i / emitter.rate);
}

// Ten rockets that hit an elite at once are one blast: ten would hide it and tell nothing more.
// Those that follow soon are small and have no white core, or nothing else could be seen there.
// What a wearer plays again and again, such as a muzzle's flash, always shows.
float Particles::PartToShow(const Effect& what) const {
  constexpr double kAtOnce = .12, kSoon = .4;  // seconds
  constexpr float kPlace = 1, kNear = 5;       // units
  constexpr float kFollows = .6f;
  struct Burst {
    const Particles* by;
    const Effect* what;
    vec3 at, dye;
    double when;
    float part;
  };
  // Shared by all Particles. The pointers in it are compared and never followed, so their owners
  // may be gone.
  static std::vector<Burst> latest;
  if (what.loop || !playsWhenShown) return 1;
  // Also drops bursts that seem to come later than this one, as after a clock that was set back.
  std::erase_if(latest,
                [&](const Burst& b) { return b.when > started_ || started_ - b.when >= kSoon; });
  const vec3 here = object->Position();
  float part = 1;
  for (const Burst& b : latest) {
    if (b.by == this || b.what != &what || b.dye != Dye()) continue;
    const float away = glm::distance(b.at, here);
    // Returns before it is noted down, so a hidden burst does not hide or shrink others in its
    // turn.
    if (away < kPlace && started_ - b.when < kAtOnce) return 0;
    // A full burst alone makes followers small. Of bursts at 0, .2 and .41 seconds in one place
    // the second is small, but the third is full again: the first has been forgotten by then.
    if (what.hasCore && b.part == 1 && away < kNear) part = kFollows;
  }
  latest.push_back({this, &what, here, Dye(), started_, part});
  return part;
}

void Particles::Show(View& view, const Frustum& seen) {
  const Effect* what = started_ > kNever ? Effect::Find(effect) : nullptr;
  if (!what) return;
  const double now = Time::now;
  if (drawn_ == kNever) part_ = PartToShow(*what);
  if (!stopped_ && part_ > 0)
    for (const Emitter& emitter : what->emitters)
      if (!emitter.core || part_ == 1)
        EmitDue(emitter, *what, drawn_ == kNever ? -1 : drawn_ - started_, now - started_);
  // After the births, because Emit needs the time and place of the last picture.
  drawn_ = now;
  place_ = object->Position();

  std::erase_if(specks_, [&](const Speck& s) { return now - s.born >= s.life; });
  places_.clear();
  // At most one matrix comes from a speck, so the vector never grows while the view holds
  // addresses in it.
  places_.reserve(specks_.size());  // the view keeps pointers into it
  const float scale = glm::length(vec3(object->Matrix()[1]));
  for (const Speck& speck : specks_) {
    const float age = float(now - speck.born), part = age / speck.life;
    const vec3 at = PlaceOf(speck, age);
    const float size = speck.size * scale * ValueAt(speck.emitter->grow, part * 100, false).x;
    if (size <= .001f || !seen.MaySee(at, size * 3)) continue;
    if (speck.emitter->toys.empty())
      ShowMark(view, speck, at, size, part);
    else
      ShowToy(view, speck, at, size, age);
  }
}

void Particles::ShowToy(View& view, const Speck& speck, vec3 at, float size, float age) {
  const Model& toy = *speck.emitter->toys[speck.look];
  const quat own = speck.emitter->turned || speck.spin != 0
                       ? AngleAxis(speck.turn + speck.spin * age, speck.axis)
                       : kNoTurn;
  // Toys thrown about at random ignore how the object stands; others start from its rotation and
  // spin on from there.
  const quat turn = speck.emitter->turned ? own : object->Rotation() * own;
  places_.push_back(glm::scale(glm::translate(mat4(1), at) * glm::mat4_cast(turn), vec3(size)));
  view.figures.push_back({&toy, &places_.back(), {.dye = Dye()}, false});
}

void Particles::ShowMark(View& view, const Speck& speck, vec3 at, float size, float part) {
  const Emitter& e = *speck.emitter;
  vec3 right = object->Right() * size, up = object->Forward() * size;
  if (e.lies) {
    at += object->Up() * .04f;
  } else {
    // Marks that do not lie are turned towards the camera. `right` already has the length `size`
    // when `up` is made from it, so the product is normalized again.
    const vec3 forward = glm::normalize(view.camera.target - view.camera.eye);
    right = glm::normalize(glm::cross(view.camera.up, forward)) * size;
    up = glm::normalize(glm::cross(forward, right)) * size;
    at -= forward * size * .8f;  // so that the ground does not cut it
  }
  if (speck.turn != 0 || speck.spin != 0) {
    const float a = glm::radians(speck.turn + speck.spin * part * speck.life);
    const vec3 x = right, y = up;
    right = x * std::cos(a) + y * std::sin(a);
    up = y * std::cos(a) - x * std::sin(a);
  }
  Quad quad{at, right, up, e.mark};
  quad.value = e.mark == Quad::Kind::Scorch ? speck.turn : e.value;
  const Paint& paint = e.colors[speck.look];
  quad.color = vec4(paint.dye ? Dye() : paint.rgb, e.alpha * ValueAt(e.fade, part * 100, false).x);
  quad.glow = e.glow;
  view.quads.push_back(quad);
}
