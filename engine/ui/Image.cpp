/*
 * Draws a picture or a plain rectangle: fits the place to the sprite's shape, turns the shown
 * material and the fill into Effects, and paints between setting and clearing them. The material
 * comes through Shown(), so a copy of the image's own wins over the shared look. The two functions
 * at the end go through the images of a branch to ready their sprites or to free those used
 * nowhere else.
 */
#include "engine/ui/Image.h"

#include <algorithm>
#include <map>

#include "engine/animation/AnimatorGraph.h"
#include "engine/content/Load.h"
#include "engine/content/Words.h"
#include "engine/object/Register.h"
#include "engine/object/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"

REGISTER(Graphic, Component)
REGISTER(Image, Graphic)
WORDS(Image, filling, "whole fromLeft clockwise")

namespace {
[[maybe_unused]] const bool fills = AddAnimatedProperty(
    {"fill", 1,
     [](SceneObject& object) {
       return vec4(object.Get<Image>() ? object.Get<Image>()->fill : 0, 0, 0, 0);
     },
     [](SceneObject& object, vec4 to) {
       if (Image* image = object.Get<Image>()) image->fill = to.x;
     }});
}

namespace {

// What the values of a material mean for a picture.
Effects EffectsOf(const Material& material) {
  Effects e;
  e.grey = material.Float("_BlackOrWhite");
  e.greyTint = {0.80f, 0.94f, 0.95f, 1};  // unpainted plastic
  e.white = material.Float("_White");
  e.alpha = material.Float("_Translucent", 1);
  e.power = material.Float("_Power", 1);
  e.highlight = material.Float("_highlight") * material.Float("_highlightpower", 0.3f) +
                material.Float("_Click") * 0.25f;
  e.sheen = material.Float("_X", 1);
  if (material.look == "sweep") e.sweep = material.Float("_Value");
  if (material.look == "dissolve") e.dissolve = material.Float("_Value");
  if (material.look == "spotlight") {
    e.spot = {material.Float("_U", 0.5f), material.Float("_V", 0.5f)};
    e.spotSize = std::max(material.Float("_scale", 1), 0.001f);
  }
  // Draw overwrites both when the image's own filling goes through the effects.
  if (material.Has("_BloodValue"))
    e.fill = Effects::FromLeft, e.part = material.Float("_BloodValue", 1);
  return e;
}

// The smaller ratio wins, so nothing sticks out: 200 x 100 in 100 x 100 becomes 100 x 50. No side
// of the shape may be 0.
vec2 Fitted(vec2 shape, vec2 size) { return shape * std::min(size.x / shape.x, size.y / shape.y); }

}  // namespace

void Image::SetSprite(const std::string& path) {
  if (const Sprite* found = Load<Sprite>(path)) sprite = found;
}

std::string Image::SpritePath() const { return sprite ? sprite->path : ""; }

Material& Image::OwnMaterial() {
  if (!own_) own_ = look ? std::make_unique<Material>(*look) : std::make_unique<Material>();
  return *own_;
}

void Image::SetMaterial(const Material* material) {
  own_ = material ? std::make_unique<Material>(*material) : nullptr;
  // Without this, passing null would leave Shown() on the old look.
  look = nullptr;
}

void Image::Draw(Painter& painter, const Place& place, vec2 size, const Context& context) {
  Place at = place;
  if (sprite && keepShape) {
    const vec2 fitted = Fitted(sprite->Shape(), size);
    // Spare room is halved, but a picture cut below gets all of it in y: 50 left over moves it by
    // 50, not 25.
    at = place.Moved((size - fitted) * vec2(0.5f, sprite->IsCutBelow() ? 1 : 0.5f));
    size = fitted;
  }
  Effects effects;
  if (const Material* material = Shown()) effects = EffectsOf(*material);
  // Narrowing would squash a picture of fixed shape, so the effects cut that one instead.
  if (filling == Fill::FromLeft && (!sprite || sprite->FitsAnySize())) {
    size.x *= Clamp01(fill);  // plastic bars keep their round end
  } else if (filling != Fill::Whole) {
    effects.fill = filling == Fill::FromLeft ? Effects::FromLeft : Effects::Clockwise;
    effects.part = Clamp01(fill);
  }
  const bool changed = effects != Effects();
  if (changed) painter.SetEffects(&effects, at, size);
  if (sprite) {
    sprite->Draw(painter, at, size, {color, context.alpha, context.sink});
  } else {
    BoxLook plain;
    plain.top = plain.bottom = color;
    painter.Box(at, size, plain, context.alpha);
  }
  if (changed) painter.SetEffects(nullptr);
}

bool AreReady(const SceneObject& branch) {
  bool ready = true;
  // IsReady() stands first so that it runs for each sprite; behind the && it would be skipped
  // after the first that is not ready.
  for (const Image* image : branch.AllBelow<Image>(true))
    if (image->sprite) ready = image->sprite->IsReady() && ready;
  return ready;
}

void ForgetPictures(const SceneObject& branch) {
  std::map<const Sprite*, int> elsewhere;
  for (const Image* image : World::All<Image>(true)) elsewhere[image->sprite]++;
  // What is left are the uses outside this branch: 3 in the world and 3 here leave 0 and the
  // sprite goes; 3 and 2 leave 1 and it stays.
  for (const Image* image : branch.AllBelow<Image>(true)) elsewhere[image->sprite]--;
  for (const auto& [sprite, uses] : elsewhere)
    if (sprite && uses == 0) sprite->Forget();
}
