// What clips can change of interface objects, beside place, turn, scale and "active".
#include "engine/animation/AnimatorGraph.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"

namespace {

// A picture fades by its own colour, a branch or a text by its group.
CanvasGroup* GroupOf(SceneObject& object) {
  CanvasGroup* group = object.Get<CanvasGroup>();
  return group || object.Get<Image>() ? group : object.Add<CanvasGroup>();
}

[[maybe_unused]] const bool looksAreKnown = [] {
  AddAnimatedProperty({"alpha", 1,
                       [](SceneObject& o) {
                         return vec4(GroupOf(o) ? o.Get<CanvasGroup>()->alpha
                                                : o.Get<Image>()->color.a);
                       },
                       [](SceneObject& o, vec4 v) {
                         (GroupOf(o) ? o.Get<CanvasGroup>()->alpha : o.Get<Image>()->color.a) = v.x;
                       }});
  AddAnimatedProperty({"color", 4,
                       [](SceneObject& o) {
                         const Color c = o.Get<Graphic>() ? o.Get<Graphic>()->color : Color();
                         return vec4(c.r, c.g, c.b, c.a);
                       },
                       [](SceneObject& o, vec4 v) {
                         if (Graphic* graphic = o.Get<Graphic>())
                           graphic->color = {v.x, v.y, v.z, v.w};
                       }});
  AddAnimatedProperty({"size", 2, [](SceneObject& o) { return vec4(RectOf(o).size, 0, 0); },
                       [](SceneObject& o, vec4 v) { RectOf(o).SetSize(vec2(v)); }});
  AddAnimatedProperty({.name = "sprite",
                       .count = 0,
                       .readText =
                           [](SceneObject& o) {
                             return o.Get<Image>() ? o.Get<Image>()->SpritePath() : std::string();
                           },
                       .writeText =
                           [](SceneObject& o, const std::string& path) {
                             if (Image* image = o.Get<Image>()) image->SetSprite(path);
                           }});
  AddAnimatedProperty(
      {"fall", 1, [](SceneObject& o) { return vec4(o.Get<Text>() ? o.Get<Text>()->fall : -1); },
       [](SceneObject& o, vec4 v) {
         if (Text* text = o.Get<Text>()) text->fall = v.x;
       }});
  writeMaterialValue = [](SceneObject& o, const std::string& name, float value) {
    if (Image* image = o.Get<Image>()) image->OwnMaterial().SetFloat(name, value);
  };
  return true;
}();

}  // namespace
