#include "game/foundation/GM.h"

#include "game/foundation/WriteReadDJsonData.h"
#include "game/foundation/facade/SdkHolder.h"

REGISTER(GM, Component)

namespace {
constexpr const char* file = "GMDataManage.json";

void ShowSwitch(const std::vector<Ref<SceneObject>>& pictures, bool on) {
  pictures[0]->Show(!on);
  pictures[1]->Show(on);
}
}  // namespace

void GM::Started() {
  _instance = this;
  LoadingData();
}

void GM::SetRoleInvincible(bool on) {
  _save_data._role_invincible = on;
  SaveData();
}

void GM::SetHideHitEffect(bool on) {
  _save_data._hide_hit_effect = on;
  SaveData();
}

void GM::SaveData() { SaveRecord(file, _save_data); }

void GM::LoadingData() {
  LoadRecord(file, _save_data);
  if (_roleInvincibleButton.size() < 2 || _hideHitEffectButton.size() < 2) return;
  ShowSwitch(_roleInvincibleButton, m_RoleInvincible());
  ShowSwitch(_hideHitEffectButton, m_HideHitEffect());
  Debug(file, "LoadData");
}

void GM::ExchangeBloodEffect() { SdkHolder::SetUseGreenBlood(); }
