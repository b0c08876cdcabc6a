// Moves the mark of its object: at the screen's edge and turned towards it. While the object is in
// view, only the alarm shows the mark, beside it.
#pragma once
#include "engine/object/Component.h"
#include "game/heroes/RoleType.h"

class Text;

class EnemyDirectTip : public Component {
 public:
  enum class Direction { Left, Right, Top, Down };

  Ref<SceneObject> enemyDirectUI;  // the mark
  bool is_Open = false;
  bool is_boss = false;  // its arrow can tell the distance
  bool Role = false;     // a portrait or a crate: never turned
  DataStruct::RoleType roleType{};
  Ref<Text> dis_text;
  Direction direction = Direction::Left;  // the edge it was last pinned to

  void UpdataDistance(int distance, bool show);
  void DestroyDirect();  // its target died

  struct Mark {
    bool isInView;
    vec2 place;  // parts of the view
    Direction edge;
  };
  static Mark Pin(vec3 viewport, Direction lastEdge);  // z: depth
  static float AngleTo(vec2 mark, vec2 target, Direction edge);

  void Started() override;
  void LateUpdate() override;
  void Destroyed() override;
};
