// A gift pack on the card that sells it: what it holds, how long it stays, what it costs. A hero
// among its contents stands before the rest.
#pragma once
#include <vector>

#include "engine/platform/WallClock.h"
#include "game/foundation/ui/Countdown.h"

class GiftPackageUnit;
class Image;
class Text;
struct GiftOffer;

class GiftView : public Component {
 public:
  // set in the template
  Ref<Text> title, discount, heroName, timeLeft, price;
  Ref<Image> window, gift, hero;
  Ref<SceneObject> unlocks;  // what is said of a hero
  std::vector<Ref<GiftPackageUnit>> cells;
  FIELDS(title, discount, heroName, timeLeft, price, window, gift, hero, unlocks, cells)

  Event<> ended;  // its time has run out

  void Started() override;
  void Show(const GiftOffer& offer, UtcTime until);
};

// The clock below a button beside the map.
Countdown& CountDownBelow(const SceneObject& button, UtcTime until);
