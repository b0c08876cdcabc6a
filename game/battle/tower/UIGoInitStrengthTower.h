// Who resumes a run at a high layer first makes up for the cards he did not see: one of five gains
// for the tower, two for a VIP, doubled for a video. The battle stands still meanwhile.
#pragma once
#include <optional>
#include <vector>

#include "engine/time/Time.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/ui/UIBase.h"

class Button;
class Image;
class Text;
class Toggle;

// One of the five.
class UIGoInitStrengthTowerItem : public Component {
 public:
  using EnumTowerStrength = DefenseStaticHelper::EnumTowerStrength;

  // set in the template
  Ref<Text> textNameProp, textValueProp;
  Ref<Image> icon, plate;
  Ref<Toggle> toggle;
  FIELDS(textNameProp, textValueProp, icon, plate, toggle)

  EnumTowerStrength typeStrength{};
  float valueProp = 0;  // a factor, or an amount

  void Created() override;
  void SetPropValue(float value);
  void ToggleFalse();
  void OnToggleChange(bool isOn);
};

class UIGoInitStrengthTower : public UIBase {
 public:
  using EnumTowerStrength = DefenseStaticHelper::EnumTowerStrength;
  static inline Ref<UIGoInitStrengthTower> _instance;

  // set in the template
  Ref<Button> buttonUniverse, buttonDouble;  // take; watch a video and take twice as much
  Ref<Text> textButtonDouble, textTitle;
  std::vector<Ref<UIGoInitStrengthTowerItem>> listUIGoInitStrengthTowerItem;
  FIELDS(buttonUniverse, buttonDouble, textButtonDouble, textTitle, listUIGoInitStrengthTowerItem)

  static constexpr float TimeDoubleInit = 10;  // seconds that the video is offered
  float TimeDoubleRemain = TimeDoubleInit;
  bool isDoubleDuration = false;  // it is offered now
  bool is_open = false;
  std::vector<Ref<UIGoInitStrengthTowerItem>> listSelectItem;  // in the order of choosing

  void Created() override;
  void Update() override;
  void Enabled() override;
  void Disabled() override { pause_.reset(); }
  bool GoesOnInPause() const override { return true; }

  // The tower fills it: ResetToggle, five times SetItemData, then OpenLayer.
  void ResetToggle();
  void SetItemData(EnumTowerStrength typeEnum, float strength);
  void OpenLayer() override;

  void OnToggleChange(UIGoInitStrengthTowerItem* item, bool isAdd);

 private:
  void OnButtonUniverseClick();
  void OnButtonDoubleClick();
  void FinishSelect(bool isDouble);
  void ShowButtons();
  std::optional<Time::Pause> pause_;
};
