// The developer panel: three switches that battles and the map read, and buttons that grant things
// at once. The switches exist in every build; the panel opens only where the facade allows it.
#pragma once
#include "engine/object/Component.h"

struct GMSaveData {
  bool _role_invincible = false;  // heroes take no damage
  bool _hide_hit_effect = false;  // no sparks on heroes and monsters
  bool _unlock_map = false;       // every "is this stage complete" answers no
  FIELDS(_role_invincible, _hide_hit_effect, _unlock_map)
};

class UIBase;

// Its object is there only in builds with the developer switch.
class DeveloperOnly : public Component {
 public:
  void Created() override;
};

class GM : public Component {
 public:
  static inline Ref<GM> _instance;

  GMSaveData _save_data;
  // set in the scene file
  Ref<UIBase> GMSetting;  // the panel
  // What each switch looks like: off, on.
  std::vector<Ref<SceneObject>> _roleInvincibleButton, _hideHitEffectButton;
  FIELDS(GMSetting, _roleInvincibleButton, _hideHitEffectButton)
  OPERATIONS(SetRoleInvincible, SetHideHitEffect, UnAllLockRole, UnlockRoleByType, AddRoleFragment,
             AddGoldAndDiamond, AddAllActorEquipment, ExchangeBloodEffect, UnlockMap, OpenGiftList)

  bool m_RoleInvincible() const { return _save_data._role_invincible; }
  void SetRoleInvincible(bool on);
  bool m_HideHitEffect() const { return _save_data._hide_hit_effect; }
  void SetHideHitEffect(bool on);

  void SaveData();
  void LoadingData();

  // What the panel's buttons grant
  void UnAllLockRole();
  void UnlockRoleByType(int type);
  void AddRoleFragment();
  void AddGoldAndDiamond();
  void AddAllActorEquipment();  // at the highest level
  void ExchangeBloodEffect();
  void OpenGiftList();  // gifts of the table, for sale at any time; in the menu
  void UnlockMap();     // every stage is passed and can still be fought

  void Started() override;

 private:
  void ShowSwitches() const;
};
