#include "game/menus/tutorial/TypeWriter.h"

#include "engine/audio/AudioSource.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/tutorial/NavalGuideControler.h"

REGISTER(TypeWriter, Component)

namespace {
constexpr std::string_view kPauses = ",.;:!?…，。；：！？、";
constexpr int kBreath = 3;  // letters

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
  text = into;
  typeString = str;
  StartRoutine(&TypeWriter::Type);
}

Routine TypeWriter::Type() {
  for (size_t shown = 0; shown < typeString.size();) {
    const size_t from = std::exchange(shown, EndOfLetter(typeString, shown));
    Write(shown);
    Babble(std::string_view(typeString).substr(from, shown - from));
    co_await Seconds(time);
  }
  TyperText();
}

void TypeWriter::Write(size_t bytes) {
  text->SetText(typeString.substr(0, bytes));
  text->toCome = typeString.substr(bytes);
}

// One word after another as long as letters come, and a breath after each comma and full stop.
void TypeWriter::Babble(std::string_view letter) {
  if (kPauses.find(letter) != kPauses.npos) breath_ = kBreath;
  if (!voice_ || voice_->IsPlaying()) return;
  if (breath_ > 0)
    --breath_;
  else
    EffectSoundManager::PlayOwn(voice_);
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
