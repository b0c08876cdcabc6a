// Components for test scenes and for filming.
#pragma once
#include <string>

#include "engine/object/Event.h"
#include "engine/physics/Layers.h"
#include "engine/ui/Pointer.h"

class Basier;
class DrawSectorSolid;

// Numbers a marker point of an escape, in the colour of what happens there.
class TestText : public Component {
 public:
  Ref<SceneObject> m_Prefab;  // has a WorldText
  FIELDS(m_Prefab)
  void Started() override { StartRoutine(&TestText::Label); }

 private:
  Routine Label();
};

// Moves the texture of the Visual beside it.
class test_uv : public Component {
 public:
  float x1speed = 0, y1speed = 0;  // textures in 50 frames
  FIELDS(x1speed, y1speed)
  void Update() override;
};

// Puts a copy of something before itself.
class preTE : public Component {
 public:
  Ref<SceneObject> Prefab;
  float right = 0;  // units aside
  FIELDS(Prefab, right)
  void Started() override;
};

// Holds the hands of the figure beside it at two places, and aims two guns there.
class TestAnimator : public Component {
 public:
  Ref<SceneObject> _r_hand_target_obj, _l_hand_target_obj, _gun_1, _gun_2;
  FIELDS(_r_hand_target_obj, _l_hand_target_obj, _gun_1, _gun_2)
  void LateUpdate() override;
};

using EventVector3 = Event<vec3>;

// Tells where the ground is clicked, if it has the tag "ClickTable". Its own Rect takes the clicks.
class MouseManager : public PointerEvents {
 public:
  int clickableLayer = MaskOf(Layer::Grounds);
  FIELDS(clickableLayer)
  EventVector3 OnClickEnvironment;
  void Created() override { down.Add(this, &MouseManager::Click); }

 private:
  void Click(const Pointer& pointer);
};

class LoadExamples : public Component {
 public:
  OPERATIONS(LoadExample)
  void LoadExample(const std::string& scene) { World::LoadScene(scene); }
};

// What else test scenes carry. These three do nothing.
class NavMeshRenderer : public Component {
 public:
  std::string lastLevel;
  FIELDS(lastLevel)
  std::string SomeFunction() const { return lastLevel; }
};
class Ball : public Component {};
class NavmeshController : public Component {};

// Calls what waits for a call, in content/Gallery/Tools.xml: marks the reach of a blow, and lets
// somebody hop away and come home again and again. A click moves his home.
class ToolsOnShow : public Component {
 public:
  Ref<DrawSectorSolid> fighter;
  Ref<Basier> hopper;
  Ref<SceneObject> home;
  Ref<MouseManager> mouse;
  FIELDS(fighter, hopper, home, mouse)
  void Started() override;

 private:
  Routine Hop();
};
