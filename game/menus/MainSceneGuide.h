// The tutorial's pointer in the menu: everything goes dark but one control, a hand taps on it, and
// nothing else can be pressed.
#pragma once
#include "engine/object/Component.h"

class Button;
class Image;

class MainSceneGuide : public Component {
 public:
  static inline Ref<MainSceneGuide> _instence;

  // set in the scene file
  Ref<Image> mask;            // its material lets light through around ("_U", "_V"), "_scale" wide
  Ref<SceneObject> shutters;  // its children: four unseen images around the light, so that nothing
                              // else can be pressed
  Ref<SceneObject> handeNode;
  Ref<Button> shovelButton;
  float animTime = 0.5f;  // of the light closing in
  FIELDS(mask, shutters, handeNode, shovelButton, animTime)

  void Created() override { _instence = this; }
  void ShowThisGuideInfo(SceneObject* icon);
  void ShowThisGuideShovelMap();
  void ShowThisGuideShovelButton();
  void PointToPoint(SceneObject* control, float toScale);
  void PointToPointMap(SceneObject* tile, float scale);
  void CloseThisGuide();
  bool IsPointing() const;
  vec2 Lit() const;  // where on the screen it points

 private:
  void Light(vec2 part, float toScale, std::function<void()> then);
  void Shut(vec2 light, float reach);
  void ShowHand(vec2 place);
  vec2 InOwnSpace(SceneObject* control) const;
  void PointAtTile(SceneObject* tile, float scale, std::function<void()> then);
};
