// The menu's frame: five screens side by side, the tabs that slide them, and the bar with level and
// money. Part of it can be locked, so that the tutorial leaves one control alone to press.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Component.h"

class Button;
class Image;
class TabPage;
class Text;

class LayerControler : public Component {
 public:
  static inline Ref<LayerControler> _instence;
  enum Tab { Information, Heroes, Map, Chests, Shop, kTabs };

  // set in the scene file
  std::vector<Ref<Button>> _buttonList;
  std::vector<Ref<SceneObject>> goUIList;  // the tabs' roots
  std::vector<Ref<TabPage>> pages;         // a tab without one only shows its frame
  std::vector<Ref<Image>> _buttonIcon, _redPointList;
  Ref<Image> fiveButtonBg, _maskImage;  // the lower bar, and the light behind the chosen tab
  Ref<SceneObject> fiveButtonNode, fiveLayer, TopNode;
  std::vector<Ref<SceneObject>> fiveLayerList;
  Ref<Button> levelButton, goldButton, dimondButton, setUpButton;
  Ref<Image> levelStart, levelPro;
  Ref<Text> levelText, levelProText, goldNumberText, dimondNumberText;
  std::vector<Ref<SceneObject>> betweenBars;
  Ref<SceneObject> bgSmall, bgBig;  // backgrounds: of the information tab, of the others
  FIELDS(_buttonList, goUIList, pages, _buttonIcon, _redPointList, fiveButtonBg, _maskImage,
         fiveButtonNode, fiveLayer, TopNode, fiveLayerList, levelButton, goldButton, dimondButton,
         setUpButton, levelStart, levelPro, levelText, levelProText, goldNumberText,
         dimondNumberText, betweenBars, bgSmall, bgBig)

  int lastButtonIndex = Map;  // the tab that is shown
  int goleOrGem = 0;          // where the shop opens: 0 top, 1 gold, 2 gems

  void Created() override { _instence = this; }
  void Started() override;
  void Update() override;  // the badges

  void OnButtonChangeLayer(int index, Button* button, bool isNavalGuide);
  void OnLevelButton();
  void OnGoldButton();
  void OnDimondButton();
  void OnSetUpButton();
  void SetLevelAndPro();
  void SetLevelAndProByAnim(int origeLevel, int nowLevel, float origeExp, float nowExp);

  // Bars leave for full-screen challenges and come back
  void InChallengeLayer();
  void OutChanllengeLayer();

  // The tutorial's locks
  void CloseAllButton(bool mapButton);
  void OpenAllButton();
  void SetDownFiveButton(bool _value);
  void OpenInformationButton();
  void OpenMapOneShovelButton();

  static inline std::function<void()> openSettings;  // the settings screen, where there is one

 private:
  void KeepClearOfEdges();
  void ButtonAddlistener();
  void ComeAndOutLayer(int index);
  Routine ButtonWitch(Ref<Button> button);
  void SlideTo(int index, int lastIndex);
  void ShowMoney();
  void WriteExp(float exp, int need);
  void PayNotSendCheck();
  bool HasNews(int tab) const;

  RoutineHandle buttonWitch;
  float heighAll = 120;
};
