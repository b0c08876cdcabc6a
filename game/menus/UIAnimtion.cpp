/*
 * Passes the events of animation clips on to the map, the hero page, the result screen and the
 * sound player, keeping no state of its own; the singletons must exist when a clip fires.
 */
#include "game/menus/UIAnimtion.h"

#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/heroes/RoleDetails.h"
#include "game/rewards/PublicSettlement.h"
#include "game/stagemap/MapControl.h"

REGISTER(UIAnimtion, Component)

void UIAnimtion::OpenBeginGamePlane_An() { MapControl::_instance->UpdateBeginGameData(); }
void UIAnimtion::AdvancedLevelAnCenter_An() { RoleDetails::_instance->AdvancedLevelAnCenter(); }

// The numbers share one sound, GO starts two at once, and other texts stay silent.
void UIAnimtion::CountDownSound(std::string stage) {
  if (stage == "3" || stage == "2" || stage == "1")
    EffectSoundManager::PlaySingleMusic(EffectSoundType::倒计时_321);
  if (stage != "GO") return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::倒计时_GO);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::逃亡关开始GOGOGO);
}

void UIAnimtion::GouGouAnimal(int index) { PublicSettlement::_instance->OpenGouGouAnimal(index); }
void UIAnimtion::SettlementEndAnimal() { PublicSettlement::_instance->SettlementEndAnimal(); }
