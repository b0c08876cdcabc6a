#include "engine/audio/bake/Sources.h"

#include <complex>

#include "engine/platform/ParseNumber.h"

namespace bake {
namespace {

// Rounds the jump of a saw or square, so that high notes stay clean.
double Corner(double phase, double step) {
  if (phase < step) return -std::pow(phase / step - 1, 2);
  return phase > 1 - step ? std::pow((phase - 1) / step + 1, 2) : 0;
}

double Sine(double phase, double) { return std::sin(kTurn * phase); }
double Triangle(double phase, double) { return 1 - 4 * std::abs(Fraction(phase + 0.25) - 0.5); }
double Saw(double phase, double step) { return 2 * phase - 1 - Corner(phase, step); }
double Square(double phase, double step) {
  return (phase < 0.5 ? 1 : -1) + Corner(phase, step) - Corner(Fraction(phase + 0.5), step);
}

// The breath that vocal cords let through: it swells, and stops when they clap together.
double Throat(double phase, double step) {
  constexpr double kSwells = 0.42, kCloses = 0.6;
  if (phase < kSwells) return 0.4 * std::sin(kTurn / 2 * phase / kSwells);
  if (phase < kCloses) return -std::sin(kTurn / 4 * (phase - kSwells) / (kCloses - kSwells));
  return -std::exp((kCloses - phase) / std::max(0.01, step));
}

// A plain wave; "fm" (a ratio) and "index" bend it into bells, horns and motors. "breath" roughens
// it, as whoever blows does.
Samples Tone(const Playing& play) {
  const Wave wave = WaveOf(play.layer, "sine");
  const auto pitch = play.Pitch();
  const Curve index = play.CurveOf("index", "1");
  const double ratio = play.layer.Number("fm", 0), breath = play.layer.Number("breath", 0);
  Samples out(play.Size());
  double phase = 0, bend = 0, step = 0, depth = 0, air = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    if (i % kStep == 0) {
      step = pitch(MsAt(i)) / kRate;
      depth = ratio ? index.At(MsAt(i)) / kTurn : 0;
    }
    const double bent = depth ? depth * std::sin(kTurn * bend) : 0;
    if (breath) air += 0.02 * (play.dice.Roll() - air);
    out[i] = float(wave(Fraction(phase + bent), step) * (1 + 15 * breath * air));
    phase = Fraction(phase + step);
    bend = Fraction(bend + step * ratio);
  }
  return out;
}

// Grains that fall at random, so many a second.
Samples Dust(const Playing& play) {
  const Curve grains = play.CurveOf("dust", "0");
  Samples out(play.Size());
  for (size_t i = 0; i < out.size(); ++i)
    if (std::abs(play.dice.Roll()) * kRate < grains.At(MsAt(i))) out[i] = float(play.dice.Roll());
  return out;
}

// Hiss; with a "pitch" it holds each value for a while and rattles.
Samples Noise(const Playing& play) {
  if (play.layer.Has("dust")) return Dust(play);
  const bool held = play.layer.Has("pitch");
  const Curve rate = play.CurveOf("pitch", "0");
  Samples out(play.Size());
  double phase = 1, value = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    phase += held ? rate.At(MsAt(i)) / kRate : 1;
    if (phase >= 1) value = play.dice.Roll();
    phase = Fraction(phase);
    out[i] = float(value);
  }
  return out;
}

// What a thing sounds like when struck: its overtones, and how much weaker and shorter the high
// ones are.
struct Thing {
  const char* name;
  std::vector<double> overtones;
  double weaker, shorter;
};

const Thing& ThingOf(const Recipe& layer) {
  static const Thing things[] = {
      {"tine", {1, 2, 6.27, 17.5}, 1.1, 0.8},   // music box, toy piano
      {"bar", {1, 2.76, 5.4, 8.93}, 0.9, 0.9},  // glockenspiel
      {"wood", {1, 2.57, 4.35, 6.8}, 0.7, 0.5},
      {"slat", {1, 3.94, 9.3}, 0.9, 0.75},  // tuned wood: marimba
      {"skin", {1, 1.59, 2.14, 2.3, 2.65, 2.92, 3.6}, 0.9, 0.5},
      {"tin", {1, 1.43, 1.87, 2.36, 2.81, 3.42, 4.1, 4.77, 5.63, 6.9, 8.2}, 0.25, 0.45},
      {"glass", {1, 2.32, 4.25, 6.63, 9.38}, 0.3, 0.4},
      {"bell", {0.5, 1, 1.19, 1.56, 2, 2.51, 2.66, 3.01, 4.1}, 0.5, 0.6}};
  const std::string name = layer.Word("of", "tine");
  for (const Thing& thing : things)
    if (thing.name == name) return thing;
  Complain(layer, "no such thing to strike: " + name);
  return things[0];
}

