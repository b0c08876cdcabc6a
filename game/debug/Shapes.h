// Shapes that show on the ground what a rule means: how far a blow reaches, what is in range.
#pragma once
#include <vector>

#include "engine/render/Marks.h"

// Triangles in one flat colour, from the first point to every two neighbours after it.
class TriangleFan : public Visual {
 public:
  std::vector<vec3> points;  // in the object's own space
  Color color{1, 0, 0, 1};
  void Show(View& view, const Frustum& seen) override;
};

class DrawSectorSolid : public Component {
 public:
  float length = 8, width = 3;  // of the rectangle that RectCheckEnemy measures
  FIELDS(length, width)

  static inline Ref<SceneObject> go;  // shows the latest fan, whoever draws it

  // Angles in degrees, places in the world. `from` tells which way is ahead.
  static void ToDrawSectorSolid(const SceneObject& from, vec3 centre, float angle, float radius);
  static SceneObject* CreateMesh(const std::vector<vec3>& vertices);
  static void ToDrawRectangle(SceneObject& from, vec3 bottomMiddle, float far, float wide);
  static Line* GetLineRenderer(SceneObject& object);

  static float AngleGet(vec3 from, vec3 to);   // 0 to 360, counterclockwise as seen against z
  static float CalcAngle(vec3 from, vec3 to);  // 0 to 180; also in the log
  // Logs of everybody around how he sees the corners of a rectangle ahead of the centre: the angles
  // between them make 360 if he stands in it, less if he does not.
  void RectCheckEnemy(vec3 centre) const;
};

// A circle around an object: its range.
class test : public Visual {
 public:
  Ref<SceneObject> m_Transform;
  float m_Radius = 1;
  float m_Theta = .1f;  // radians from point to point
  Color m_Color{0, 1, 0, 1};
  FIELDS(Optional(m_Transform), m_Radius, m_Theta, m_Color)
  void Show(View& view, const Frustum& seen) override;
};
