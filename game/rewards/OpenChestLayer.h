// A chest opens over the menu: it drops in, bursts, and shows what was in it. All of it is granted
// already; only the triple reward for a video is paid here.
//
// Gold and gems come with a countdown to that offer, hero cards one by one and then all together,
// equipment with its bonus, its skill and its new level. Clips of Animator/ChestReveal call the
// steps.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/ReadChestData.h"
#include "game/foundation/tables/RoleType.h"

class Button;
class CanvasGroup;
class Image;
class Material;
class Particles;
class Sprite;
class Text;
struct EqSkillData;

class OpenChestLayer : public Component {
 public:
  using ChestType = DataStruct::ChestType;
  static inline Ref<OpenChestLayer> _instence;

  // Gold, gems: `addNumber` of them, to the `localNumber` that the player had before. Equipment:
  // `addNumber` is the piece. `chestid` 0: the usual chest. `isEquipBox`: gems that an equipment
  // chest pays back. `isOneClickOpen`: many chests at once, which are never tripled.
  void OpenthisLayer(ChestType chestType, int64_t addNumber, int64_t localNumber, int chestid,
                     bool isEquipBox, bool isOneClickOpen);
  // Cards: a hero for each of them.
  void OpenThisLayer(const std::vector<int>& _rewardId, int chestId);
  void CloseThisLayer();
  void DoubleRewardButton();
  bool IsOpen() const;

  // steps of the clips
  void ChestLands();
  void GearStands();
  void OpenedChest();
  void IconChage();
  void RewardSoundOne();
  void RewardSoundTwo();
  void NumberChangeZero();
  void NumberChngeZeroCardBox();
  void NumberChange();
  void ChestInfoAlpha();
  void SetButtonTrue();
  void SetDoubleButtonTrue();
  void BeginAdButtonShow();
  void StartOverTime();
  void NewEquipEvent();
  void SetEquipLevelText();
  OPERATIONS(CloseThisLayer, DoubleRewardButton, ChestLands, GearStands, OpenedChest, IconChage,
             RewardSoundOne, RewardSoundTwo, NumberChangeZero, NumberChngeZeroCardBox, NumberChange,
             ChestInfoAlpha, SetButtonTrue, SetDoubleButtonTrue, BeginAdButtonShow, StartOverTime,
             NewEquipEvent, SetEquipLevelText)

  // set in the scene file
  Ref<Button> BgButton;  // all of it lies on this; a tap goes on
  Ref<SceneObject> rewardMode, noHeadNode, headNode;
  Ref<CanvasGroup> rewarInfo;
  Ref<Image> chestIcon, icon, rewardIconBg;
  const Sprite *goldSprit = nullptr, *dimondSprit = nullptr;
  Ref<Text> nameText, describText, goldText, doubuleText;
  Ref<Image> goldDimondIma;  // what the player has of it
  Ref<Text> goldDimondNumber;
  Ref<SceneObject> grayfloor;
  Ref<Particles> openBoxPartic, goldDimondsPartic, cheers;
  Ref<SceneObject> goOn;  // tells that a tap goes on
  const Material* liuguangDoubleReward = nullptr;

  Ref<SceneObject> getRewrdButtonObj;  // both buttons
  Ref<Button> getRewardButton, getRewardButtonByAD;
  Ref<Image> adImage;
  Ref<Text> receiveText, betterRewardText, recoverText, CountDownText;

  Ref<Image> headIcon, bgProgress, progress;  // a card and its hero's fragments
  const Sprite *bgLock = nullptr, *bgBlue = nullptr, *bgGree = nullptr;
  const Sprite *proBlue = nullptr, *proGree = nullptr;
  const Material* liuguangMa = nullptr;
  Ref<Text> roleLevel, roleCardText, youGotText;
  Ref<SceneObject> cardRewardNode, cardScrollList, cardUnitPrefab;  // all cards together
  std::vector<Ref<SceneObject>> fourRewardList;
  const Material* cardMeterail = nullptr;

  Ref<SceneObject> equipNode;  // the skill page
  Ref<Image> equipImage;
  Ref<Text> equipDes;
  Ref<SceneObject> equipLevelUpImage;
  Ref<Text> equipLevelUpText;
  Ref<Particles> equipLevelUpPartic;

