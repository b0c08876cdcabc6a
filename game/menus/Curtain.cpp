/*
 * Compares the image's alpha with 1 in each LateUpdate and touches the camera and `behind` only
 * when the answer changes.
 */
#include "game/menus/Curtain.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

REGISTER(Curtain, Component)

void Curtain::LateUpdate() { Cover(Get<Image>()->Alpha() >= 1); }

void Curtain::Cover(bool covers) {
  if (covers == covers_) return;
  covers_ = covers;
  if (Camera* camera = Camera::Main()) camera->Enable(!covers);
  if (behind) behind->alpha = covers ? 0 : 1;
}
