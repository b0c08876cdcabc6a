// How a hero comes to the squad: he lands on the map, waits for the captain and joins, or merges
// into one of his kind.
#pragma once
#include "game/heroes/HeroAim.h"

class SoldierMove;

class HeroArrival : public HeroAim {
 public:
  // set in the template
  Ref<SceneObject> _parachute_obj, _sos_obj, _no_attack_effect;
  Ref<SceneObject> _synthesis_range;                // come here to join
  Ref<Particles> _synthesis_effect;                 // the burst of a merge
  Ref<SceneObject> _star_2_effect, _star_3_effect;  // merged once, twice
  FIELDS(_parachute_obj, _sos_obj, _no_attack_effect, _synthesis_range, _synthesis_effect,
         _star_2_effect, _star_3_effect)

  bool _is_join = true;  // false: lands, or waits on the map
  bool _escape_rule_role = false;
  int _role_synthesis_level = 1;  // merge level, to 3
  Ref<SoldierMove> _role_move;    // walks him to his slot, once he has joined

  bool _is_land = false, _is_show_arrow = true, _is_show_star = false, _is_show_sos = false;
  vec3 _start_land_point{0}, _end_land_point{0};
  float _land_time = 0;
  float _grown = 1;  // how much of his size is seen
  vec3 _squash{1};   // ... and in which shape

  void SetLandData(vec3 point);
  void SetSurviveEndPointState();
  void RoleSynthesis(float later = 0);  // stronger at once, seen to grow so many seconds later
  void RoleSynthesisDisappear();

 protected:
  void StartLanding();
  void WaitForCaptain();
  void FacePlayer();

  // Steps of a frame; one that answers true has used it up
  bool Land();
  bool JoinCaptain();
  void TurnStars();

 private:
  void TouchDown();
  void ShowMerge();
  void Bounce(float part);

  float getsUp_ = 0;  // seconds left: he has just hit the ground
};
