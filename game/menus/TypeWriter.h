// Types a speech letter by letter. When it stands complete, the tutorial says what the next tap
// does.
#pragma once
#include "engine/object/Component.h"

class Text;

class TypeWriter : public Component {
 public:
  static inline Ref<TypeWriter> _instence;

  void Created() override { _instence = this; }
  void StartTyper(Text* into, const std::string& str);
  void CloseTyper();  // all of it at once
  void TyperText();

 private:
  Routine Type();
  Ref<Text> text;
  std::string typeString;
};
