// Writes what weather and time of day change into the materials that a scene shares.
#pragma once
#include <vector>

#include "engine/object/Math.h"

class Material;
class SceneObject;
struct PostProcessProfile;

namespace ScenesMatManager {

using Materials = std::vector<const Material*>;

void SetSceneMat(const Materials& mats, Color snowColor, float snow);
void SetSceneMat(const Materials& mats, Color mainColor, float saturation, float brightness,
                 float contrast);
void TintSceneMat(const Materials& mats, Color tint);  // over what it has
void VignetSet(const PostProcessProfile* profile, Color color, float intensity);  // none: nothing
SceneObject* InstanceParticle(const SceneObject* effect, SceneObject* parent);

}  // namespace ScenesMatManager
