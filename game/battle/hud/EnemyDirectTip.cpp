/*
 * Steers the mark of the object it sits on. In LateUpdate Pin brings the target to the edge of the
 * view, the choice made by ArrowUITipControl becomes an opacity, and PutBeside finds the free
 * place and the angle. The mark of a target in view fades out, except for a boss just announced by
 * the alarm. The mark does not hang below the target, so Destroyed has to remove it.
 */
#include "game/battle/hud/EnemyDirectTip.h"

#include <algorithm>
#include <cmath>

#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/battle/hud/ArrowUITipControl.h"

REGISTER(EnemyDirectTip, Component)

namespace {
constexpr float kDegrees = 57.29578f;
constexpr float kSide = 0.05f, kTop = 0.97f, kBottom = 0.03f;  // parts of the view
constexpr float kBeside = 100;                                 // units of the canvas
constexpr float kAnnounced = 1.2f, kFade = 0.2f;               // seconds
constexpr float kGlides = 0.08f;                               // ... from one free place to another
constexpr float kFaint = 0.45f;                                // a screen away or farther
constexpr float kBehind = 0.2f;                                // others
constexpr float kUnder = 0.06f;                                // ... of its direction

// On the side of the screen's middle, where there is room.
vec2 BesideHim(vec2 place) {
  const vec2 inwards = ui::ScreenSize() / 2.f - place;
  const float length = glm::length(inwards);
  // Within a unit of the middle there is no useful direction and perhaps a length of 0, so it goes
  // straight down.
  return place + (length > 1 ? inwards / length : vec2(0, -1)) * kBeside;
}
}  // namespace

void EnemyDirectTip::Started() {
  is_Open = true;
  if (!is_boss || !enemyDirectUI) return;
  SceneObject* distance = enemyDirectUI->Child(0);
  dis_text = distance ? distance->Get<Text>() : nullptr;
  if (!dis_text) return;
  dis_text->SetText("");
  distance->Show(false);
}

EnemyDirectTip::Mark EnemyDirectTip::Pin(vec3 viewport, Direction lastEdge) {
  // Behind the camera the projection is mirrored; the sign turns it back.
  vec2 at = viewport.z < 0 ? -vec2(viewport) : vec2(viewport);
  Direction edge = lastEdge;
  if (at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1) return {true, at, edge};
  if (at.x > 1 || at.x < 0) {
    edge = at.x > 1 ? Direction::Right : Direction::Left;
    at.x = at.x > 1 ? 1 - kSide : kSide;
  }
  // Comes second, so at a corner it has the last word: (1.4, 1.2) becomes (0.95, 0.97) with the
  // edge Top.
  if (at.y > 1 || at.y < 0) {
    edge = at.y > 1 ? Direction::Top : Direction::Down;
    at.y = at.y > 1 ? kTop : kBottom;
  }
  return {false, at, edge};
}

// The arrow points up when it is not turned.
float EnemyDirectTip::AngleTo(vec2 mark, vec2 target, Direction edge) {
  const vec2 way = target - mark;
  // atan2 counts from the right, the arrow from above: a target to the right gives 0 - 90 = -90.
  const float angle = std::atan2(way.y, way.x) * kDegrees - 90;
  // At the lower edge an arrow that would point up into the picture is turned round: 30 becomes
  // -150.
  return edge == Direction::Down && angle >= -90 && angle <= 90 ? angle - 180 : angle;
}

