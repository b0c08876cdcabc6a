/*
 * Plays a clip by counting its seconds and, for walks and runs, matches its pace to the ground
 * that the body covers. Restart chooses the clip and measures its stride; Update then asks Pace,
 * which may let Show put a slower gait on screen. Time and progress belong to the clip that was
 * asked for, even while another is shown.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/object/Register.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"

REGISTER(ClipPlayer, Component)

namespace {

constexpr float kFramesPerSecond = 30;

// From which speed on a body shows this gait; a little more or less before it changes.
struct GaitFrom {
  const char* clip;
  float speed;
};
// The index is the gait's number in asked_ and shownGait_, so the speeds must rise.
constexpr GaitFrom kGaits[] = {{"idle", 0}, {"walk", .7f}, {"run", 2.8f}};
// Keeps a body from flickering between gaits: idle gives way to walk above .84, and walk to idle
// below .56.
constexpr float kMargin = .2f;

// The rules' names for what the recipes call otherwise.
std::string RecipeName(std::string_view name) {
  std::string lower(name);
  std::transform(lower.begin(), lower.end(), lower.begin(),
                 [](unsigned char c) { return std::tolower(c); });
  if (lower == "enter") return "climb";
  if (lower == "gnawing") return "gnaw";
  return lower;
}

}  // namespace

const Clip* ClipPlayer::Find(std::string_view name) const {
  const Figure* figure = object->Below<Figure>(true);
  const std::string recipe = RecipeName(name);
  const Clip* found = figure ? figure->Toy().FindClip(recipe) : Clip::Find(recipe);
  // Shared by all players, so each missing name is reported once and not every time it is played.
  static std::set<std::string, std::less<>> missing;
  if (!found && missing.emplace(name).second) Error(Where(), "no clip '{}'", name);
  return found;
}

void ClipPlayer::Created() {
  if (!playing_) Restart(clip);
}

void ClipPlayer::Play(std::string_view name) {
  if (clip != name || IsAtEnd()) Restart(name);
}

void ClipPlayer::Restart(std::string_view name) {
  clip = name;
  playing_ = shown_ = Find(name);
  seconds_ = 0;
  const Figure* figure = object->Below<Figure>(true);
  stride_ = playing_ && figure ? StrideOf(figure->Toy().skeleton, *playing_) : 0;
  // A clip without a stride gets 0, and Update then leaves Pace out. Anything else means that
  // there is a clip and a figure, on which Pace and Show rely.
  asked_ = shownGait_ = stride_ == 0 ? 0 : name == "Run" ? 2 : 1;
}

void ClipPlayer::Update() { seconds_ += Time::delta * speed * (asked_ ? Pace() : 1); }

// How fast the clip goes, so that the feet cover the ground that the body does.
float ClipPlayer::Pace() {
  const std::optional<float> moves = gait_.SpeedOf(*object);
  if (!moves) return 1;
  const float ground = *moves;
  // Never goes above the gait that was asked for: a fast body that plays "Walk" does not run.
  int fits = shownGait_;
  while (fits < asked_ && ground > kGaits[fits + 1].speed * (1 + kMargin)) fits++;
  while (fits > 0 && ground < kGaits[fits].speed * (1 - kMargin)) fits--;
  if (fits != shownGait_) Show(fits);
  // Makes the rounds fit the shown clip. With length 2, stride 1.5 and ground 3 the factor is 4:
  // two rounds a second, 3 units. Without a stride the shown clip runs at its own length.
  return playing_->length * (stride_ > 0 ? ground / stride_ : 1 / shown_->length);
}

void ClipPlayer::Show(int gait) {
  const Model& toy = object->Below<Figure>(true)->Toy();
  shownGait_ = gait;
  shown_ = gait == asked_ ? playing_ : toy.FindClip(kGaits[gait].clip);
  stride_ = StrideOf(toy.skeleton, *shown_);
}

const Clip* ClipPlayer::Shown() const { return shown_; }
float ClipPlayer::Length() const { return playing_ ? playing_->length : 0; }
float ClipPlayer::Progress() const { return playing_ ? seconds_ / playing_->length : 1; }
bool ClipPlayer::IsAtEnd() const { return !playing_ || (!playing_->loop && Progress() >= 1); }
int ClipPlayer::FrameCount() const {
  return std::max(1, int(std::lround(Length() * kFramesPerSecond)));
}

// A loop stays below FrameCount; a clip that has ended, or is unknown, gives FrameCount itself.
int ClipPlayer::Frame() const {
  if (!playing_) return FrameCount();
  const float part =
      playing_->loop ? Progress() - std::floor(Progress()) : std::min(Progress(), 1.f);
  return int(part * FrameCount());
}

float ClipPlayer::Percent() const {
  return playing_ && playing_->loop ? Progress() * 100 : std::min(Progress(), 1.f) * 100;
}
