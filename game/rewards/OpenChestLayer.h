// A chest opens over the menu: it drops in, bursts, and shows what was in it. All of it is granted
// already; only the triple reward for a video is paid here.
//
// Gold and gems come with a countdown to that offer, hero cards one by one and then all together,
// equipment with its bonus, its skill and its new level. Clips of Animator/ChestReveal call the
// steps.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/ReadChestData.h"

class Animator;
class Button;
class CanvasGroup;
class Image;
class Material;
class Particles;
class Sprite;
class Text;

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
  OPERATIONS(CloseThisLayer, DoubleRewardButton, OpenedChest, IconChage, RewardSoundOne,
             RewardSoundTwo, NumberChangeZero, NumberChngeZeroCardBox, NumberChange, ChestInfoAlpha,
             SetButtonTrue, SetDoubleButtonTrue, BeginAdButtonShow, StartOverTime, NewEquipEvent,
             SetEquipLevelText)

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
  Ref<Particles> openBoxPartic, goldDimondsPartic;
  const Material* liuguangDoubleReward = nullptr;

  Ref<SceneObject> getRewrdButtonObj;  // both keys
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
         goldDimondNumber, grayfloor, openBoxPartic, goldDimondsPartic, liuguangDoubleReward,
         getRewrdButtonObj, getRewardButton, getRewardButtonByAD, adImage, receiveText,
         betterRewardText, recoverText, CountDownText, headIcon, bgProgress, progress, bgLock,
         bgBlue, bgGree, proBlue, proGree, liuguangMa, roleLevel, roleCardText, youGotText,
         cardRewardNode, cardScrollList, cardUnitPrefab, fourRewardList, cardMeterail, equipNode,
         equipImage, equipDes, equipLevelUpImage, equipLevelUpText, equipLevelUpPartic,
         upLayerLevelUpText, upLayerEquipName, upLayerLevelText, upLayerRoleIcon,
         upLayerEquipImage, upLayerEquipImageAnim, upLayerEquipSkillIcon,
         upLayerEquipSkillIconAnim, upLayerEquipAddObj, upLayerEquipAddImage,
         upLayerEquipAddProgress, upLayerEquipAddText, upLayerEquipSkillAddObj, upLayerComfirmText,
         upLayerComfirmButton)

  void Created() override;
  void Disabled() override;
