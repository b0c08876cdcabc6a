#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/audio/bake/Baker.h"
#include "engine/audio/bake/Notes.h"
#include "engine/audio/bake/Room.h"
#include "engine/audio/bake/Text.h"

namespace bake {
namespace {

constexpr double kEvenLoudness = -23;  // LUFS of every note before its player's level
constexpr int kFarthest = 3;           // semitones that one slides
constexpr int kTakes = 3;              // a repeated note is never twice the same
constexpr double kBrighter = 1.4;      // dB of highs for each dB of force
constexpr double kClimbs = 0.15;       // dB by which each semitone up is played harder
constexpr double kSwells = 0.6;        // highs that a long breath or bow has more of in its middle
constexpr double kBoxy = 0.25;         // share around 680 Hz that each leaves to the others
constexpr double kEchoBright = -0.65;  // highs that an echo adds
constexpr double kLinger = 16;         // ms by which the middle of a phrase is late
constexpr double kWet = 0.45;          // the room's share: with more, notes jump from ear to ear

double BeatMs(const Recipe& piece) { return 60000 / piece.Number("tempo", 120); }
size_t BarsOf(const Recipe& section) { return Split(section.Word("chords"), '|').size(); }

bool Glides(const Recipe& layer) { return layer.Word("pitch").find('>') != std::string::npos; }

// A note that glides to its pitch comes from the one before, which was so many semitones higher.
Recipe SlidingFrom(int above, Recipe player) {
  const std::string from =
      fmt::format("{:f}", 440 * std::exp2((above - 9) / 12.));  // c4 is 9 below a4
  for (Recipe& layer : player.parts)
    if (Glides(layer)) layer.words["pitch"].replace(0, layer.Word("pitch").find('>'), from);
  return player;
}

// An instrument in a piece: plays all its keys equally loud.
class Player {
 public:
  Player(const Book& book, const Recipe& recipe, bool isHeld)
      : book_(book), recipe_(recipe), isHeld_(isHeld) {}

  Samples Play(int key, double ms, int take, int slide) {
    Samples sound;
    if (!even_.contains(key)) {
      sound = PlaySound(book_, recipe_, key, kEffectNoteMs, 1);
      even_[key] = Gain(kEvenLoudness - Loudness({sound}, 400));
    }
    if (sound.empty() || isHeld_ || take)
      sound = PlaySound(book_, slide ? SlidingFrom(slide, recipe_) : recipe_, key, ms, 1 + take);
    Filter box;
    box.Tune(680, 0.8);
    for (float& x : sound) {
      x *= float(even_[key]);
      box.Push(x);
      x -= float(kBoxy * box.band);
    }
    return sound;
  }

 private:
  const Book& book_;
  const Recipe& recipe_;
  bool isHeld_;
  std::map<int, double> even_;
};

// What a harder stroke has more of.
Samples HighsOf(Samples sound) {
  Filter filter;
  filter.Tune(2000, 0.7);
  for (float& x : sound) {
    filter.Push(x);
    x = float(filter.high);
  }
  return sound;
}

// Whether it sounds for as long as the note; what is struck or plucked dies away by itself.
bool IsHeld(const Recipe& player) {
  return std::any_of(player.parts.begin(), player.parts.end(), [](const Recipe& layer) {
    return layer.Word("env").find("note") != std::string::npos;
  });
}

// The notes of one line, repeated until the section is full.
std::vector<Note> NotesOf(const Recipe& line, const Recipe& section, const Recipe& player,
                          int tune) {
  const auto bars = Split(line.Word("notes"), '|');
  const std::string fill = line.Word("fill");  // the last bar
  const size_t length = BarsOf(section);
  NoteReader reader(section.Word("chords"), KeyOf(player.Word("from")).value_or(48));
  reader.tune = tune;
  for (size_t bar = 0; bar < length && !bars.empty(); ++bar)
    reader.Read(bar + 1 == length && !fill.empty() ? fill : bars[bar % bars.size()], double(bar),
                1);
  if (!reader.trouble.empty()) Complain(line, "what is " + reader.trouble + "?");
  if (!bars.empty() && length % bars.size())
    Complain(line, "the bars don't fill the section evenly");
  return reader.notes;
}

// One playing of a note.
struct Stroke {
  double at, length;  // ms
  double loud, bright, pan;
  double swell;  // highs that come and go while it is held
  double damp;   // what a sample after its length leaves of it: 1 lets it ring
};

// The tape that a piece is played onto: two ears, and what goes to the room.
class Tape {
 public:
  explicit Tape(double ms) : ears_(2, Samples(SamplesIn(ms))), send_(ears_[0].size()) {}

