#include "game/menus/tutorial/MainSceneGuide.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/Landmarks.h"
#include "game/menus/LayerControler.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelTrack.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"

REGISTER(MainSceneGuide, Component)

namespace {
constexpr vec2 kBesideTile{80, 0};
constexpr float kHandRoom = 160, kHandLength = 280;                               // units
constexpr float kHandFromRight = 56, kHandFromLeft = -112, kHandFromBelow = -40;  // degrees
// How far from its target's middle the finger taps: units, and at most that part of a control.
constexpr float kFingerRoom = 20, kFingerPart = 0.2f;
constexpr vec2 kWrist{-30, 10};  // where the hand hangs in its node
constexpr float kBandTime = 0.3f;
constexpr float kBandRoom = 4;  // units around what is lit

LayerControler& Shell() { return *LayerControler::_instence; }
}  // namespace

// ------------------------------------------------------------------------------------- pointers
void MainSceneGuide::ShowThisGuideInfo(SceneObject* icon) {
  Shell().CloseAllButton(true);
  Light(icon, 0.049f, {40, 0}, [] { Shell().OpenInformationButton(); });
}

void MainSceneGuide::ShowThisGuideShovelMap() {
  SceneObject* tile = MapGeneration::_instance->GetFristMap(kFirstStage);
  if (!tile) return CloseThisGuide();  // another chapter's board
  Shell().CloseAllButton(true);
  Light(tile, 0.114f, kBesideTile, [] { Shell().OpenMapOneShovelButton(); });
}

void MainSceneGuide::ShowThisGuideShovelButton() {
  Light(shovelButton->object, 0.075f, {80, -20});
  Shell().OpenMapOneShovelButton();
  MapControl::_instance->ControlBeginButtonClick(true, true, true, false);
}

void MainSceneGuide::PointToPoint(SceneObject* control, float toScale) {
  Shell().CloseAllButton(true);
  Light(control, toScale, {60, -40});
}

void MainSceneGuide::PointToPointMap(SceneObject* tile, float scale) {
  Shell().CloseAllButton(false);
  Light(tile, scale, kBesideTile);
}

void MainSceneGuide::CloseThisGuide() {
  closingIn_.Stop();  // a quick player is through before the hand has come
  target_ = nullptr;
  anim->Enable(false);
  for (SceneObject* part : {mask->object, shutters.get(), handeNode.get()}) part->Show(false);
  Shell().OpenAllButton();
  MapControl::_instance->ControlBeginButtonClick(true, true, true, true);
}

bool MainSceneGuide::IsPointing() const { return mask->object->IsOn(); }

bool MainSceneGuide::CanBeFollowed() const {
  if (!target_) return false;
  const std::vector<SceneObject*> hits = ui::HitsAt(Aim());
  if (!hits.empty() && hits.front()->Above<Canvas>()->order > Get<Canvas>()->order) return true;
  if (!isTile_) return ui::WhyNotTappable(*target_).empty();
  return tile_ && MapControl::_instance->IsInReach(*tile_);
}

vec2 MainSceneGuide::Aim() const {
  const Rect* control = target_->Get<Rect>();
  return control ? control->Middle() : ui::ScreenPoint(*target_);
}

// ------------------------------------------------------------------------------- light and hand
void MainSceneGuide::Light(SceneObject* target, float toScale, vec2 handOffset,
                           std::function<void()> then) {
  target_ = target;
  tile_ = target->Get<MapItem>();
  isTile_ = tile_ != nullptr;
  if (const Rect* control = target->Get<Rect>())  // to its corners, or the light would cut it
    toScale = std::max(toScale, glm::length(control->size) / 2 / ui::ScreenSize().y);
  toScale_ = toScale;
  handOffset_ = handOffset;
  mask->object->Show(true);
  shutters->Show(true);
  handeNode->Show(false);
  const auto setScale = [this](float scale) { mask->OwnMaterial().SetFloat("_scale", scale); };
  setScale(1);
  closingIn_.Stop();
  closingIn_ = CountTo(this, 1, toScale, animTime, setScale).Then(this, &MainSceneGuide::ShowHand);
  if (then) closingIn_.Then(this, std::move(then));
  LateUpdate();
}

