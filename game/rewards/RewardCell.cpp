#include "game/rewards/RewardCell.h"

#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/rewards/Reward.h"

REGISTER(RewardCell, Component)

using enum RewardKind;

namespace {
// How a picture fits its frame: chests have air around them.
struct Fit {
  vec2 size;
  float x;
};
Fit FitOf(RewardKind kind) {
  switch (kind) {
    case Gold:
      return {{88, 80}, 0};
    case Gems:
      return {{88, 85.8f}, 0};
    case Shovels:
      return {{83.2f, 88}, -2};
    case Chest:
      return {{112, 90}, 4};
    default:
      return {{80, 78}, 0};
  }
}
}  // namespace

void RewardCell::Show(const Reward& reward) {
  if (reward.kind == None) return;
  picture->sprite = PictureOf(reward, isSmall);
  picture->Enable(picture->sprite);  // a missing one is no white square, nor what was here before
  if (pictureScale > 0) {
    const Fit fit = FitOf(reward.kind);
    RectOf(*picture->object).SetSize(fit.size * pictureScale);
    const vec3 at = picture->object->LocalPosition();
    picture->object->SetLocalPosition({fit.x * pictureScale, at.y, at.z});
  }
  const bool isSingle =
      reward.amount == 1 && (reward.kind == Chest || reward.kind == Hero || reward.kind == Gear);
  const bool counts = reward.kind != Vip && reward.kind != NoAds && (countsOne || !isSingle);
  amount->SetText(counts ? before + AmountText(reward.amount) : "");
}
