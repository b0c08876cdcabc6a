#include "game/battle/HeroDamage.h"

#include "game/battle/Mode.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"

namespace {

constexpr float kFirstLesson = .1f;
constexpr struct {
  int first, last;  // stages
  float factor;
} kEasyStages[] = {{1002, 1005, .2f}, {1006, 1007, .3f}, {1008, 1008, .6f}, {10001, 10001, .5f}};

bool IsFirstLesson() {
  const NavalGuideControler* tutorial = NavalGuideControler::_instence;
  return tutorial && tutorial->GuideStep == 0 && NavalGuideControler::IsLevelOneGuide();
}

}  // namespace

float DamageFactor(float otherwise) {
  if (!UIDatamManager::_instance) return otherwise;
  if (IsFirstLesson()) return kFirstLesson;
  const int stage = FoughtTile();
  for (const auto& easy : kEasyStages)
    if (stage >= easy.first && stage <= easy.last) return easy.factor;
  return otherwise;
}
