#include "game/menus/UIAnimtion.h"

#include "game/foundation/EffectSoundManager.h"
#include "game/menus/RoleDetails.h"
#include "game/stagemap/MapControl.h"

REGISTER(UIAnimtion, Component)

void UIAnimtion::OpenBeginGamePlane_An() { MapControl::_instance->UpdateBeginGameData(); }
void UIAnimtion::AdvancedLevelAnCenter_An() { RoleDetails::_instence->AdvancedLevelAnCenter(); }

void UIAnimtion::CountDownSound(std::string stage) {
  const auto play = [](int sound) { EffectSoundManager::PlaySingleMusic(EffectSoundType(sound)); };
  if (stage == "3" || stage == "2" || stage == "1") play(205);
  if (stage != "GO") return;
  play(206);
  play(13);
}
