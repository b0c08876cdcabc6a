#include "game/menus/tutorial/TypeWriter.h"

#include "engine/ui/Text.h"
#include "game/menus/tutorial/NavalGuideControler.h"

REGISTER(TypeWriter, Component)

namespace {
// Where the character or the colour mark that begins here ends.
size_t EndOfLetter(const std::string& text, size_t at) {
  if (const size_t end = text.find('>', at); text[at] == '<' && end != text.npos) return end + 1;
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
    shown = EndOfLetter(typeString, shown);
    Write(shown);
    co_await Seconds(time);
  }
  TyperText();
}

void TypeWriter::Write(size_t bytes) {
  text->SetText(typeString.substr(0, bytes));
  text->toCome = typeString.substr(bytes);
}

void TypeWriter::CloseTyper() {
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
