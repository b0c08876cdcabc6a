// Now and then, for ten seconds: one random gain for the tower, for a video. It may come
// together with the cards, and waits until they are gone.
#pragma once
#include "engine/object/Component.h"
#include "game/battle/tower/DefenseStaticHelper.h"

class Button;
class Image;
class Text;

class UITowerScrollControl : public Component {
 public:
  using EnumTowerStrength = DefenseStaticHelper::EnumTowerStrength;
  static inline Ref<UITowerScrollControl> _instance;

  // set in the template
  Ref<Text> textNameProp, textValueProp;
  Ref<Image> imageProp, imageBackGround;
  Ref<SceneObject> goRoot;  // the whole offer
  Ref<SceneObject> goAd;    // it costs a video
  Ref<Button> button;
  Ref<SceneObject> imageButtonTip;  // a hand, for the first offers of this machine
  FIELDS(textNameProp, textValueProp, imageProp, imageBackGround, goRoot, goAd, button,
         imageButtonTip)

  EnumTowerStrength typeStrength{};
  float valueStrength = 0;  // a factor, or an amount
  bool isShow = false;
  float currShowRemainTime = 0;

  void Created() override;
  void Update() override;
  void Enabled() override;

  void OpenScroll(bool isOpen);
  static std::string NameOf(const TowerGain& gain);

 private:
  bool CalcPropAndSetValue();  // no: the table names no range
  void OnButtonClick();
  void AddRealProp();
};
