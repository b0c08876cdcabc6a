#include "engine/ui/Rect.h"

#include "engine/object/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"

REGISTER(Rect, Component)

Rect& RectOf(SceneObject& object) {
  Rect* rect = object.Get<Rect>();
  return rect ? *rect : *object.Add<Rect>();
}

void Rect::SetSize(vec2 newSize) {
  const vec2 grown = newSize - size;
  size = newSize;
  if (grown == vec2(0)) return;
  object->childrenChanged = true;  // they stand in another room
  if (SceneObject* parent = object->Parent()) parent->childrenChanged = true;
  for (SceneObject* child : object->Children()) {
    Rect* rect = child->Get<Rect>();
    if (!rect) continue;
    child->SetLocalPosition(child->LocalPosition() + vec3((rect->anchor - pivot) * grown, 0));
    if (rect->stretch != vec2(0)) rect->SetSize(rect->size + rect->stretch * grown);
  }
}

vec2 Rect::AnchoredPosition() const {
  const Rect* above = object->Parent() ? object->Parent()->Get<Rect>() : nullptr;
  return vec2(object->LocalPosition()) - (above ? (anchor - above->pivot) * above->size : vec2(0));
}

void Rect::SetAnchoredPosition(vec2 position) {
  const Rect* above = object->Parent() ? object->Parent()->Get<Rect>() : nullptr;
  if (above) position += (anchor - above->pivot) * above->size;
  object->SetLocalPosition(vec3(position, object->LocalPosition().z));
}

bool Rect::Contains(vec2 canvasPoint, vec2 grown) const {
  const mat4& matrix = object->Matrix();
  if (vec3(matrix[0]) == vec3(0) || vec3(matrix[1]) == vec3(0)) return false;  // it has yet to grow
  const vec2 point = vec2(object->ToLocal(vec3(canvasPoint, object->Position().z))) - Low();
  return point.x >= -grown.x && point.y >= -grown.y && point.x <= size.x + grown.x &&
         point.y <= size.y + grown.y;
}

vec2 Rect::Middle() const { return vec2(object->ToWorld(vec3((vec2(0.5f) - pivot) * size, 0))); }

void Rect::Loaded() {
  const SceneObject* parent = object->Parent();
  const Rect* above = parent ? parent->Get<Rect>() : nullptr;
  if (box.x == kNoBox) {
    if (vec2(object->LocalPosition()) == vec2(0)) SetAnchoredPosition(offset);
    return;
  }
  const Image* plate = parent ? parent->Get<Image>() : nullptr;
  const float border = plate && plate->sprite ? plate->sprite->Border() : 0;
  const vec2 outer = above ? above->size : ui::ScreenSize(), room = outer - 2 * border;
  stretch = {box.z <= 0, box.w <= 0};
  size = {box.z <= 0 ? room.x - box.x + box.z : box.z, box.w <= 0 ? room.y - box.y + box.w : box.w};
  const vec2 low{border + box.x, outer.y - border - box.y - size.y};
  const vec2 place = low + pivot * size - (above ? above->pivot * outer : vec2(0));
  object->SetLocalPosition(vec3(place, object->LocalPosition().z));
  box.x = kNoBox;
}
