#include "game/foundation/ui/ButtonLight.h"

#include <utility>

#include "engine/content/Words.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

REGISTER(ButtonLight, Touchable)
WORDS(ButtonLight, _buttonDown, "both scale light none")

namespace {
constexpr float kSeconds = 0.1f;
}

void ButtonLight::Created() { temp_Material = Load<Material>("UI/ButtonHigetList"); }

bool ButtonLight::Accepts() const {
  const Button* button = object->Get<Button>();
  return !button || button->interactable;
}

void ButtonLight::Pressed(const Pointer&) {
  down_ = true;
  Image* image = object->Get<Image>();
  if (image) image->takesTouches = true;
  if (image && Lights()) {
    image->SetMaterial(temp_Material);
    image->OwnMaterial().SetFloat("_highlight", 1);
    image->OwnMaterial().SetFloat("_highlightpower", 0.3f);
  }
  if (Scales()) ScaleTo(object, _targetScale, kSeconds).Unscaled();
}

void ButtonLight::Released(const Pointer&) {
  if (!std::exchange(down_, false)) return;
  Image* image = object->Get<Image>();
  if (image) image->takesTouches = true;
  if (image && Lights()) image->SetMaterial(nullptr);
  if (Scales()) ScaleTo(object, _origeScale, kSeconds).Unscaled();
}

void ButtonLight::Disabled() { Released({}); }
