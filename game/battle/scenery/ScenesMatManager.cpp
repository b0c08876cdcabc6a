#include "game/battle/scenery/ScenesMatManager.h"

#include "engine/object/World.h"
#include "engine/render/Material.h"
#include "engine/render/PostProcess.h"

namespace {

// Assets are handed out as constant so that nobody changes them unawares; here it is the purpose.
template <class T>
T& SharedByAll(const T& asset) {
  return const_cast<T&>(asset);
}

}  // namespace

void ScenesMatManager::SetSceneMat(const Materials& mats, Color snowColor, float snow) {
  for (const Material* mat : mats) {
    SharedByAll(*mat).SetColor("_SnowColor", snowColor);
    SharedByAll(*mat).SetFloat("_Snow", snow);
  }
}

void ScenesMatManager::SetSceneMat(const Materials& mats, Color mainColor, float saturation,
                                   float brightness, float contrast) {
  for (const Material* mat : mats) {
    SharedByAll(*mat).SetColor("_MainColor", mainColor);
    SharedByAll(*mat).SetFloat("_Saturation", saturation);
    SharedByAll(*mat).SetFloat("_Brightness", brightness);
    SharedByAll(*mat).SetFloat("_Contrast", contrast);
  }
}

void ScenesMatManager::TintSceneMat(const Materials& mats, Color tint) {
  for (const Material* mat : mats) {
    const ::Color own = mat->Color("_MainColor", {1, 1, 1, 1});
    SharedByAll(*mat).SetColor("_MainColor",
                               {own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a});
  }
}

void ScenesMatManager::VignetSet(const PostProcessProfile* profile, Color color, float intensity) {
  if (!profile || !profile->vignette) return;
  profile->vignette->color.Override(color);
  profile->vignette->intensity.Override(intensity);
}

SceneObject* ScenesMatManager::InstanceParticle(const SceneObject* effect, SceneObject* parent) {
  return effect ? World::Instantiate(effect, parent) : nullptr;
}
