/*
 * Turns note text into a list of notes with place, length, key and accent. The constructor first
 * lays the chords out by bar; reading then splits a stretch evenly among its words and looks up
 * the chord at each word's place. The octave and the place of the latest note carry over from one
 * call to the next, so text has to be read in playing order.
 */
#include "engine/audio/bake/Notes.h"

#include <algorithm>
#include <cctype>

#include "engine/audio/bake/Text.h"

namespace bake {

namespace {
bool IsDigit(char c) { return std::isdigit(static_cast<unsigned char>(c)); }
}  // namespace

NoteReader::NoteReader(const std::string& chords, int lowest) : lowest_(lowest) {
  const auto bars = Split(chords, '|');
  for (size_t bar = 0; bar < bars.size(); ++bar) {
    const auto names = Split(bars[bar], ' ');
    for (size_t i = 0; i < names.size(); ++i)
      harmony_[bar + double(i) / names.size()] = ChordOf(names[i]);
  }
}

void NoteReader::Read(const std::string& text, double at, double length) {
  const auto words = Split(text, ' ');
  for (const std::string& word : words) {
    const double share = length / words.size();
    if (word[0] == '[')
      Read(word.substr(1, word.size() - 2), at, share);
    else if (word == "-")
      Hold(share);
    else if (word != ".")
      Add(word, at, share);
    at += share;
  }
}

NoteReader::Chord NoteReader::ChordOf(const std::string& name) {
  std::string root = name;
  const auto ends = [&](char c) {
    const bool does = root.size() > 1 && root.back() == c;
    if (does) root.pop_back();
    return does;
  };
  // The 7 is taken off before the m, so that "Am7" leaves "A". A root that KeyOf can't read is
  // noted as trouble and played as 60.
  const bool seventh = ends('7'), minor = ends('m');
  root[0] = char(std::tolower(static_cast<unsigned char>(root[0])));
  const auto key = KeyOf(root + "4");
  if (!key) trouble = name;
  const int tone = key.value_or(60);
  return {tone, tone + (minor ? 3 : 4), tone + 7, tone + 12, tone + (seventh ? 10 : 7)};
}

NoteReader::Chord NoteReader::ChordAt(double bar) {
  // Adding up shares can land a hair before a chord's start; the small margin still finds that
  // chord.
  const auto next = harmony_.upper_bound(bar + 1e-6);
  return next == harmony_.begin() ? ChordOf("C") : std::prev(next)->second;
}

// The remainder of a negative number is negative in C++, hence the second + 12. With 55 as the
// lowest, 50 becomes 62.
int NoteReader::Above(int tone) const { return lowest_ + ((tone - lowest_) % 12 + 12) % 12; }

// "c5+e5", "e" (octave as before), "1 3 5 8" (tones of the chord), "*" (all of it), "x" (as
// written).
std::vector<int> NoteReader::KeysOf(const std::string& word, const Chord& chord) {
  if (word == "x") return {60};
  if (word == "*") return {Above(chord[0]), Above(chord[1]), Above(chord[4])};
  // 1, 3, 5 and 8 pick entries 0 to 3. Only the root is folded, so the others keep their distance
  // above it, while "*" folds each tone by itself.
  if (IsDigit(word[0])) return {Above(chord[0]) + chord[(word[0] - '1') / 2 % 4] - chord[0]};
  std::vector<int> keys;
  for (std::string name : Split(word, '+')) {
    if (!IsDigit(name.back())) name += char('0' + octave_);
    if (const auto key = KeyOf(name)) {
      keys.push_back(*key);
      octave_ = name.back() - '0';
    } else {
      trouble = word;
    }
  }
  return keys;
}

void NoteReader::Add(std::string word, double at, double length) {
  const double accent = word.back() == '!' ? 4 : word.back() == '?' ? -6 : 0;
  if (accent) word.pop_back();
  if (word.empty()) return;
  std::vector<int> keys = KeysOf(word, ChordAt(at));
  // Sorted so that strum counts from the lowest key.
  std::sort(keys.begin(), keys.end());
  const int moved = word == "x" ? 0 : tune;
  for (size_t i = 0; i < keys.size(); ++i)
    notes.push_back({at, length, keys[i] + moved, accent, i});
  latest_ = at;
}

void NoteReader::Hold(double longer) {
  // Reaches every note of the latest chord, as they share one exact start. After a word that gave
  // no keys it finds none.
  for (auto note = notes.rbegin(); note != notes.rend() && note->at == latest_; ++note)
    note->length += longer;
}

}  // namespace bake
