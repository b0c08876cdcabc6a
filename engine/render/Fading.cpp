#include "engine/render/Fading.h"

#include "engine/time/Time.h"

namespace {
constexpr float kFades = .16f;  // seconds
constexpr double kCut = .3;     // since the last picture: another scene, or another window
}  // namespace

void Fading::Finish(View& view) {
  if (Time::now < then_ || Time::now > then_ + kCut) before_.clear(), gone_.clear();
  then_ = Time::now;
  // Visuals keep their order, new ones come last: whoever is missing has gone.
  size_t here = 0;
  for (size_t i = 0; i < before_.size(); i++) {
    if (here < shown_.size() && shown_[here].who == before_[i].who) {
      here++;
      continue;
    }
    const size_t end = i + 1 < before_.size() ? before_[i + 1].first : quads_.size();
    for (size_t k = before_[i].first; k < end; k++)
      if (!quads_[k].texture) gone_.push_back({quads_[k], Time::now});
  }
  quads_ = view.quads;
  before_.swap(shown_);
  shown_.clear();
  std::erase_if(gone_, [](const Gone& one) { return Time::now - one.when >= kFades; });
  for (const Gone& one : gone_) {
    view.quads.push_back(one.quad);
    view.quads.back().color.a *= 1 - static_cast<float>(Time::now - one.when) / kFades;
  }
}
