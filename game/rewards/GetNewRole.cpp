#include "game/rewards/GetNewRole.h"

#include "engine/animation/Animator.h"
#include "engine/render/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/UIDatamManager.h"
#include "game/progression/InformationControler.h"

REGISTER(GetNewRole, Component)

void GetNewRole::Started() { maskButton->clicked.Add(this, &GetNewRole::HideThisLayer); }

void GetNewRole::ShowThisLayer(RoleType iconId, bool levelUp) {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  unlook->SetText("@Unlock");
  name->SetText(UIDatamManager::GetRoleName(iconId));
  icon->sprite = UIDatamManager::_instance->GetRoleIcon(iconId, UIDatamManager::Portrait);
  maskButton->interactable = false;
  is_levelUp = levelUp;
  Get<Animator>()->Play("UnlockNewRole");
  flowerPartic->object->Show(true);
  flowerPartic->Play();
  AddSound(iconId);
}

bool GetNewRole::IsOpen() const { return maskButton->object->IsOn(); }

void GetNewRole::SetButtonTrue() { maskButton->interactable = true; }

void GetNewRole::HideThisLayer() {
  maskButton->interactable = false;
  PlayClick();
  flowerPartic->Stop();
  flowerPartic->object->Show(false);
  Get<Animator>()->Play("Close");
}

void GetNewRole::HideLayerEvent() {
  if (is_levelUp) InformationControler::_instence->RewardUpLevelAnim();
  closed();
}

void GetNewRole::AddSound(RoleType hero) {
  static constexpr EffectSoundType kVoices[] = {
      EffectSoundType::士兵合成,        EffectSoundType::角色合成_医疗兵,
      EffectSoundType::角色合成_狙击兵, EffectSoundType::角色合成_火箭兵,
      EffectSoundType::角色合成_霰弹兵, EffectSoundType::角色合成_工兵,
      EffectSoundType::角色合成_厨师,   EffectSoundType::角色合成_侦察兵,
      EffectSoundType::角色合成_猎人,   EffectSoundType::角色合成_通讯兵,
      EffectSoundType::角色合成_忍者,   EffectSoundType::角色合成_游戏者};
  const auto place = static_cast<size_t>(hero) - 1;
  EffectSoundManager::PlaySingleMusic(
      place < std::size(kVoices) ? kVoices[place] : EffectSoundType::角色合成_突击兵);
}
