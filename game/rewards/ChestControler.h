// The chest tab: equipment chests cost gems, gold and gem chests are free, card chests take time.
// Four card chests count down at a time, eight for VIPs, who also open all of a kind at once.
//
// It is built with the menu, so the countdowns run from the return home.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/rewards/ChestUnits.h"

class ScrollView;
class Sprite;
class UIBase;
namespace DataStruct {
enum class ChestType;
}

class ChestControler : public Component {
 public:
  static inline Ref<ChestControler> _instence;
  enum ComeFrom { Here, Left, Right };  // the tab that was shown before

  struct Section {
    Ref<SceneObject> panel;       // as high as its rows
    Ref<SceneObject> rows, unit;  // parent of the chests, and their template
    Ref<SceneObject> none;        // shown without any
    Ref<Text> title, description;
    Ref<SceneObject> openAll;
    size_t chests = 0;  // when it was filled
    FIELDS(panel, rows, unit, none, title, description, openAll)
  };
  // set in the scene file
  Section gold, gem, car;
  Ref<SceneObject> equipPanel;
  Ref<Text> equipCount, equipPrice;
  Ref<SceneObject> equipShortage;
  std::vector<Ref<SceneObject>> fourLayerAnimList;  // what slides in: equipment, gold, gems, cards
  Ref<ScrollView> scroll;
  Ref<SceneObject> cutButton;  // video or gems
  Ref<UIBase> tipWindow, noDimonsTipWindow;
  Ref<Text> tipText, allCardsPrice;
  FIELDS(gold, gem, car, equipPanel, equipCount, equipPrice, equipShortage, fourLayerAnimList,
         scroll, cutButton, tipWindow, noDimonsTipWindow, tipText, allCardsPrice)

  bool is_haveEquipe = false;
  int GoldClickCount = 0, GemClickCount = 0;  // 1: opening all of them was explained

  void Created() override { _instence = this; }
  void Started() override;
  void Update() override;

  void ShowThisLayer(int comeDirection);  // ComeFrom
  bool RefreshRedPoint();                 // a chest can be opened
  static const Sprite* GetSpriteByChestID(int id);

  void SetData();
  void SetPropData();
  void SetGoldData();
  void SetGemData();
  void SetCarData();
  void TextFontSize();

  void OnPropButton();        // the first equipment chest
  void OpenEquipChestQuit();  // its reveal has closed
  void PropChestAnim();
  void CutADButton();

  // VIP: all at once
  void OpenAllGoldChaet();
  void OpenAllGemChaet();
  void Open8CarChast();
  void OnOffOpenButton();
  void GetPlayerfabCount();
  void ShowTipWindow(const std::string& goldORgem);
  void BtnLisener(const std::string& goldORgem);
  void CloseTipWindow();
  void OpenNoDimonsTipWindow();
  void CloseNoDimonsTipWindow();
  OPERATIONS(OnPropButton, PropChestAnim, CutADButton, OpenAllGoldChaet, OpenAllGemChaet,
             Open8CarChast, BtnLisener, CloseTipWindow, CloseNoDimonsTipWindow)

 private:
  using ChestType = DataStruct::ChestType;
  template <class Unit>
  std::vector<ChestSaveData*> Match(Section& section, ChestType kind,
                                    std::vector<Ref<Unit>>& units);
  size_t InReach(const Section& section) const;
  void FillMoney(Section& section, ChestType kind, std::vector<Ref<GoldGemChestUnit>>& units);
  static int64_t PriceOfAllCards();
  void OpenAllMoney(ChestType kind);
  void SatrtFourCountMove();
  Routine FourCountMove();
  void DefaultSetPlayerfabCount();

  std::vector<Ref<GoldGemChestUnit>> goldUnitList, gemUnitList;
  std::vector<Ref<CarChestUnit>> carUnitList;
};
