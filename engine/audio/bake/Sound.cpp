/*
 * Plays recipes into samples and tells how long they last. PlaySound and PlayInRoom take a sound's
 * parts to PlayPart, which hands lines to PlayJingle and other layers to PlayRepeats; a jingle
 * calls PlaySound again for its notes, so sounds can be built on sounds. SoundMs and LayerMs walk
 * the same tree without making samples, so a change of timing has to be made on both sides. The
 * seed chooses turns and words and feeds the dice.
 */
#include <utility>

#include "engine/audio/bake/Baker.h"
#include "engine/audio/bake/Layer.h"
#include "engine/audio/bake/Notes.h"
#include "engine/audio/bake/Room.h"
#include "engine/audio/bake/Text.h"
#include "engine/platform/ParseNumber.h"

namespace bake {
namespace {

// What a line plays: one of several turns, by the take.
std::vector<std::string> TurnsOf(const Recipe& line) { return Split(line.Word("notes"), '|'); }

// A jingle: notes on another sound, each word one step long.
struct Jingle {
  // Null when the book has no such sound. The notes are then empty, so whoever goes through them
  // may use the player unchecked.
  const Recipe* player;
  double stepMs;
  std::vector<Note> notes;

  Jingle(const Book& book, const Recipe& line, const std::string& text)
      : player(Find(book, "sound", line.Word("on"))), stepMs(line.Number("step", 120)) {
    NoteReader reader("", 48);
    reader.Read(text, 0, double(Split(text, ' ').size()));
    notes = reader.notes;
    if (!player) Complain(line, "no such player");
    if (!reader.trouble.empty()) Complain(line, "what is " + reader.trouble + "?");
    if (!player || !reader.trouble.empty()) notes.clear();
  }
};

void PlayJingle(const Book& book, const Recipe& line, double tune, uint64_t seed, bool loops,
                Samples& out) {
  const auto turns = TurnsOf(line);
  const Jingle jingle(book, line, turns[seed % turns.size()]);
  const double at = line.Number("at", 0), level = line.Number("level", 0);
  Dice hand(seed);
  for (const Note& note : jingle.notes) {
    // The note's place is added to the seed, so a note repeated on later steps is another take.
    const Samples sound = PlaySound(book, *jingle.player, note.key + tune,
                                    note.length * jingle.stepMs, seed + size_t(note.at));
    // A sound that needs 20 ms to speak starts 20 ms sooner, to be heard on the beat. What would
    // fall before the start is put at 0 by AddAt.
    const double late = 8 * double(note.strum) + 3 * (1 + hand.Roll()) - SpeaksAfter(sound);
    AddAt(at + note.at * jingle.stepMs + late, sound, Gain(level + note.accent + 0.8 * hand.Roll()),
          loops, out);
  }
}

void PlayRepeats(const Recipe& layer, double tune, double noteMs, double loopMs, Dice dice,
                 Samples& out) {
  const int times = int(layer.Number("times", 1));
  const double rise = layer.Number("rise", 0), fade = layer.Number("fade", 0);
  // Runs over repeats, not ms: "100 50" with 4 times gives gaps of 100, 100, 50 and 50, so the
  // repeats start at 0, 100, 200 and 250.
  const Curve every(layer.Word("every", "100"), times, dice);
  double at = layer.Number("at", 0);
  for (int t = 0; t < times; at += every.At(t++)) {
    const Samples sound = PlayLayer(layer, std::exp2((tune + t * rise) / 12), noteMs, loopMs, dice);
    AddAt(at, sound, Gain(t * fade), loopMs > 0, out);
  }
}

// The box that strings are stretched over, or that a comb sits on, rings along.
void AddBody(const std::string& pitches, Samples& out) {
  std::vector<Filter> boards;
  for (const std::string& hertz : Split(pitches, ' '))
    boards.emplace_back().Tune(LeadingNumber<double>(hertz), 7);
  for (float& x : out) {
    // All boards hear the dry sample; fed from x, each would also ring from the boards before it.
    const double pushed = x;
    for (Filter& board : boards) {
      board.Push(pushed);
      x += float(board.band);
    }
  }
}

// How long a layer sounds, repeats included; random spreads count as none.
double LayerMs(const Book& book, const Recipe& layer, double noteMs);

double SoundMs(const Book& book, const Recipe& sound, double noteMs) {
  if (const double loop = sound.Number("loop", 0)) return loop / sound.Number("speed", 1);
  double end = 0;
  for (const Recipe& layer : sound.parts) end = std::max(end, LayerMs(book, layer, noteMs));
  // The echo is divided too, because PlayInRoom changes the speed after the room: 300 ms at speed
  // 0.5 last (300 + 700) / 0.5 = 2000.
  return (end + (sound.Has("room") ? kEchoMs : 0)) / sound.Number("speed", 1);
}

double LayerMs(const Book& book, const Recipe& layer, double noteMs) {
  double at = layer.Number("at", 0), end = 0;
  if (layer.element == "line") {
    // The take isn't known here, so the longest turn counts.
    for (const std::string& turn : TurnsOf(layer)) {
      const Jingle jingle(book, layer, turn);
      for (const Note& note : jingle.notes)
        end = std::max(end, at + note.at * jingle.stepMs +
                                SoundMs(book, *jingle.player, note.length * jingle.stepMs));
    }
    return end;
  }
  Dice dice(0);
  const int times = int(layer.Number("times", 1));
  const Curve every(layer.Word("every", "100"), times, dice);
  // One gap fewer than there are repeats, as the last is followed by its own sound only.
  for (int t = 0; t + 1 < times; ++t) at += every.At(t);
  return at + Envelope(layer.Word("env"), noteMs).Length();
}

// A voice has another of its words in each take.
Recipe Speaking(Recipe layer, uint64_t seed) {
  if (const auto words = Split(layer.Word("say"), '|'); !words.empty())
    layer.words["say"] = words[seed % words.size()];
  return layer;
}

void PlayPart(const Book& book, const Recipe& sound, size_t i, double key, double noteMs,
              uint64_t seed, Samples& out) {
  const Recipe& layer = sound.parts[i];
  const double loopMs = sound.Number("loop", 0), tune = key - kAsWritten + sound.Number("tune", 0);
  // Layers other than lines roll dice of their own, made from seed and place, so a change within
  // one leaves the rolls of the others alone.
  if (layer.element == "line")
    PlayJingle(book, layer, tune, seed, loopMs > 0, out);
  else
    PlayRepeats(Speaking(layer, seed), tune, noteMs, loopMs, Dice(seed * 1000 + i), out);
}

}  // namespace

Samples PlaySound(const Book& book, const Recipe& sound, double key, double noteMs, uint64_t seed) {
  // A loop gets its full length first: AddAt wraps within it and would add nothing to an empty
  // one.
  Samples out(SamplesIn(sound.Number("loop", 0)));
  for (size_t i = 0; i < sound.parts.size(); ++i) PlayPart(book, sound, i, key, noteMs, seed, out);
  // Before the change of speed, so that the box shifts in pitch along with the strings.
  if (sound.Has("body")) AddBody(sound.Word("body"), out);
  return AtSpeed(sound.Number("speed", 1), std::move(out));
}

std::vector<Samples> PlayInRoom(const Book& book, const Recipe& sound, uint64_t seed) {
  std::vector<Samples> ears(2);
  Samples sent;
  for (size_t i = 0; i < sound.parts.size(); ++i) {
    Samples part;
    PlayPart(book, sound, i, kAsWritten, kEffectNoteMs, seed, part);
    // From -1 to 1, or a root below fails. The squares of both gains add up to 2, so a part keeps
    // its power wherever it stands: at 0 both are 1, at 1 they are 0 and 1.41.
    const double pan = sound.parts[i].Number("pan", 0);
    AddAt(0, part, std::sqrt(1 - pan), false, ears[0]);
    AddAt(0, part, std::sqrt(1 + pan), false, ears[1]);
    AddAt(0, part, 1, false, sent);
  }
  sent.resize(sent.size() + SamplesIn(kEchoMs));
  Room room;
  const double level = Gain(sound.Number("room", 0));
  for (Samples& ear : ears) ear.resize(sent.size());
  for (size_t i = 0; i < sent.size(); ++i) {
    const auto heard = room.Push(sent[i]);
    for (size_t ear = 0; ear < 2; ++ear) ears[ear][i] += float(level * heard[ear]);
  }
  for (Samples& ear : ears) ear = AtSpeed(sound.Number("speed", 1), std::move(ear));
  return ears;
}

double LengthOf(const Book& book, const Recipe& recipe) {
  return (IsMusic(recipe) ? PieceMs(recipe) : SoundMs(book, recipe, kEffectNoteMs)) / 1000;
}

}  // namespace bake
