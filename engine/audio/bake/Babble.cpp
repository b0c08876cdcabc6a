// The toys' speech: no words, but a mouth that opens and closes on the letters of "say".
#include <array>

#include "engine/audio/bake/Sources.h"

namespace bake {
namespace {

// A sound of speech: three resonances of the mouth, how much throat and breath are in it, and
// its length in ms (0: a vowel, which shares the time that is left).
struct Letter {
  char name;
  double f1, f2, f3, voice, breath, ms;
};

constexpr Letter kLetters[] = {
    {'x', 520, 1450, 2450, 0.9, 0, 0},  // "uh", and whatever is no letter
    {'a', 760, 1200, 2600, 1, 0, 0},     {'e', 480, 1850, 2600, 1, 0, 0},
    {'i', 300, 2250, 3000, 1, 0, 0},     {'o', 480, 850, 2500, 1, 0, 0},
    {'u', 330, 700, 2400, 1, 0, 0},      {'m', 260, 900, 2200, 0.3, 0, 55},
    {'n', 260, 1500, 2400, 0.3, 0, 50},  {'l', 360, 1150, 2600, 0.5, 0, 45},
    {'w', 300, 650, 2300, 0.5, 0, 50},   {'y', 280, 2250, 3000, 0.5, 0, 50},
    {'r', 420, 1250, 1650, 0.5, 0, 55},  {'b', 250, 700, 2200, 0.04, 0, 35},
    {'d', 280, 1700, 2600, 0.04, 0, 35}, {'g', 280, 2000, 2500, 0.04, 0, 35},
    {'p', 500, 900, 2400, 0, 0.02, 40},  {'t', 500, 1900, 3400, 0, 0.03, 40},
    {'k', 500, 1700, 2500, 0, 0.03, 40}, {'h', 700, 1300, 2600, 0.05, 0.6, 50},
    {'f', 1500, 4000, 7000, 0, 0.4, 60}, {'s', 3000, 5500, 7500, 0, 0.8, 70}};

const Letter& LetterOf(char name) {
  for (const Letter& letter : kLetters)
    if (letter.name == name) return letter;
  return kLetters[0];
}

struct Spoken {
  Letter letter;
  double until;  // ms
};

// Consonants keep their length where there is room; the vowels share the rest.
std::vector<Spoken> Spell(const std::string& text, double ms) {
  std::vector<Spoken> spoken;
  double fixed = 0, vowels = 0, end = 0;
  for (const char c : text.empty() ? "a" : text) {
    spoken.push_back({LetterOf(c), 0});
    fixed += spoken.back().letter.ms;
    vowels += spoken.back().letter.ms == 0;
  }
  const double squeeze = std::min(1., 0.6 * ms / std::max(1., fixed));
  const double vowel = (ms - fixed * squeeze) / std::max(1., vowels);
  for (Spoken& now : spoken) now.until = end += now.letter.ms ? now.letter.ms * squeeze : vowel;
  return spoken;
}

// The mouth on its way from letter to letter.
class Mouth {
 public:
  Mouth(const Letter& first, double size) : now_(first), size_(size) {
    now_.voice = now_.breath = 0;
  }

  void MoveTo(const Letter& next) {  // called every kStep samples
    const auto move = [](double& from, double to, double ms) {
      from += (to - from) * MsAt(kStep) / ms;
    };
    move(now_.f1, next.f1, 14);
    move(now_.f2, next.f2, 14);
    move(now_.f3, next.f3, 14);
    move(now_.voice, next.voice, 5);
    move(now_.breath, next.breath, 4);
    formants_[0].Tune(now_.f1 * size_, 5);
    formants_[1].Tune(now_.f2 * size_, 8);
    formants_[2].Tune(now_.f3 * size_, 9);
    formants_[3].Tune(3700 * size_, 9);
  }
  double Shape(double throat) {
    for (Filter& formant : formants_) formant.Push(throat);
    return formants_[0].band - 1.4 * formants_[1].band + 1.3 * formants_[2].band -
           0.9 * formants_[3].band;
  }
  double voice() const { return now_.voice; }
  double breath() const { return now_.breath; }

 private:
  Letter now_;
  double size_;
  std::array<Filter, 4> formants_;
};

}  // namespace

// "size" of the mouth (1.3 is a child), "breath", and "buzz", how hoarse the throat is. No throat
// holds its pitch: it trembles a little, and gives way at every consonant.
Samples Babble(const Playing& play) {
  const auto spoken = Spell(play.layer.Word("say"), play.ms);
  const Wave wave = WaveOf(play.layer, "throat");
  const auto pitch = play.Pitch();
  const double buzz = play.layer.Number("buzz", 0), breath = play.layer.Number("breath", 0.12);
  const double trembles = play.layer.Has("sway") ? 0.15 : 0.4;  // who sings, holds it better
  Mouth mouth(spoken.front().letter, play.layer.Number("size", 1));
  Samples out(play.Size());
  double phase = 0, step = 0, tremble = 0;
  for (size_t i = 0, now = 0; i < out.size(); ++i) {
    if (i % kStep == 0) {
      while (now + 1 < spoken.size() && MsAt(i) >= spoken[now].until) ++now;
      mouth.MoveTo(spoken[now].letter);
      tremble += 0.01 * (trembles * play.dice.Roll() - tremble);
      step = pitch(MsAt(i)) * (1 + tremble) * std::min(1., 0.93 + 0.08 * mouth.voice()) / kRate;
    }
    const double cords = wave(phase, step);
    const double hoarse = buzz ? std::tanh(cords * (1 + 5 * buzz)) : cords;
    const double air = mouth.breath() + breath * mouth.voice() * (phase < 0.6 ? 1 : 0.3);
    out[i] = float(mouth.Shape(mouth.voice() * hoarse + air * play.dice.Roll()));
    phase = Fraction(phase + step);
  }
  return out;
}

}  // namespace bake