  void Add(const Stroke& stroke, const Samples& sound, const Samples& highs, double room) {
    const float left = float(stroke.loud * std::sqrt(0.5 - stroke.pan / 2)),
                right = float(stroke.loud * std::sqrt(0.5 + stroke.pan / 2)),
                far = float(stroke.loud * room), bright = float(stroke.bright),
                swell = float(4 * stroke.swell);
    const size_t end = SamplesIn(stroke.length);
    size_t at = SamplesIn(stroke.at) % send_.size();
    float held = 1;
    for (size_t i = 0; i < sound.size() && held > 0.001f; ++i) {
      if (i >= end) held *= float(stroke.damp);
      const float gone = std::min(1.f, float(i) / float(end));
      const float x = held * (sound[i] + (bright + swell * gone * (1 - gone)) * highs[i]);
      ears_[0][at] += left * x;
      ears_[1][at] += right * x;
      send_[at] += far * x;
      if (++at == send_.size()) at = 0;
    }
  }
  std::vector<Samples> Finish() {
    Room room(send_.size());
    const size_t end = std::min(send_.size(), SamplesIn(kEchoMs));
    for (size_t i = send_.size() - end; i < send_.size(); ++i)
      room.Push(send_[i]);  // the end's echo sounds on at the start
    for (size_t i = 0; i < send_.size(); ++i) {
      const auto heard = room.Push(send_[i]);
      for (size_t ear = 0; ear < 2; ++ear) ears_[ear][i] += float(kWet * heard[ear]);
    }
    return std::move(ears_);
  }

 private:
  std::vector<Samples> ears_;
  Samples send_;
};

class Band {
 public:
  Band(const Book& book, const Recipe& piece)
      : book_(book),
        beats_(piece.Number("beats", 4)),
        beatMs_(BeatMs(piece)),
        swing_(piece.Number("swing", 0)),
        tune_(int(piece.Number("tune", 0))),
        lengthMs_(PieceMs(piece)) {
    for (const Recipe& part : piece.parts)
      if (part.element == "player") {
        const bool isHeld = IsHeld(part);
        const bool slides = isHeld && std::any_of(part.parts.begin(), part.parts.end(), Glides);
        players_[part.Name()] = {&part, isHeld, slides, {}};
      }
  }

  void Read(const Recipe& section, double startBar) {
    for (const Recipe& line : section.parts) {
      const auto part = players_.find(line.Word("on"));
      if (part == players_.end())
        Complain(line, "no such player");
      else
        Read(line, section, startBar, part->second);
    }
  }
  // Whatever sounds the same is played once and laid down everywhere.
  std::vector<Samples> Play(std::stop_token stop) {
    Tape tape(lengthMs_);
    for (const auto& [name, part] : players_) {
      const double room = Gain(part.recipe->Number("room", -14)),
                   echo = part.recipe->Has("echo") ? Gain(part.recipe->Number("echo", 0)) : 0;
      Player player(book_, *part.recipe, part.isHeld);
      for (const auto& [same, strokes] : part.strokes) {
        if (stop.stop_requested()) return {{}};
        const Samples sound = player.Play(same[0], strokes[0].length, same[2], same[3]);
        const Samples highs = HighsOf(sound);
        const double sooner = lengthMs_ - SpeaksAfter(sound);  // before the start is the end
        for (Stroke stroke : strokes) {
          stroke.at += sooner;
          tape.Add(stroke, sound, highs, room);
          if (!echo) continue;
          stroke.at += 0.75 * beatMs_;
          stroke.loud *= echo;
          stroke.bright = kEchoBright;
          stroke.pan *= -1;
          tape.Add(stroke, sound, highs, room);
        }
      }
    }
    return tape.Finish();
  }

 private:
  struct Part {
    const Recipe* recipe;
    bool isHeld, slides;
    // By key, 5 ms of length, take and slide
    std::map<std::array<int, 4>, std::vector<Stroke>> strokes;
  };
  const Book& book_;
  double beats_, beatMs_, swing_;
  int tune_;
  double lengthMs_;
  std::map<std::string, Part> players_;
  Dice hand_{7};  // nobody plays like a machine

