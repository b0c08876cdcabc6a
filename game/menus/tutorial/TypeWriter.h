// Types a speech letter by letter. When it stands complete, the tutorial says what the next tap
// does.
#pragma once
#include "engine/object/Component.h"

class AudioSource;
class Text;

class TypeWriter : public Component {
 public:
  static inline Ref<TypeWriter> _instence;

  void Created() override { _instence = this; }
  void StartTyper(Text* into, const std::string& str, AudioSource* voice = nullptr);
  void CloseTyper();  // all of it at once
  void TyperText();
  void FallSilent();  // whoever is cut short does not babble on
  bool IsTyping() const { return IsRoutineRunning(&TypeWriter::Type); }
  bool IsWrittenOut() const;  // only blanks may be still to come

 private:
  Routine Type();
  void Write(size_t bytes);
  void Babble(size_t from, size_t end);
  float MelodyAt(size_t from, size_t longest);  // of the word that begins there

  Ref<Text> text;
  std::string typeString;
  Ref<AudioSource> voice_;
  int breath_ = 0;      // letters that still pass without a word
  bool isDue_ = false;  // a word, as soon as he has drawn it
  size_t silent_ = 0;   // letters since the latest word
  float phrase_ = 1;    // pitch of its latest word
  float time = 0.05f;   // seconds from one letter to the next
};
