/*
 * Reveals a growing front part of the text, one letter per 0.05 seconds, then reports to the
 * tutorial; StartTyper replaces a speech still running.
 */
#include "game/menus/TypeWriter.h"

#include "engine/ui/Text.h"
#include "game/menus/NavalGuideControler.h"

REGISTER(TypeWriter, Component)

namespace {
constexpr float kLetter = 0.05f;

size_t NextLetter(const std::string& text, size_t at) {  // whole characters and whole colour marks
  if (text[at] == '<') {
    const size_t end = text.find('>', at);
    if (end != text.npos) return end + 1;
  }
  // Skips UTF-8 continuation bytes: a Chinese character of three bytes moves at from 0 to 3, so no
  // cut splits it.
  for (at++; at < text.size() && (text[at] & 0xC0) == 0x80;) at++;
  return at;
}
}  // namespace

void TypeWriter::StartTyper(Text* into, const std::string& str) {
  StopRoutine(&TypeWriter::Type);
  text = into;
  typeString = str;
  StartRoutine(&TypeWriter::Type);
}

Routine TypeWriter::Type() {
  for (size_t shown = 0; shown < typeString.size();) {
    shown = NextLetter(typeString, shown);
    text->SetText(typeString.substr(0, shown));
    co_await Seconds(kLetter);
  }
  TyperText();
}

// Reports completion even if the text already stood complete.
void TypeWriter::CloseTyper() {
  StopRoutine(&TypeWriter::Type);
  TyperText();
}

void TypeWriter::TyperText() {
  if (text) text->SetText(typeString);
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->SpeechIsComplete();
}
