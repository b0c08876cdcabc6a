// Components that tell materials of a scene where light comes from.
#pragma once
#include "engine/render/Light.h"
#include "engine/render/Visual.h"

// The sun, for a material that many things of the scene share.
class MatDirectionManager : public Component {
 public:
  Ref<Visual> sceneMat;  // one of those that share it
  Ref<Light> directionLight;
  FIELDS(sceneMat, directionLight)

  void Created() override { Update(); }
  void Update() override;
};

// A street lamp's cone of light.
class VolumeLightDir : public Component {
 public:
  Ref<SceneObject> lightObj;
  vec3 offsetPos{0};  // a little behind the lamp, where the cone begins
  FIELDS(lightObj)

  void Created() override;
};
