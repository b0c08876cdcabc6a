/*
 * Makes each number a clone that flies by a routine of its own. Show adds it to flying_, which
 * stays in order of age, and starts DropAnimal, which destroys it at the end of its way. The same
 * list tells how dense the throng is and which numbers a later one must avoid.
 */
#include "game/battle/hud/DropBlood.h"

#include <algorithm>
#include <cmath>

#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(DropBlood, Component)

namespace {
constexpr float kTick = 0.016f;        // one step a frame
constexpr float kFlightStep = 0.025f;  // of its way in a step
constexpr float kReadAtOnce = 2;       // numbers
constexpr float kLeastSize = 0.62f;
constexpr float kLetterWidth = 0.56f;  // parts of its height
constexpr float kAsideStep = 6;        // units in a step
constexpr int kStepsUnseen = 8;        // before it shows
}  // namespace

// The display outlives the battle: what still flies must not stand in the next one.
void DropBlood::Disabled() {
  for (SceneObject* number : flying_) World::Destroy(number);
  flying_.clear();
}

float DropBlood::Crowding() const {
  // The list is tidied only when the next number shows, so those that have landed are left out
  // here. Up to two in flight give 1, six give 3.
  const auto flying = std::ranges::count_if(flying_, [](const auto& one) { return bool(one); });
  return std::max(1.f, static_cast<float>(flying) / kReadAtOnce);
}

void DropBlood::DropBloodInterface(bool is_Crit, vec3 point, int64_t number) {
  // Counted before this one joins: with four in flight 1 / sqrt(2) = 0.71, with six 0.58 is raised
  // to 0.62.
  const float size = std::max(kLeastSize, 1 / std::sqrt(Crowding()));
  if (SceneObject* shown =
          Show(is_Crit ? dropblood_crit_obj : dropblood_public_obj, point, AmountText(number)))
    shown->Get<Text>()->fontSize *= size;
}

void DropBlood::DropBloodInterface(vec3 point, const std::string& text, float scale, Color color,
                                   Color outline) {
  SceneObject* number = Show(dropblood_public_obj, point, text);
  if (!number) return;
  number->Get<Rect>()->pivot = vec2(.5f);  // right on its point, not above a head
  number->SetScale(scale);
  Text& letters = *number->Get<Text>();
  letters.color = color;
  letters.outline = outline;
}

SceneObject* DropBlood::Show(SceneObject* look, vec3 point, const std::string& text) {
  if (!object->IsVisible()) return nullptr;
  SceneObject* number = World::Instantiate(look, dropblood_parent);
  std::erase_if(flying_, [](const Ref<SceneObject>& one) { return !one; });
  flying_.push_back(number);
  number->SetPosition({point.x, point.y, 0});
  number->SetScale(1);
  number->Get<Text>()->SetText(text);
  number->Show(true);
  StartRoutine(&DropBlood::DropAnimal, Ref<SceneObject>(number));
  return number;
}

// Left or right, never straight up.
std::pair<vec2, vec2> DropBlood::CalculationPos(vec2 point) {
  // The 30 leave a gap around the middle: 5 becomes 35, -5 becomes -35. The end lies twice as far
  // aside, at the starting height.
  const int a = Chance::Int(-20, 20);
  const float aside = static_cast<float>(a >= 0 ? a + 30 : a - 30);
  const float rise = static_cast<float>(Chance::Int(50, 100));
  return {point + vec2(aside, rise), point + vec2(2 * aside, 0)};
}

// Two side by side would read as one: "1462" and "4061" as 14624061. The later one gives way.
float DropBlood::GivesWay(const SceneObject& number, vec2 place) const {
  const Text& text = *number.Get<Text>();
  const auto halfWidth = [](const Text& of) {
    // One letter more than there are, as a gap: four letters of size 50 give 0.28 * 50 * 5 = 70.
    return kLetterWidth / 2 * of.fontSize * static_cast<float>(of.text.size() + 1);
  };
  for (const Ref<SceneObject>& earlier : flying_) {
    // What follows in the list is younger and gives way itself.
    if (earlier.get() == &number) break;
    if (!earlier) continue;
    const Text& other = *earlier->Get<Text>();
    const vec2 away = place - vec2(earlier->Position());
    // Width and height must both overlap. At equal heights the later one goes up.
    if (std::abs(away.x) < halfWidth(text) + halfWidth(other) &&
        std::abs(away.y) < std::max(text.fontSize, other.fontSize))
      return away.y < 0 ? -kAsideStep : kAsideStep;
  }
  return 0;
}

Routine DropBlood::DropAnimal(Ref<SceneObject> number) {
  vec2 place(number->Position());
  const auto [top, end] = CalculationPos(place);
  float aside = 0;
  // Up to 8 steps of 6 units at once, so that it is less likely to appear on top of another.
  for (int i = 0; i < kStepsUnseen; i++) aside += GivesWay(*number, place + vec2(0, aside));
  for (float t = 1 - kFlightStep; t > 0; t -= kFlightStep) {
    if (!number) co_return;
    if (t <= 0.5f) number->Get<CanvasGroup>()->alpha = 2 * t;
    // The weights are those of a quadratic curve, but the first one takes the last place, not the
    // start. So the number runs ahead of that curve, and another kFlightStep changes the path as
    // well as the time.
    place = t * t * place + 2 * t * (1 - t) * top + (1 - t) * (1 - t) * end;
    aside += GivesWay(*number, place + vec2(0, aside));
    number->SetPosition(vec3(place + vec2(0, aside), 0));
    co_await Seconds(kTick);
  }
  if (number) World::Destroy(number);
}
