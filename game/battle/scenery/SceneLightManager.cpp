#include "game/battle/scenery/SceneLightManager.h"

#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"

REGISTER(SceneLightManager, Component)

void SceneLightManager::Started() {
  if (m_isOn) Switch(true);
}

void SceneLightManager::Switch(bool on) {
  m_isOn = on;
  if (on && pools_.empty())
    for (const Figure* lamp : World::All<Figure>()) {
      if (!lamp->still || !lamp->Toy().Point("light")) continue;
      const vec3 at = lamp->PointAt("light");
      SceneObject* pool = World::New("Pool", object);
      pool->SetPosition({at.x, .05f, at.z});
      auto* light = pool->Add<Decal>();
      light->radius = 5;
      light->color = {1, .72f, .36f, .5f};
      light->glows = true;
      pools_.push_back(pool);
    }
  for (const Ref<SceneObject>& pool : pools_) pool->Show(on);
}
