#include "game/menus/tutorial/TypeWriter.h"

#include "engine/audio/AudioSource.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/tutorial/NavalGuideControler.h"

REGISTER(TypeWriter, Component)

namespace {
constexpr std::string_view kPauses = ",.;:!?…，。；：！？、";
constexpr int kBreath = 3;       // letters
constexpr size_t kLongWord = 9;  // letters: it has room for two
constexpr size_t kSpoken = 18;   // bytes that are written while one sounds, without blanks
constexpr float kSinks = 0.97f;  // from word to word,
constexpr float kLowest = 0.9f;  // but no further
constexpr float kEnds = 0.86f;   // the last one of a sentence,
constexpr float kAsks = 1.19f;   // or of a question

// Where the character or the colour mark that begins here ends.
size_t EndOfLetter(const std::string& text, size_t at) {
  if (const size_t end = text.find('>', at); text[at] == '<' && end != text.npos) return end + 1;
  for (at++; at < text.size() && (text[at] & 0xC0) == 0x80;) at++;
  return at;
}
}  // namespace

void TypeWriter::StartTyper(Text* into, const std::string& str, AudioSource* voice) {
  StopRoutine(&TypeWriter::Type);
  FallSilent();
  voice_ = voice;
  breath_ = 0;
  phrase_ = 1;
  text = into;
  typeString = str;
  StartRoutine(&TypeWriter::Type);
}

Routine TypeWriter::Type() {
  for (size_t shown = 0; shown < typeString.size();) {
    const size_t from = std::exchange(shown, EndOfLetter(typeString, shown));
    Write(shown);
    Babble(from, shown);
    co_await Seconds(time);
  }
  TyperText();
}

void TypeWriter::Write(size_t bytes) {
  text->SetText(typeString.substr(0, bytes));
  text->toCome = typeString.substr(bytes);
}

// The text makes the rhythm: a word is heard where one begins, unless the one before still sounds,
// and there is a breath after each comma and full stop.
void TypeWriter::Babble(size_t from, size_t end) {
  const std::string_view letter = std::string_view(typeString).substr(from, end - from);
  if (kPauses.find(letter) != kPauses.npos) breath_ = kBreath, phrase_ = 1;
  ++silent_;
  if (!voice_ || voice_->IsPlaying()) return;
  const bool writesNoBlanks = letter.size() > 2;
  if (letter != " ")  // those at the end give time to read
    isDue_ |= from == 0 || typeString[from - 1] == ' ' || writesNoBlanks || silent_ > kLongWord;
  if (breath_ > 0) {
    --breath_;
  } else if (std::exchange(isDue_, false)) {
    silent_ = 0;
    voice_->pitch = MelodyAt(from, writesNoBlanks ? kSpoken : typeString.size());
    EffectSoundManager::PlayOwn(voice_);
  }
}

// A phrase sinks from word to word; the last one tells whether it was a question.
float TypeWriter::MelodyAt(size_t from, size_t longest) {
  const std::string word =
      typeString.substr(from, std::min(typeString.find(' ', from) - from, longest));
  const auto has = [&](auto... marks) { return ((word.find(marks) != word.npos) || ...); };
  if (has("?", "？")) return kAsks;
  if (has(".", "!", "。", "！")) return kEnds;
  return phrase_ = std::max(kLowest, phrase_ * kSinks);
}

void TypeWriter::FallSilent() {
  if (voice_) voice_->Stop();
  voice_ = nullptr;
}

void TypeWriter::CloseTyper() {
  FallSilent();
  StopRoutine(&TypeWriter::Type);
  TyperText();
}

void TypeWriter::TyperText() {
  if (text) Write(typeString.size());
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->SpeechIsComplete();
}

bool TypeWriter::IsWrittenOut() const {
  return !text || text->toCome.find_first_not_of(' ') == std::string::npos;
}