void MainSceneGuide::ShowHand() {
  handeNode->Show(true);
  PopIn(handeNode);
  anim->Enable(true);
  anim->Play("HandMove");
}

void MainSceneGuide::ClickAnimPartic() { clickPartic->Play("Ring"); }

void MainSceneGuide::LateUpdate() {
  if (!IsPointing() || !target_) return;
  PlaceLight();
  PlaceShutters();
  PlaceHand();
}

void MainSceneGuide::PlaceLight() {
  const vec2 part = Aim() / ui::ScreenSize();
  mask->OwnMaterial().SetFloat("_U", part.x);
  mask->OwnMaterial().SetFloat("_V", part.y);
}

// A control can be pressed all over, also where it reaches into the dark.
void MainSceneGuide::PlaceShutters() {
  const vec2 screen = ui::ScreenSize();
  vec2 reach(toScale_ * screen.y);
  if (const Rect* control = target_->Get<Rect>())
    reach = glm::max(reach / 2.f, control->size / 2.f);
  const vec2 low = Aim() - reach, high = Aim() + reach;
  const std::pair<vec2, vec2> areas[] = {{{0, 0}, {low.x, screen.y}},
                                         {{high.x, 0}, screen},
                                         {{low.x, 0}, {high.x, low.y}},
                                         {{low.x, high.y}, {high.x, screen.y}}};
  int next = 0;
  for (const auto& [from, to] : areas) {
    SceneObject& shutter = *shutters->Child(next++);
    RectOf(shutter).SetSize(glm::max(to - from, vec2(0)));
    shutter.SetLocalPosition(vec3((from + to - screen) / 2.f, 0));
  }
}

// It comes from the lower right; at the right edge from below, at the lower edge from the side.
void MainSceneGuide::PlaceHand() {
  const vec2 aim = Aim(), screen = ui::ScreenSize();
  const bool isLow = aim.y < kHandRoom;
  const bool isRight = aim.x > screen.x - (isLow ? kHandLength : kHandRoom);
  vec2 room(kFingerRoom);
  if (const Rect* control = target_->Get<Rect>())
    room = glm::min(room, control->size * kFingerPart);
  const vec2 tip = aim + glm::clamp(handOffset_, -room, room) - kWrist;
  handeNode->SetLocalPosition(vec3(tip - screen / 2.f, 0));
  const float sideways = isRight ? kHandFromLeft : kHandFromRight;
  handeNode->Child("Wrist")->SetLocalEuler({0, 0, isLow ? sideways : isRight ? kHandFromBelow : 0});
}

// ------------------------------------------------------------------------------------- the band
void MainSceneGuide::FreeADSGuide(int step) {
  if (step != 1 && step != 2) return;
  for (const Ref<Image>& dark : {topmask, downmask}) RectOf(*dark->object).SetHeight(0);
  fontMask->Show(true);
  nextButton->object->Show(true);
  const InformationControler& page = *InformationControler::_instence;
  const Rect& lit =
      RectOf(step == 1 ? *page.LevelRewardObj->object : *page.playerDes->object->Parent());
  const float middle = lit.Middle().y, half = lit.Height() / 2 + kBandRoom;
  SlideBand(ui::ScreenSize().y - middle - half, middle - half).Delay(step == 1 ? 0 : 0.4f);
}

Routine MainSceneGuide::CloseInfoGuide() {
  co_await Seconds(1);
  SlideBand(0, 0).Then(this, [this] {
    fontMask->Show(false);
    nextButton->object->Show(false);
  });
}

// The dark above and below it goes to these heights.
Sequence MainSceneGuide::SlideBand(float top, float below) {
  return Sequence()
      .Append(HeightTo(topmask->object, top, kBandTime))
      .Join(HeightTo(downmask->object, below, kBandTime));
}
