#include "engine/physics/Contacts.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr float kTouching = 0.01f;  // characters stop just outside of what is solid

uint64_t KeyOf(const Body& a, const Body& b) {
  const auto [low, high] = std::minmax(a.number, b.number);
  return static_cast<uint64_t>(low) << 32 | high;
}

// Of two that both look for contacts the swept one finds the other, else the older one.
bool IsSeenBy(const Body& seeker, const Body& other) {
  if (other.fresh || other.number == seeker.number) return false;
  if (other.swept != seeker.swept) return seeker.swept;
  return !(other.listens || other.swept) || seeker.number < other.number;
}

}  // namespace

void Contacts::Seek(BodyId id) {
  const Body& seeker = *world_.Find(id);
  if (seeker.fresh) return;
  Volume volume = seeker.volume;
  volume.radius += kTouching;
  const glm::vec3 way = seeker.swept ? seeker.volume.centre - seeker.before : glm::vec3(0);
  volume.centre -= way;
  const Bounds from = BoundsOf(volume);
  world_.Near({from.low + glm::min(way, glm::vec3(0)), from.high + glm::max(way, glm::vec3(0))},
              near_);
  for (BodyId other : near_) {
    const Body& body = *world_.Find(other);
    if (!IsSeenBy(seeker, body)) continue;
    if (const auto when = FirstTouch(volume, way, body.volume))
      touches_.push_back({id, other, *when});
  }
}

void Contacts::Step(const Tell& tell) {
  ++step_;
  touches_.clear();
  const std::vector<BodyId> seekers = world_.Seekers();
  const auto order = [this](const Touch& touch) {
    return std::tuple(touch.when, world_.Find(touch.other)->number, touch.seeker.birth,
                      touch.other.birth);
  };
  for (size_t i = 0; i < seekers.size();) {  // all bodies of one object, then the next object
    const size_t first = touches_.size();
    const uint32_t number = world_.Find(seekers[i])->number;
    for (; i < seekers.size() && world_.Find(seekers[i])->number == number; ++i) Seek(seekers[i]);
    std::sort(touches_.begin() + first, touches_.end(),
              [&](const Touch& a, const Touch& b) { return order(a) < order(b); });
  }
  world_.RememberPlaces();

  news_.clear();
  for (const Touch& touch : touches_) {
    const auto [entry, isNew] =
        pairs_.try_emplace(KeyOf(*world_.Find(touch.seeker), *world_.Find(touch.other)));
    Pair& pair = entry->second;
    if (pair.step == step_) continue;  // another body of the same two
    const bool goesOn = !isNew && world_.Find(pair.a) && world_.Find(pair.b);
    pair = {touch.seeker, touch.other, step_};
    news_.emplace_back(touch, goesOn ? Contact::Stay : Contact::Enter);
  }
  TellPartings(tell);
  for (const auto& [touch, contact] : news_) {
    const Body *seeker = world_.Find(touch.seeker), *other = world_.Find(touch.other);
    if (seeker && other) tell(contact, *seeker->owner, *other->owner);
  }
}

void Contacts::TellPartings(const Tell& tell) {
  parted_.clear();
  for (const auto& entry : pairs_)
    if (entry.second.step != step_) parted_.push_back(entry);
  std::sort(parted_.begin(), parted_.end(),
            [](const auto& a, const auto& b) { return a.first < b.first; });
  for (const auto& [key, pair] : parted_) pairs_.erase(key);
  for (const auto& [key, pair] : parted_) {
    const Body *a = world_.Find(pair.a), *b = world_.Find(pair.b);
    if (a && b && Gap(a->volume, b->volume) > kTouching) tell(Contact::Exit, *a->owner, *b->owner);
  }
}
