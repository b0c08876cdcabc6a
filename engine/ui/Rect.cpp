#include "engine/ui/Rect.h"

#include "engine/object/Register.h"
#include "engine/ui/Canvas.h"

REGISTER(Rect, Component)

Rect& RectOf(SceneObject& object) {
  Rect* rect = object.Get<Rect>();
  return rect ? *rect : *object.Add<Rect>();
}

void Rect::SetSize(vec2 newSize) {
  const vec2 grown = newSize - size;
  size = newSize;
  if (grown == vec2(0)) return;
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
  const vec2 point = vec2(object->ToLocal(vec3(canvasPoint, object->Position().z))) - Low();
  return point.x >= -grown.x && point.y >= -grown.y && point.x <= size.x + grown.x && point.y <= size.y + grown.y;
}

vec2 Rect::Middle() const { return vec2(object->ToWorld(vec3((vec2(0.5f) - pivot) * size, 0))); }

void Rect::Loaded() {
  if (box.z == 0 && box.w == 0) return;
  const Rect* above = object->Parent() ? object->Parent()->Get<Rect>() : nullptr;
  const vec2 room = above ? above->size : vec2(720, 1280);
  size = {box.z, box.w};
  const vec2 low{box.x, room.y - box.y - box.w};
  const vec2 place = low + pivot * size - (above ? above->pivot * room : vec2(0));
  object->SetLocalPosition(vec3(place, object->LocalPosition().z));
  box = vec4(0);  // a copy stays where it is put
}
