// One layer of a sound: a source, shaped by filters, envelope and level.
#pragma once
#include <string>

#include "engine/audio/bake/Recipe.h"
#include "engine/audio/bake/Signal.h"
#include "engine/audio/bake/Text.h"

namespace bake {

// "attack hold decay" in ms; the hold "note" lasts as long as the note.
struct Envelope {
  double attack = 1, hold = 0, decay = 200;
  Envelope(const std::string& text, double noteMs);
  double At(double ms) const;
  double Length() const { return attack + hold + decay; }
};

// `tune` multiplies the pitches; `loopMs` is the length of the loop that the sound makes, or 0.
Samples PlayLayer(const Recipe& layer, double tune, double noteMs, double loopMs, Dice& dice);

}  // namespace bake
