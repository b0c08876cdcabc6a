// Note text: how tunes and jingles are written.
#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

namespace bake {

struct Note {
  double at, length;  // in bars, or in steps of a jingle
  int key;            // 60 is c4
  double accent;      // dB
  size_t strum;       // its place in a chord, from the lowest
};

// Reads note text. A bar splits evenly among its words: "c5 e g -", "[c5 e] g"; "." rests, "-"
// holds on.
class NoteReader {
 public:
  std::vector<Note> notes;
  std::string trouble;  // a word that made no sense
  int tune = 0;         // semitones by which all but "x" is moved

  NoteReader(const std::string& chords,
             int lowest);  // "C | F G7 | Am"; the lowest key of chord tones
  void Read(const std::string& text, double at, double length);

 private:
  // Root, third, fifth, the root above; on top of the whole chord its fifth or, of a G7, the
  // seventh
  using Chord = std::array<int, 5>;
  std::map<double, Chord> harmony_;  // by the bar where it begins
  int lowest_, octave_ = 4;
  double latest_ = -1;

  Chord ChordOf(const std::string& name);
  Chord ChordAt(double bar);
  int Above(int tone) const;  // the same tone, at or just above the lowest key
  std::vector<int> KeysOf(const std::string& word, const Chord& chord);
  void Add(std::string word, double at, double length);
  void Hold(double longer);
};

}  // namespace bake
