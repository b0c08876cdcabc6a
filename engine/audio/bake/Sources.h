// The five things that make a sound before anything shapes it: a tone, noise, a struck thing,
// a plucked string and a babbling mouth.
#pragma once
#include <functional>
#include <string>

#include "engine/audio/bake/Recipe.h"
#include "engine/audio/bake/Signal.h"
#include "engine/audio/bake/Text.h"

namespace bake {

// One playing of a layer.
struct Playing {
  const Recipe& layer;
  Dice& dice;
  double ms;             // as long as the curves last
  double tune = 1;       // the note: pitches are multiplied by this
  bool endless = false;  // fills a loop: plays on for kSeam ms and meets its own start

  static constexpr double kSeam = 60;

  using Motion = std::function<double(double ms)>;
  size_t Size() const { return SamplesIn(ms + (endless ? kSeam : 0)); }
  Curve CurveOf(const char* key, const char* otherwise) const {
    return {layer.Word(key, otherwise), ms, dice};
  }
  // "rate depth": from -depth to depth; whole swings in a loop.
  Motion Swing(const char* key) const;
  Motion Sway() const;   // breath that is never quite even: cents
  Motion Pitch() const;  // hertz; whole waves in a loop
};

using Source = Samples (*)(const Playing&);
Source SourceOf(const std::string& element);  // none when there is no such thing

// One period goes from 0 to 1; `step` is how far a sample goes.
using Wave = double (*)(double phase, double step);
Wave WaveOf(const Recipe& layer, const char* otherwise);

Samples Babble(const Playing& play);

}  // namespace bake
