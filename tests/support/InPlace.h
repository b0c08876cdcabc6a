// Checks the layouts: in the next picture everything in a row, column or grid has to stand where it
// belongs, whatever was moving there.
#pragma once
#include <fmt/format.h>

#include "engine/object/World.h"
#include "engine/ui/Layout.h"

// The path of somebody who does not, or an empty text. Changes nothing.
inline std::string WhoIsOutOfPlace() {
  constexpr float kSlack = 1;  // units
  Layout::ArrangeAll();        // as before each picture
  std::string found;
  for (Layout* layout : World::All<Layout>()) {
    if (!layout->IsEnabled()) continue;
    std::vector<vec3> stood;
    for (const SceneObject* child : layout->object->Children())
      stood.push_back(child->LocalPosition());
    layout->Arrange();
    for (int i = 0; i < std::ssize(stood); i++) {
      SceneObject* child = layout->object->Child(i);
      const vec3 away = stood[size_t(i)] - child->LocalPosition();
      if (glm::length(away) > kSlack)
        found =
            fmt::format("{} stands {:.0f} {:.0f} beside its place", child->Path(), away.x, away.y);
      child->SetLocalPosition(stood[size_t(i)]);
    }
  }
  return found;
}