void EnemyDirectTip::LateUpdate() {
  if (!is_Open || !enemyDirectUI) return;
  const Camera* camera = Camera::Main();
  if (!camera) return enemyDirectUI->Show(false);
  const vec3 seen = camera->WorldToViewport(object->Position());
  const Mark mark = Pin(seen, direction);
  direction = mark.edge;
  const ArrowUITipControl* arrows = ArrowUITipControl::_instance;
  const bool isAnnounced =
      mark.isInView && isGreat && announcedFor_ < kAnnounced && arrows && arrows->IsAlarmed();
  // This adds up over several alarms: a boss in view is pointed at for about 1.2 seconds in all,
  // not each time.
  if (isAnnounced) announcedFor_ += Time::unscaledDelta;
  // In parts of the view, negative inside it: (1.3, 0.5) gives 0.3 and -0.5, so beyond_ is 0.3 and
  // a chosen mark shows at 0.7.
  const vec2 beyond = glm::abs(vec2(seen) - .5f) - .5f;
  beyond_ = seen.z < 0 ? 1 : std::max(beyond.x, beyond.y);
  const bool isLit = Role || (isGreat && isChosen && arrows && arrows->IsAlarmed());
  const float far = isLit       ? 1
                    : isChosen  ? std::max(kFaint, 1 - beyond_)
                    : liesUnder ? kUnder
                                : kBehind;
  // Asked before Fade, which may raise shown_.
  const bool isNew = shown_ == 0;
  Fade(isAnnounced ? 1 : mark.isInView ? 0 : far);
  if (mark.isInView && !isAnnounced) return;  // it fades where it was
  vec2 place = Camera::ViewportToScreen(mark.place);
  // Top, because with Down still set AngleTo could turn the arrow away from him.
  if (isAnnounced) place = BesideHim(place), direction = Direction::Top;
  const vec2 target = Camera::ViewportToScreen(vec2(seen));
  place = place_ = PutBeside(place, target);
  if (liesUnder && !isNew) place = vec2(liesUnder->Position());
  // At 0.016 seconds a frame exp(-0.2) leaves 82 percent of the gap, and the pace does not hang on
  // the frame rate. A new mark starts at its place instead of gliding in from an old one.
  at_ = isNew ? place : glm::mix(place, at_, std::exp(-Time::delta / kGlides));
  PutBeside(at_, target);  // it leaps over buttons on its way
}

// Turned towards the target, at the free place that is nearest.
vec2 EnemyDirectTip::PutBeside(vec2 wanted, vec2 target) {
  const ArrowUITipControl* arrows = ArrowUITipControl::_instance;
  vec2 place = wanted;
  float angle = Role ? 0 : AngleTo(place, target, direction);
  // The angle depends on the place and the place, through Reach, on the angle, so a second round
  // works with the corrected angle.
  for (int i = 0; arrows && i < 2; i++) {  // what hangs on it turns with it
    place = arrows->BesideTheButtons(wanted, Reach(angle));
    if (!Role) angle = AngleTo(place, target, direction);
    if (place == wanted) break;
  }
  enemyDirectUI->SetPosition(vec3(place, 0));
  if (Role) return place;
  enemyDirectUI->SetEuler({0, 0, angle});
  // Turned back by the same angle, so that face and number stay upright.
  for (SceneObject* upright : enemyDirectUI->Children()) upright->SetLocalEuler({0, 0, -angle});
  return place;
}

// Straight below a boss's arrow, as it is turned, hang his face and the distance.
MarkReach EnemyDirectTip::Reach(float angle) const {
  const float scale = enemyDirectUI->Scale().x;
  // At 0 degrees up is (0, 1), at 90 it is (-1, 0): what hangs at y -60 then lies 60 to the right.
  const vec2 up(-std::sin(angle / kDegrees), std::cos(angle / kDegrees));
  const vec2 arrow = RectOf(*enemyDirectUI).size / 2.f;
  MarkReach reach{-arrow, arrow};
  for (const char* part : {"Face", "Distance"}) {
    SceneObject* hanging = enemyDirectUI->Child(part);
    if (!hanging || !hanging->IsOn()) continue;
    const vec2 half = RectOf(*hanging).size / 2.f, middle = up * hanging->LocalPosition().y;
    reach = {glm::min(reach.low, middle - half), glm::max(reach.high, middle + half)};
  }
  return {reach.low * scale, reach.high * scale};
}

void EnemyDirectTip::Fade(float wanted) {
  // A full change takes 0.2 seconds: at 0.02 seconds a frame, a tenth each.
  const float most = Time::delta / kFade;
  shown_ += std::clamp(wanted - shown_, -most, most);
  enemyDirectUI->Show(shown_ > 0);
  enemyDirectUI->Get<CanvasGroup>()->alpha = shown_;
}

void EnemyDirectTip::UpdataDistance(int distance, bool show) {
  // Started sets dis_text for bosses and elites only; for other marks this does nothing.
  if (!dis_text) return;
  if (show) dis_text->SetText(std::to_string(distance));
  dis_text->object->Show(show);
}

void EnemyDirectTip::DestroyDirect() {
  if (enemyDirectUI) World::Destroy(enemyDirectUI);
  is_Open = false;
}

void EnemyDirectTip::Destroyed() { DestroyDirect(); }
