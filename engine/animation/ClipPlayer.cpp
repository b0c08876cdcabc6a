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
  static std::set<std::string, std::less<>> missing;
  if (!found && missing.emplace(name).second) Error(Where(), "no clip '{}'", name);
  return found;
}

void ClipPlayer::Created() {
  if (!playing_) playing_ = Find(clip);
}

void ClipPlayer::Play(std::string_view name) {
  if (clip != name || IsAtEnd()) Restart(name);
}

void ClipPlayer::Restart(std::string_view name) {
  clip = name;
  playing_ = Find(name);
  seconds_ = 0;
}

void ClipPlayer::Update() { seconds_ += Time::delta * speed; }

const Clip* ClipPlayer::Playing() const { return playing_; }
float ClipPlayer::Length() const { return playing_ ? playing_->length : 0; }
float ClipPlayer::Progress() const { return playing_ ? seconds_ / playing_->length : 1; }
bool ClipPlayer::IsAtEnd() const { return !playing_ || (!playing_->loop && Progress() >= 1); }
int ClipPlayer::FrameCount() const {
  return std::max(1, int(std::lround(Length() * kFramesPerSecond)));
}

int ClipPlayer::Frame() const {
  if (!playing_) return FrameCount();
  const float part =
      playing_->loop ? Progress() - std::floor(Progress()) : std::min(Progress(), 1.f);
  return int(part * FrameCount());
}

float ClipPlayer::Percent() const {
  return playing_ && playing_->loop ? Progress() * 100 : std::min(Progress(), 1.f) * 100;
}
