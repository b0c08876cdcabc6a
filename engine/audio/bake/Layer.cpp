#include "engine/audio/bake/Layer.h"

#include "engine/audio/bake/Sources.h"
#include "engine/platform/ParseNumber.h"

namespace bake {
namespace {

void FilterBy(const char* key, const char* otherwise, double Filter::*result, const Playing& play,
              Samples& sound) {
  if (play.layer.Word(key, otherwise).empty()) return;
  const Curve hertz = play.CurveOf(key, otherwise);
  const double q = play.layer.Number("q", 0.7);
  Filter filter;
  double latest = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double now = i % kStep == 0 ? hertz.At(MsAt(i)) : latest;
    if (now != latest) filter.Tune(latest = now, q);
    filter.Push(sound[i]);
    sound[i] = float(filter.*result);
  }
}

void Drive(double decibels, Samples& sound) {
  const double push = Gain(decibels) / PeakOf(sound);
  for (float& x : sound) x = float(std::tanh(x * push));
}

// A gain that is looked up every kStep samples and goes straight in between.
template <class GainAt>
void Follow(GainAt gainAt, Samples& sound) {
  double now = 0, step = 0, next = gainAt(0.);
  for (size_t i = 0; i < sound.size(); ++i, now += step) {
    if (i % kStep == 0) {
      now = next;
      next = gainAt(MsAt(i + kStep));
      step = (next - now) / kStep;
    }
    sound[i] *= float(now);
  }
}

void Shape(const Envelope& envelope, const Playing& play, Samples& sound) {
  if (!play.endless) Follow([&](double ms) { return envelope.At(ms); }, sound);
  if (!play.layer.Has("tremolo")) return;
  const auto tremolo = play.Swing("tremolo");
  Follow([&](double ms) { return Gain(tremolo(ms) / 2); }, sound);
}

// Brings the peak to "level", whatever the filters took away, so that levels mean what they say.
// An endless layer fades in and out over its seam: noise by power, as it has nothing in common with
// its start.
void Level(const Playing& play, Samples& sound) {
  const Curve level = play.CurveOf("level", "0");
  const bool noise = play.layer.element == "noise";
  const double top = 1 / PeakOf(sound), seam = SamplesIn(Playing::kSeam);
  Follow([&](double ms) { return top * Gain(level.At(ms)); }, sound);
  for (size_t i = 0; play.endless && i < sound.size(); ++i) {
    const double near = std::min({1., i / seam, (sound.size() - i) / seam});
    sound[i] *= float(noise ? std::sqrt(near) : near);
  }
}

}  // namespace

Envelope::Envelope(const std::string& text, double noteMs) {
  const std::vector<std::string> words = Split(text, ' ');
  if (words.size() > 0) attack = LeadingNumber<double>(words[0]);
  if (words.size() > 1)
    hold = words[1] == "note" ? std::max(0., noteMs - attack) : LeadingNumber<double>(words[1]);
  if (words.size() > 2) decay = LeadingNumber<double>(words[2]);
  attack = std::max(attack, 0.3);
  decay = std::max(decay, 2.);
}

double Envelope::At(double ms) const {
  if (ms < attack) return 0.5 - 0.5 * std::cos(kTurn / 2 * ms / attack);
  const double gone = std::clamp((ms - attack - hold) / decay, 0., 1.);
  return (std::pow(0.001, gone) - 0.001) / 0.999;
}

Samples PlayLayer(const Recipe& layer, double tune, double noteMs, double loopMs, Dice& dice) {
  const bool endless = loopMs > 0 && !layer.Has("env");
  const Envelope envelope(layer.Word("env"), noteMs);
  const Playing play{layer, dice, endless ? loopMs : envelope.Length(), tune, endless};
  Samples sound = SourceOf(layer.element)(play);
  FilterBy("band", "", &Filter::band, play, sound);
  FilterBy("low", "", &Filter::low, play, sound);
  if (const double drive = layer.Number("drive", 0)) Drive(drive, sound);
  // What no speaker plays only costs loudness. Struck things have none of it, nor has a band.
  const bool rumbles = layer.element != "ring" && !layer.Has("band");
  FilterBy("high", rumbles ? "35" : "", &Filter::high, play, sound);
  Shape(envelope, play, sound);
  Level(play, sound);
  return sound;
}

}  // namespace bake
