// Moves the mark of its object: at the screen's edge and turned towards it, paler the farther
// away it is. Beside a boss in view it stands for a moment, when the alarm announces him: what an
// enemy does must not be covered.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class Text;
struct MarkReach;

class EnemyDirectTip : public Component {
 public:
  enum class Direction { Left, Right, Top, Down };

  Ref<SceneObject> enemyDirectUI;  // the mark
  bool is_Open = false;
  bool is_boss = false;        // or an elite: its arrow can tell the distance
  bool isChosen = false;       // its mark stands out among others
  Ref<SceneObject> liesUnder;  // the mark that stands out in its direction
  bool isGreat = false;        // a boss, whom the alarm announces
  bool Role = false;           // a portrait or a crate: never turned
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
  float Beyond() const { return beyond_; }  // the screen's edge, in parts of the view
  vec2 Place() const { return place_; }     // its own, on the screen

  void Started() override;
  void LateUpdate() override;
  void Destroyed() override;

 private:
  void Fade(float wanted);
  MarkReach Reach(float angle) const;
  vec2 PutBeside(vec2 wanted, vec2 target);  // on the screen
  float beyond_ = 0;
  float shown_ = 0;         // 0 to 1
  vec2 place_{0}, at_{0};   // where it belongs and where it is
  float announcedFor_ = 0;  // seconds of the player in view
};