  Ref<Text> upLayerLevelUpText, upLayerEquipName, upLayerLevelText;  // the level-up page
  Ref<Image> upLayerRoleIcon, upLayerEquipImage, upLayerEquipImageAnim, upLayerEquipSkillIcon,
      upLayerEquipSkillIconAnim;
  Ref<SceneObject> upLayerEquipAddObj;
  Ref<Image> upLayerEquipAddImage, upLayerEquipAddProgress;
  Ref<Text> upLayerEquipAddText, upLayerEquipSkillAddObj, upLayerComfirmText;
  Ref<Button> upLayerComfirmButton;
  FIELDS(BgButton, rewardMode, noHeadNode, headNode, rewarInfo, chestIcon, icon, rewardIconBg,
         goldSprit, dimondSprit, nameText, describText, goldText, doubuleText, goldDimondIma,
         goldDimondNumber, grayfloor, openBoxPartic, goldDimondsPartic, cheers, goOn,
         liuguangDoubleReward, getRewrdButtonObj, getRewardButton, getRewardButtonByAD, adImage,
         receiveText, betterRewardText, recoverText, CountDownText, headIcon, bgProgress, progress,
         bgLock, bgBlue, bgGree, proBlue, proGree, liuguangMa, roleLevel, roleCardText, youGotText,
         cardRewardNode, cardScrollList, cardUnitPrefab, Optional(fourRewardList), cardMeterail,
         equipNode, equipImage, equipDes, equipLevelUpImage, equipLevelUpText, equipLevelUpPartic,
         upLayerLevelUpText, upLayerEquipName, upLayerLevelText, upLayerRoleIcon, upLayerEquipImage,
         upLayerEquipImageAnim, upLayerEquipSkillIcon, upLayerEquipSkillIconAnim,
         upLayerEquipAddObj, upLayerEquipAddImage, upLayerEquipAddProgress, upLayerEquipAddText,
         upLayerEquipSkillAddObj, upLayerComfirmText, upLayerComfirmButton)

  void Created() override;

 private:
  struct Card {
    DataStruct::RoleType hero;
    int number;  // of his cards in the chest
    int level, held, needed;
    bool isOwned, isGrown;  // grown: has his last level
    bool IsReady() const { return isOwned && !isGrown && held >= needed; }
    std::string Count(int64_t now) const;  // "8/10"
  };
  void Begin(ChestType type);
  void Paint(Color background);
  static void DrawMenu(bool on);  // not while the wall hides it
  void ShowMoney(int64_t amount);
  void ShowEquipment(int id);
  void FillLevelUpPage();
  void OfferTriple(bool isOneClickOpen);
  std::string AdLabel() const;
  void InvokeShowRewardButtonByAD();
  Routine CountDownTime();
  void Triple();
  Routine LiuguangDouleRewardIE();
  void DropSweep();
  EffectSoundType CoinSound() const;
  void CountUp(int64_t from, int64_t to, std::function<void(int64_t)> show,
               std::optional<EffectSoundType> sound = {});
  void Play(const char* state, int layer = 0);
  void OnTap(void (OpenChestLayer::*step)());  // all that a tap on the background does
  void Accept(bool taps);

  void SetCarListLenth();
  void OnCarBg();
  Card CardAt(size_t index) const;
  int HeightOf(size_t card) const;
  void RingFor(size_t card) const;
  void ShowCard();
  void ShowState(const Card& card);
  void OpenCardNext(size_t index);
  void Cheer();
  Routine CardIconShow();
  Routine cardValue(Ref<Image> picture);
  static void DropDissolve(const SceneObject& cell);
  void OnEquipBg();
  void OnEquipBgByNewLevelUp();
  bool IsSkill() const;
  DataStruct::RoleType Wearer() const;
  void ShowBonus(int64_t percent);
  std::optional<EqSkillData> GainOfLevel() const;  // of a skill
  void ShowGain(EqSkillData gain);                 // "Shield  +12%"

  ChestType chestType{};
  int chestid = 0;
  int64_t localNumber = 0, rewardNumber = 0;  // what he had, what he has
  bool is_adButton = false;                   // the triple reward is offered
  bool isEquipBox = false;
  bool isClosing_ = false;
  std::vector<int> _rewardIdList;  // the heroes
  std::map<int, int> cardNumber;
  int localOpenNumber = 0;  // cards shown so far
  int equpId = 0, equipLevel = 0;
  int upLayerAddTextOrige = 0, upLayerAddTextNow = 0;
  TweenHandle counting_, shimmer_, closing_;
};