// A struck thing, as a sum of dying overtones; "soft" is the felt on the hammer.
Samples Ring(const Playing& play) {
  const Thing& thing = ThingOf(play.layer);
  const double soft = play.layer.Number("soft", 0);
  const auto pitch = play.Pitch();
  Samples out(play.Size());
  for (const double overtone : thing.overtones) {
    const double height = std::max(overtone, 1.);
    const double fade = std::pow(0.001, (std::pow(height, thing.shorter) - 1) / out.size());
    const double level = std::pow(height, -thing.weaker - soft) * (1 + 0.15 * play.dice.Roll());
    std::complex<double> swing(0, level), turn;
    double latest = 0;
    for (size_t i = 0; i < out.size(); ++i) {
      const double hertz = i % kStep == 0 ? pitch(MsAt(i)) * overtone : latest;
      if (hertz != latest) {
        latest = hertz;
        turn = hertz > 0.45 * kRate ? 0 : std::polar(fade, kTurn * hertz / kRate);
      }
      out[i] += float((swing *= turn).real());
    }
  }
  return out;
}

// What a string did some samples ago.
double Ago(const Samples& string, size_t now, double samples) {
  const double place = double(now) - samples;
  if (place < 0) return 0;
  const size_t whole = size_t(place);
  return string[whole] + (place - whole) * (string[whole + 1] - string[whole]);
}

// A plucked string, rubber band or ruler: "bright" from 0 (thumb) to 1 (pick), "spot" is where it
// is plucked.
Samples String(const Playing& play) {
  const auto pitch = play.Pitch();
  const double bright = play.layer.Number("bright", 0.5), blur = 0.5 - 0.4 * bright;
  const double period = kRate / pitch(0), spot = play.layer.Number("spot", 0.2);
  // How sharply the string takes the pluck's shape.
  const double follow = 0.03 + 0.97 * bright * bright;
  Samples out(play.Size());
  double push = 0, delay = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    if (i % kStep == 0) delay = std::max(1., kRate / pitch(MsAt(i)) - blur);
    const double pluck = i < period * spot ? 1 - spot : i < period ? -spot : 0;
    push += follow * (pluck - push);
    out[i] =
        float(push + 0.998 * ((1 - blur) * Ago(out, i, delay) + blur * Ago(out, i, delay + 1)));
  }
  return out;
}

}  // namespace

Playing::Motion Playing::Swing(const char* key) const {
  const std::string word = layer.Word(key);
  std::string_view rest = word;
  const auto take = [&] { return TakeNumber<double>(rest).value_or(0); };
  double rate = take(), depth = take(), full = take();
  if (full) rate *= 1 + 0.12 * dice.Roll();  // what grows is played by hand, each time anew
  if (endless) rate = std::max(1., std::round(rate * ms / 1000)) * 1000 / ms;
  full = std::max(full, 1.);
  return [=](double ms) {
    return depth ? depth * std::min(1., ms / full) * std::sin(kTurn * rate * ms / 1000) : 0;
  };
}

Playing::Motion Playing::Sway() const {
  const double depth = layer.Number("sway", 0), slow = 2 + dice.Roll(), fast = 7 + 2 * dice.Roll(),
               start = dice.Roll();
  return [=](double ms) {
    return depth * (0.6 * std::sin(kTurn * (slow * ms / 1000 + start)) +
                    0.4 * std::sin(kTurn * (fast * ms / 1000 - 3 * start)));
  };
}

Playing::Motion Playing::Pitch() const {
  const auto hertz = [curve = CurveOf("pitch", "c4"), vibrato = Swing("vibrato"),
                      sway = layer.Number("sway", 0) ? Sway() : Motion(), tune = tune](double ms) {
    return tune * curve.At(ms) * std::exp2((vibrato(ms) + (sway ? sway(ms) : 0)) / 1200);
  };
  if (!endless) return hertz;
  double waves = 0;
  for (double t = 0; t < ms; ++t) waves += hertz(t) / 1000;
  const double fit = std::max(1., std::round(waves)) / waves;
  return [=](double ms) { return fit * hertz(ms); };
}

Wave WaveOf(const Recipe& layer, const char* otherwise) {
  static const std::map<std::string, Wave> waves = {
      {"sine", Sine}, {"triangle", Triangle}, {"saw", Saw}, {"square", Square}, {"throat", Throat}};
  const auto it = waves.find(layer.Word("wave", otherwise));
  if (it != waves.end()) return it->second;
  Complain(layer, "no such wave");
  return Sine;
}

Source SourceOf(const std::string& element) {
  static const std::map<std::string, Source> sources = {
      {"tone", Tone}, {"noise", Noise}, {"ring", Ring}, {"string", String}, {"voice", Babble}};
  const auto it = sources.find(element);
  return it == sources.end() ? nullptr : it->second;
}

}  // namespace bake
