// Where the dead come out of the ground: its children, one every few steps wherever there is room
// on the map, so that some are near and some far wherever the squad goes.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class SpawnPoints : public Component {
 public:
  float step = 6;     // units from one to the next
  float room = 1.5f;  // to whatever stands in the way
  float away = 0;     // from the middle: nobody comes out beside what is defended
  FIELDS(step, room, away)

  void Started() override;
  // Many more at the two ends of the map that lie up and down the screen. The picture is long and
  // narrow: who comes from the side is shot before he is seen, who comes from there is a horde.
  void AddNests(vec3 upTheScreen);

 private:
  bool IsFree(vec3 at) const;
  void Crowd(const std::vector<vec3>& nest, int count);
};
