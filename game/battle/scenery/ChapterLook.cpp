#include "game/battle/scenery/ChapterLook.h"

#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Light.h"
#include "game/battle/scenery/ScenesMatManager.h"
#include "game/foundation/tables/ReadStageStaticData.h"

REGISTER(ChapterLook, Component)

void ChapterLook::Begin(int stage) {
  now_ = nullptr;
  const auto& streets = *ReadStageStaticData::_instance;
  inOwnColors_ = streets.IsHaveByID(stage) && !streets.GetDataByID(stage).Name.empty();
  for (const StageLook& look : looks)
    if (look.from <= stage) now_ = &look;
  if (!now_) return;
  ScenesMatManager::TintSceneMat(mats, now_->ground);
  SceneObject* sun = World::FirstWithTag("MainLight");
  if (Light* light = sun ? sun->Get<Light>() : nullptr) light->tint = now_->daylight;
}

void ChapterLook::Paint(const SceneObject& enemy) const {
  if (!now_ || now_->painted <= 0 || inOwnColors_) return;
  const Color paint = now_->paint;
  for (Figure* toy : enemy.AllBelow<Figure>()) {
    toy->SetValue("_Gray", vec4(now_->painted));
    toy->SetValue("_GrayColor", {paint.r, paint.g, paint.b, 1});
  }
}
