// How the dead stand out from the ground: they are lit more brightly than anybody else. In later
// chapters they wear other paint, too, and the hard ones have a light and a ground of their own.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Material.h"

// From one stage on, until the next one's begins.
struct StageLook {
  int from = 0;              // a stage's id
  float painted = 0;         // how much of the dead: 0 to 1
  Color paint{1, 1, 1, 1};   // over their mint
  Color lit{1, 1, 1, 1};     // their own light; bosses keep their colours
  Color ground{1, 1, 1, 1};  // both multiply what the hour gives
  Color daylight{1, 1, 1, 1};
  FIELDS(from, painted, paint, lit, ground, daylight)
};

class ChapterLook : public Component {
 public:
  static inline Ref<ChapterLook> _instance;
  std::vector<StageLook> looks;  // in the order of their stages
  std::vector<const Material*> mats;
  FIELDS(looks, mats)

  void Created() override { _instance = this; }
  void Begin(int stage);  // after the hour and the weather
  const StageLook* LookOf(int stage) const;
  void Paint(const SceneObject& enemy) const;

 private:
  const StageLook* now_ = nullptr;
  bool inOwnColors_ = false;  // where a special crowd has to be told from the usual one
};
