#include "engine/ui/Sight.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/ui/Button.h"

namespace {

constexpr double kWatches = 3;   // seconds after a tap
constexpr float kSameSpot = 72;  // units: how far apart the taps of a double tap may lie

struct Arrival {
  Ref<SceneObject> branch;
  double rests, seen;
  bool isSurprise;
};
std::vector<Arrival> arrivals;

// Where a finger has last tapped, and what can be bought there.
struct Spot {
  vec2 place{0};
  double tapped = -kWatches, since = 0;
  std::string price;

  bool IsWatched() const {
    return tapped <= Time::unscaledNow && Time::unscaledNow < tapped + kWatches;
  }
  bool Covers(vec2 other) const { return IsWatched() && glm::distance(place, other) < kSameSpot; }
} spot;

AT_QUIT(arrivals.clear(), spot = {})

std::string PriceOf(const SceneObject* touched) {
  const Button* button = touched ? touched->Above<Button>() : nullptr;
  return button ? ui::priceOn(*button->object) : "";
}

std::string PriceAt(vec2 place) {
  const auto hits = ui::HitsAt(place);
  return PriceOf(hits.empty() ? nullptr : hits.front());
}

void Watch() {
  if (!spot.IsWatched()) return;
  std::string price = PriceAt(spot.place);
  if (price == spot.price) return;
  spot.price = std::move(price);
  spot.since = Time::unscaledNow;
}
[[maybe_unused]] const bool watches = World::AtPhase(Phase::Input, Watch);

bool IsIn(const SceneObject* object, const SceneObject* branch) {
  while (object && object != branch) object = object->Parent();
  return object;
}

template <class Test>
bool IsNew(const SceneObject& touched, Test test) {
  return std::ranges::any_of(arrivals, [&](const Arrival& arrival) {
    return arrival.branch && test(arrival) && IsIn(&touched, arrival.branch.get());
  });
}

}  // namespace

namespace ui {

void Moves(SceneObject& branch, float restsIn, bool isSurprise) {
  const double rests = Time::unscaledNow + restsIn;
  std::erase_if(arrivals, [&](const Arrival& arrival) {
    return arrival.branch == &branch || arrival.seen < Time::unscaledNow;
  });
  const double seen = isSurprise ? rests + kLook : std::max(rests, Time::unscaledNow + kLook);
  arrivals.push_back({&branch, rests, seen, isSurprise});
}

void SlidesIn(SceneObject& branch, float restsIn) {
  Moves(branch, restsIn);
  arrivals.back().seen = arrivals.back().rests + kLook;
}

void WatchPrices(vec2 tapped) {
  Watch();
  const double since = spot.Covers(tapped) ? spot.since : -kLook;
  spot = {tapped, Time::unscaledNow, since, PriceAt(tapped)};
}

bool IsAtRest(const SceneObject& touched) {
  return !IsNew(touched, [](const Arrival& arrival) {
    return Time::unscaledNow < (arrival.isSurprise ? arrival.seen : arrival.rests);
  });
}

bool IsPriceSeen(const SceneObject& touched, vec2 place) {
  if (PriceOf(&touched).empty()) return true;
  Watch();
  if (spot.Covers(place) && Time::unscaledNow < spot.since + kLook) return false;
  return !IsNew(touched, [](const Arrival& arrival) { return Time::unscaledNow < arrival.seen; });
}

}  // namespace ui
