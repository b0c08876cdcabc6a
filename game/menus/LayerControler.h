// The menu's frame: five screens side by side, the tabs that slide them, and the bar with level and
// money. Part of it can be locked, so that the tutorial leaves one control alone to press.
#pragma once
#include <array>
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class Button;
class Image;
class Text;

class LayerControler : public Component {
 public:
  static inline Ref<LayerControler> _instence;
  enum Tab { Information, Heroes, Map, Chests, Shop, kTabs };
  enum ShopSection { ShopTop, ShopGold, ShopGems };

  // set in the scene file; lists have one entry for each tab
  std::vector<Ref<Button>> _buttonList;
  std::vector<Ref<SceneObject>> goUIList;       // the pages; once shown, they stay on
  std::vector<Ref<SceneObject>> fiveLayerList;  // their places in `fiveLayer`, which slides
  std::vector<Ref<Image>> _buttonIcon, _redPointList;
  Ref<Image> fiveButtonBg, _maskImage;  // the lower bar, and the button behind the chosen tab
  Ref<SceneObject> fiveButtonNode, fiveLayer, TopNode;
  Ref<SceneObject> wall;  // behind all pages but the map
  Ref<Button> levelButton, goldButton, dimondButton, setUpButton;
  Ref<Image> levelStart, levelPro;  // the star and the bar of experience
  Ref<SceneObject> newLevel;        // shines behind the star
  Ref<Text> levelText, levelProText, goldNumberText, dimondNumberText;
  std::vector<Ref<SceneObject>> betweenBars;  // they give way to the bars of tall windows
  FIELDS(_buttonList, goUIList, fiveLayerList, _buttonIcon, _redPointList, fiveButtonBg, _maskImage,
         fiveButtonNode, fiveLayer, TopNode, wall, levelButton, goldButton, dimondButton,
         setUpButton, levelStart, levelPro, newLevel, levelText, levelProText, goldNumberText,
         dimondNumberText, betweenBars)

  int lastButtonIndex = Map;  // the tab that is shown
  int goleOrGem = ShopTop;    // what the player last asked the shop for

  void Created() override { _instence = this; }
  void Started() override;
  void Update() override;      // the badges
  void LateUpdate() override;  // the pages that change

  // Tabs
  void OnClickDownButton(Button* button, int index);
  void OnButtonChangeLayer(int index, Button* button, bool isNavalGuide);  // button: may be none
  void OpenUIByIndex(int index);
  void PulseTab(int index);  // something has arrived there
  static void Pulse(SceneObject* object);

  // The top bar
  void OnLevelButton();
  void OnGoldButton();
  void OnDimondButton();
  void OnSetUpButton();
  void SetLevelAndPro();
  void SetLevelAndProByAnim(int origeLevel, int nowLevel, float origeExp, float nowExp);

  // Bars leave for pages that cover the map, and come back
  void InChallengeLayer();
  void OutChanllengeLayer();
  bool IsMapCovered() const;  // by such a page

  // The tutorial's locks
  void CloseAllButton(bool mapButton);
  void OpenAllButton();
  void SetDownFiveButton(bool _value);
  void OpenInformationButton();
  void OpenMapOneShovelButton();

 private:
  void CloseFiveUI();
  void KeepClearOfEdges();
  void ButtonAddlistener();
  void PayNotSendCheck();

  void ComeAndOutLayer(int index);
  void Enter(int index, int from);
  void Leave(int index);
  Routine ButtonWitch(Ref<Button> button);
  void Highlight(int index);
  void SetLayerActive(int index, int lastIndex);
  float PlaceOf(int tab) const;  // x on the screen
  void LineUp(int index, int lastIndex);
  void SetFiveLayerActive(bool is_Show, int index);

  void GoShopping(ShopSection section);
  void ScrollShop();  // to what he asked for
  void ShowMoney();
  void WriteExp(float exp, int need);
  void LockTopBar(bool locked);

  void HideBoard();

  RoutineHandle buttonWitch;
  std::array<float, kTabs> slidesFrom_{};  // x on the screen of each page
  float way_ = 0;                          // how far the five had to slide; 0: they rest
  float wallFrom_ = 0;
  int wallComesWith_ = Map;  // the page with which it comes or goes; Map: it stands still
  TweenHandle bars_;         // leaving or coming back
  TweenHandle levelRun_;     // the bar of experience counts up
  float heighAll = 120;      // of the tabs
  float topRest_ = 0;        // y of the top bar
};