  void Read(const Recipe& line, const Recipe& section, double startBar, Part& part) {
    const Recipe& player = *part.recipe;
    const double level =
        player.Number("level", 0) + section.Number("level", 0) + line.Number("level", 0);
    const double strum = player.Number("strum", 0), damp = player.Number("damp", 0);
    int take = 0;
    const Note* before = nullptr;
    for (const Note& note : NotesOf(line, section, player, tune_)) {
      const double across = IsOnBeat(note) ? double(note.strum) : 2 - double(note.strum);
      const double late = std::max(0., across) * strum + 4 * (1 + hand_.Roll());
      const double climb = before ? std::clamp(kClimbs * (note.key - before->key), -1., 1.) : 0;
      const double force = note.accent + StressOf(note) + climb + 0.7 * hand_.Roll();
      const double highs = Gain(player.Number("bright", 0) + hand_.Roll()) *
                           std::clamp(Gain(kBrighter * force), 0.3, 1.6);
      const double length = note.length * beats_ * beatMs_ * 0.95;
      const bool joins = part.slides && before && before->at < note.at &&
                         before->at + before->length > note.at - 0.001;
      const int slide = joins ? std::clamp(before->key - note.key, -kFarthest, kFarthest) : 0;
      part.strokes[{note.key, part.isHeld ? int(length / 5) : 0, slide ? 0 : take++ % kTakes,
                    slide}]
          .push_back({.at = MsOf(startBar + note.at) + late,
                      .length = length,
                      .loud = Gain(level + force),
                      .bright = highs - 1,
                      .pan = std::clamp(player.Number("pan", 0) +
                                            player.Number("width", 0) * (note.key - 72) / 24,
                                        -0.9, 0.9),
                      .swell = part.isHeld ? kSwells * std::min(1., length / 1500) : 0,
                      .damp = damp ? std::exp(-3 / double(SamplesIn(damp))) : 1});
      before = &note;
    }
  }
  // Between two beats the hand goes up again.
  bool IsOnBeat(const Note& note) const {
    const double beat = note.at * beats_;
    return std::abs(beat - std::round(beat)) < 0.01;
  }
  // A phrase of four bars swells and ebbs. In it the first beat leads, and what runs to the next
  // beat steps back, unless it is held across that.
  double StressOf(const Note& note) const {
    const double swell = std::sin(std::numbers::pi * Fraction(note.at / 4));
    if (IsOnBeat(note)) return swell + (Fraction(note.at) < 0.01 ? 0.5 : -0.5);
    return swell + (note.length * beats_ > 0.9 ? 0 : -2);
  }
  // Swing: what falls between two beats comes late. And all of them hurry and linger together.
  double MsOf(double bar) const {
    const double beat = bar * beats_, part = Fraction(beat);
    return (beat + std::min(part, 1 - part) * swing_) * beatMs_ +
           kLinger * (1 - std::cos(kTurn * bar / 4)) / 2;
  }
};

}  // namespace

double PieceMs(const Recipe& piece) {
  double bars = 0;
  for (const std::string& name : Split(piece.Word("order"), ' '))
    if (const Recipe* section = Find(piece.parts, "section", name))
      bars += double(BarsOf(*section));
  return bars * piece.Number("beats", 4) * BeatMs(piece);
}

std::vector<float> OpeningsOf(const Recipe& piece) {
  const auto order = Split(piece.Word("order"), ' ');
  const size_t count = std::min(order.size(), size_t(piece.Number("openings", 3)));
  std::vector<float> openings;
  Recipe before = piece;
  before.words["order"].clear();
  for (size_t i = 0; i < order.size(); ++i) {
    if (i == openings.size() * order.size() / count)
      openings.push_back(float(PieceMs(before) / 1000));
    before.words["order"] += order[i] + " ";
  }
  return openings;
}

std::vector<Samples> PlayPiece(const Book& book, const Recipe& piece, std::stop_token stop) {
  Band band(book, piece);
  double bar = 0;
  for (const std::string& name : Split(piece.Word("order"), ' ')) {
    const Recipe* section = Find(piece.parts, "section", name);
    if (!section) {
      Complain(piece, "no section " + name);
      continue;
    }
    band.Read(*section, bar);
    bar += double(BarsOf(*section));
  }
  return band.Play(stop);
}

}  // namespace bake
