// The reveal itself; gold and gems, and the offer to triple them.
#include "game/rewards/OpenChestLayer.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/render/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/ChestControler.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/Purchase.h"
#include "game/store/ScoreManager.h"

REGISTER(OpenChestLayer, Component)

namespace {
// The values are the layer numbers of the Animator, so their order has to match its layers.
enum ClipLayer { kChestLayer, kHeroLayer, kOfferLayer };
constexpr float kCountSeconds = 0.5f, kCloseSeconds = 0.23f;
constexpr int kUsualGold = 1001, kUsualGems = 2001, kUsualGear = 4001;
constexpr vec2 kFillEmpty{0, 28};
}  // namespace

// The buttons are connected once. BgButton is left out because what a tap on it does changes from
// page to page; OnTap sets that.
void OpenChestLayer::Created() {
  _instence = this;
  for (const Ref<Button>& button : {getRewardButton, getRewardButtonByAD, upLayerComfirmButton})
    ToolControler::AddButtonScaleAndLiget(button, ButtonDown::ScaleAndLiget, 1.05f, 1);
  getRewardButton->clicked.Add(this, &OpenChestLayer::CloseThisLayer);
  upLayerComfirmButton->clicked.Add(this, &OpenChestLayer::CloseThisLayer);
  getRewardButtonByAD->clicked.Add(this, &OpenChestLayer::DoubleRewardButton);
}

// Stays true while the layer fades out, as the background is hidden at the end of the fade.
// CloseThisLayer therefore asks for isClosing_ as well.
bool OpenChestLayer::IsOpen() const { return BgButton->object->IsOn(); }

void OpenChestLayer::Play(const char* state, int layer) { Get<Animator>()->Play(state, layer); }

// ----------------------------------------------------------------------------------- the opening
// Nothing of the chest before may be left.
void OpenChestLayer::Begin(ChestType type) {
  // Routines, delayed calls and tweens go first: one that was still running would write into the
  // widgets that are reset below.
  StopAllRoutines();
  CancelCalls();
  counting_.Stop();
  shimmer_.Stop();
  // A count normally ends its own sound when it finishes. The one stopped above may have been cut
  // short, so the sounds are ended here directly.
  for (EffectSoundType sound :
       {EffectSoundType::计数_金币, EffectSoundType::计数_钻石, EffectSoundType::计数_卡片})
    EffectSoundManager::StopSingleSustainMusic(sound);
  closing_.Stop();
  isClosing_ = false;
  // The menu is drawn again until Paint has made the new wall opaque.
  DrawMenu(true);
  // The sweep routine may have been stopped halfway, with its material still on the pictures.
  DropSweep();
  for (int layer : {kChestLayer, kHeroLayer, kOfferLayer}) Play("None", layer);
  chestType = type;
  const bool cards = type == ChestType::CHEST_PIECE;
  using Parts = std::initializer_list<SceneObject*>;
  for (SceneObject* part :
       Parts{getRewrdButtonObj, doubuleText->object->Parent(), goldDimondsPartic->object, equipNode,
             equipLevelUpImage, roleLevel->object->Parent(), goldText->object, roleCardText->object,
             cardRewardNode})
    part->Show(false);
  for (SceneObject* part : Parts{noHeadNode, grayfloor, goldDimondIma->object}) part->Show(!cards);
  headNode->Show(cards);
  bgProgress->object->Parent()->Show(cards);
  progress->object->Show(cards);
  RectOf(*progress->object).SetSize(kFillEmpty);
  goldDimondNumber->object->Show(true);
  bgProgress->sprite = bgBlue;
  // Taps stay off until a clip step or a routine allows them again.
  Accept(false);
  // A fade that was stopped midway leaves the group half transparent.
  BgButton->Get<CanvasGroup>()->alpha = 1;
  rewardMode->Get<CanvasGroup>()->alpha = 1;
  rewarInfo->alpha = 0;
  localOpenNumber = 0;
}

void OpenChestLayer::Paint(Color background) {
  Image& wall = *BgButton->Get<Image>();
  wall.color = background;
  wall.SetAlpha(0);
  // Once the wall is opaque the menu behind it need not be drawn. If the layer is closing by then,
  // the menu must stay on, because the wall is about to uncover it.
  FadeTo(&wall, 1, 0.2f).Then(this, [this] { DrawMenu(isClosing_); });
}

void OpenChestLayer::DrawMenu(bool on) {
  ChestControler::_instence->object->Above<Canvas>()->Enable(on);
}

void OpenChestLayer::OpenthisLayer(ChestType type, int64_t addNumber, int64_t before, int chest,
                                   bool equipBox, bool isOneClickOpen) {
  // Must come first: it sets chestType, which OfferTriple and the money page read, and clears what
  // they fill.
  Begin(type);
  isEquipBox = equipBox;
  chestid = chest;
  localNumber = before;
  // With 100 before and 50 added this is 150. Triple gets the 50 back as the difference of the
  // two. For equipment ShowEquipment replaces the sum by the bonus in percent.
  rewardNumber = before + addNumber;
  describText->color = ColorFrom("#E8ECE0");
  goldText->SetText("x" + AmountText(addNumber));
  goldDimondNumber->SetText(AmountText(before));
  BgButton->object->Show(true);
  OfferTriple(isOneClickOpen);
  // Gold and gems are closed by their buttons, so the background keeps no step from the chest
  // before. This has to precede ShowEquipment, which sets a step of its own.
  BgButton->clicked.RemoveAll();
  if (type == ChestType::ROLE_EQ)
    ShowEquipment(static_cast<int>(addNumber));
  else
    ShowMoney(addNumber);
  adImage->object->Show(!OwnsNoAds());
  if (type != ChestType::ROLE_EQ && !isOneClickOpen)
    SdkHolder::LogEvent(SdkEventName::Ad_Button_Show,
                        {{EventText(SdkEventName::Ad_Button_Show), AdLabel()}});
}

std::string OpenChestLayer::AdLabel() const {
  return chestType == ChestType::CHEST_GOlD ? "金币宝箱三倍" : "钻石宝箱三倍";
}

void OpenChestLayer::ShowMoney(int64_t amount) {
  const bool gold = chestType == ChestType::CHEST_GOlD;
  icon->sprite = gold ? goldSprit : dimondSprit;
  goldDimondIma->SetSprite(gold ? icons::kGold : icons::kGems);
  Paint(gold ? ColorFrom("#1B3974") : ColorFrom("#6D1260"));
  rewardIconBg->SetSprite(gold ? "ui/window/common" : "ui/window/rare");
  // Gems show the usual chest whatever chestid says; gold shows the given one, or 1001 when
  // chestid is 0.
  chestIcon->SetSprite(icons::Chest(!gold ? kUsualGems : chestid ? chestid : kUsualGold));
  nameText->SetText(gold ? "@Gold" : "@Gems");
  describText->SetText(gold ? "@YourGold" : "@YourGems");
  // The buttons are visible but dead until the clip calls SetDoubleButtonTrue.
  getRewardButton->interactable = getRewardButtonByAD->interactable = false;
  getRewrdButtonObj->Show(true);
  betterRewardText->color = ColorFrom("#C03546");
  recoverText->color = ColorFrom("#CD7E2E");
  Play("OpenGoldDimonds");
}

void OpenChestLayer::OfferTriple(bool isOneClickOpen) {
  receiveText->SetText("@Receive");
  betterRewardText->SetText("@TripleButtonReward");
  recoverText->SetText("@InformationbuyOne");
  // Decided once for each opening. The later steps of the offer test this flag, and Triple clears
  // it.
  is_adButton = !isOneClickOpen && chestType != ChestType::ROLE_EQ &&
                SdkHolder().ShowAdButton(ScoreManager::_instance->GetScore());
  CountDownText->SetText("5");
  getRewardButtonByAD->object->Show(false);
  // While the offer stands alone the plain button is hidden; the end of the countdown or the
  // tripling brings it in.
  getRewardButton->object->Show(!is_adButton);
  // The offer comes in from the side, and so does the other button after it.
  RectOf(*getRewardButtonByAD->object).SetAnchoredPosition({1000, -44});
  RectOf(*getRewardButton->object).SetAnchoredPosition({is_adButton ? 707.f : 0.f, -20.4f});
}

// -------------------------------------------------------------------------- what the clips call
void OpenChestLayer::ChestLands() { PlaySoundNamed("chest_lands"); }

void OpenChestLayer::GearStands() {
  if (chestType == ChestType::ROLE_EQ) PlaySoundNamed("card_epic");
}

void OpenChestLayer::OpenedChest() {
  const int usual = chestType == ChestType::CHEST_GOlD      ? kUsualGold
                    : chestType == ChestType::CHEST_DIAMOND ? kUsualGems
                                                            : kUsualGear;
  chestIcon->SetSprite(
      icons::OpenChest(chestid && chestType != ChestType::CHEST_DIAMOND ? chestid : usual));
  openBoxPartic->effect = chestType == ChestType::CHEST_GOlD      ? "chest_gold"
                          : chestType == ChestType::CHEST_DIAMOND ? "chest_gems"
                                                                  : "chest_open";
  openBoxPartic->object->Show(true);
  openBoxPartic->Play();
  PlaySoundNamed("chest_opens");
  RewardSoundOne();
}

// Called by the clip at the moment the picture changes, so each type fills in its own: a hero
// card, the piece of equipment, or the coin with its amount.
void OpenChestLayer::IconChage() {
  if (chestType == ChestType::CHEST_PIECE) return ShowCard();
  if (chestType == ChestType::ROLE_EQ) return icon->SetSprite(icons::Gear(equpId));
  icon->sprite = chestType == ChestType::CHEST_GOlD ? goldSprit : dimondSprit;
  goldText->object->Show(true);
}

void OpenChestLayer::RewardSoundOne() {
  // For gold and gems localOpenNumber is 0 and this wraps round to a huge number, which is
  // harmless as the index is used for cards alone. Cards need the counter at 1 or more.
  const size_t card = localOpenNumber - 1;
  const bool cards = chestType == ChestType::CHEST_PIECE;
  EffectSoundManager::PlayHigher(EffectSoundType::开箱物品飘出1, cards ? HeightOf(card) : 0);
  if (cards) ShowState(CardAt(card));
}

void OpenChestLayer::RewardSoundTwo() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::开箱物品飘出2);
}

void OpenChestLayer::NumberChangeZero() {
  RectOf(*progress->object).SetSize(kFillEmpty);
  goldDimondNumber->SetText(AmountText(localNumber));
}

void OpenChestLayer::ChestInfoAlpha() {
  rewarInfo->alpha = 0;
  FadeTo(rewarInfo, 1, 0.4f);
}

void OpenChestLayer::OnTap(void (OpenChestLayer::*step)()) {
  // Steps replace each other instead of adding up, so one tap runs one step.
  BgButton->clicked.RemoveAll();
  BgButton->clicked.Add(this, step);
}

void OpenChestLayer::Accept(bool taps) {
  // The hint and the button change together, so the player is told to tap just when a tap counts.
  BgButton->interactable = taps;
  goOn->Show(taps);
}
void OpenChestLayer::SetButtonTrue() { Accept(true); }

void OpenChestLayer::NumberChange() {
  if (chestType == ChestType::CHEST_PIECE) return OpenCardNext(localOpenNumber - 1);
  // Here rewardNumber is the bonus in percent that ShowEquipment put there, so the count starts
  // from 0 and not from localNumber.
  if (chestType == ChestType::ROLE_EQ)
    return CountUp(0, rewardNumber, [this](int64_t now) {
      goldDimondNumber->SetText("+" + std::to_string(now) + "%");
    });
  goldDimondsPartic->object->Show(true);
  goldDimondsPartic->Play();
  CountUp(
      localNumber, rewardNumber,
      [this](int64_t now) { goldDimondNumber->SetText(AmountText(now)); }, CoinSound());
}

EffectSoundType OpenChestLayer::CoinSound() const {
  return chestType == ChestType::CHEST_GOlD ? EffectSoundType::计数_金币
                                            : EffectSoundType::计数_钻石;
}

void OpenChestLayer::CountUp(int64_t from, int64_t to, std::function<void(int64_t)> show,
                             std::optional<EffectSoundType> sound) {
  if (sound) EffectSoundManager::PlaySingleSustainMusic(*sound);
  // Two counts at once would both write their numbers into the texts.
  counting_.Stop();
  // The tween runs over the share from 0 to 1 and the amount is worked out in double, since a
  // float can't hold every whole number above 16,777,216. From 100 to 250, half way gives 100 + 75
  // = 175.
  counting_ = CountTo(this, 0, 1, kCountSeconds, [=](float part) {
    show(from + std::llround(static_cast<double>(to - from) * static_cast<double>(part)));
  });
  counting_.Then(this, [sound] {
    if (sound) EffectSoundManager::StopSingleSustainMusic(*sound);
  });
}

// ------------------------------------------------------------------------------ the triple reward
void OpenChestLayer::SetDoubleButtonTrue() {
  getRewardButton->interactable = getRewardButtonByAD->interactable = true;
  // Owners of no-ads get no deadline, so both the number and its frame stay away.
  CountDownText->SetText(OwnsNoAds() ? "" : "5");
  CountDownText->object->Parent()->Show(!OwnsNoAds());
}

void OpenChestLayer::BeginAdButtonShow() {
  if (!is_adButton) return;
  Play("ShowAd", kOfferLayer);
  // Begin cancels this call, so a button of an earlier chest can't pop up in the next one.
  CallLater(&OpenChestLayer::InvokeShowRewardButtonByAD, 0.05f);
}

void OpenChestLayer::InvokeShowRewardButtonByAD() {
  getRewardButtonByAD->object->Show(true);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::广告按钮弹出);
}

void OpenChestLayer::StartOverTime() {
  if (!is_adButton) return;
  // Also reached after a video without a reward; stopping first keeps two countdowns from writing
  // the same text.
  StopRoutine(&OpenChestLayer::CountDownTime);
  StartRoutine(&OpenChestLayer::CountDownTime);
  Play("TimeFiveScale", kOfferLayer);
}

Routine OpenChestLayer::CountDownTime() {
  if (!is_adButton) co_return;
  const bool free = OwnsNoAds();
  // The 5 is on screen already, so the first second ends with 4 and the last with 0: five seconds
  // in all.
  for (int left = 4; left >= 0; left--) {
    co_await Seconds(1);
    CountDownText->SetText(free ? "" : std::to_string(left));
    if (left == 3) Play("TimeThreeShark", kOfferLayer);
  }
  // For owners of no-ads the offer doesn't run out, and the plain button is not brought in here.
  if (free) co_return;
  Play("TimeOver", kOfferLayer);
  // The end of the time doesn't withdraw the offer: is_adButton stays set, and the player now has
  // both buttons to choose from.
  getRewardButtonByAD->object->Show(true);
  getRewardButton->object->Show(true);
  ui::Replaces(*getRewardButton->object);
}

void OpenChestLayer::DoubleRewardButton() {
  if (!is_adButton) return;
  PlayClick();
  WatchAd(
      this, "TripleRewardButton", [this] { Triple(); },
      [this] {  // unless the time was over already
        if (!getRewardButton->object->IsOn()) StartOverTime();
      });
}

void OpenChestLayer::Triple() {
  if (!is_adButton) return;
  // Cleared before anything is paid, so a second call leaves at the top and the reward is paid
  // once.
  is_adButton = false;
  StopRoutine(&OpenChestLayer::CountDownTime);
  CountRaisedReward();
  const bool gold = chestType == ChestType::CHEST_GOlD;
  SdkHolder::LogEvent(SdkEventName::Ad_Button_Click,
                      {{EventText(SdkEventName::Ad_Button_Click), AdLabel()}});
  SdkHolder::LogEvent(gold ? SdkEventName::Ad_GetBoxTripleGold_Finish
                           : SdkEventName::Ad_GetBoxTripleDimond_Finish);
  // With 100 before and 150 now, once is 50. The first share is granted already, so 100 more are
  // paid; the total counts from 150 to 250 and the amount from x50 to x150.
  const int64_t once = rewardNumber - localNumber, total = rewardNumber;
  if (gold)
    Player().ChangeGold(2 * once, true, true);
  else
    Player().ChangeDiamond(2 * once, true, true);
  CountUp(
      0, 2 * once,
      [=, this](int64_t more) {
        goldDimondNumber->SetText(AmountText(total + more));
        goldText->SetText("x" + AmountText(once + more));
      },
      CoinSound());
  goldDimondsPartic->Play();

  getRewardButtonByAD->object->Show(false);
  getRewardButtonByAD->interactable = false;
  // From here on the plain button is the way out, whether or not the countdown had shown it.
  getRewardButton->object->Show(true);
  adImage->object->Show(false);
  betterRewardText->color = recoverText->color = ColorFrom("#4C4A4C");
  doubuleText->SetText("@Triple");
  doubuleText->object->Parent()->Show(true);
  Play("DoubleReward");
  StartRoutine(&OpenChestLayer::LiuguangDouleRewardIE);
}

// Light sweeps over the picture.
Routine OpenChestLayer::LiuguangDouleRewardIE() {
  co_await Seconds(0.5f);
  for (Image* part : {icon.get(), rewardIconBg.get()}) part->SetMaterial(liuguangDoubleReward);
  // About 25 steps of 16 ms move the light across in some 0.4 seconds.
  for (float place = 0.46f; place >= -0.5f; place -= 0.04f) {
    for (Image* part : {icon.get(), rewardIconBg.get()}) part->OwnMaterial().SetFloat("_X", place);
    co_await Seconds(0.016f);
  }
  DropSweep();
}

void OpenChestLayer::DropSweep() {
  for (Image* part : {icon.get(), rewardIconBg.get()}) part->SetMaterial(nullptr);
}

// ------------------------------------------------------------------------------------- the close
void OpenChestLayer::CloseThisLayer() {
  // A button and the background can both lead here; a second call during the fade would start it
  // again.
  if (!IsOpen() || isClosing_) return;
  isClosing_ = true;
  // The menu has to be back before the wall turns transparent. isClosing_ is set first so that a
  // Paint still under way doesn't hide it again.
  DrawMenu(true);
  PlayClick();
  Accept(false);
  getRewardButtonByAD->interactable = false;
  StopRoutine(&OpenChestLayer::CountDownTime);
  closing_ = FadeTo(BgButton->Get<CanvasGroup>(), 0, kCloseSeconds);
  closing_.Then(this, [this] {
    BgButton->object->Show(false);
    // Restored once the object is hidden, so the layer doesn't flash up.
    BgButton->Get<CanvasGroup>()->alpha = 1;
    isClosing_ = false;
    shimmer_.Stop();
    // CardIconShow gives the dissolve only to pictures with the default material, so the cells
    // must lose theirs for the next chest.
    for (const Ref<SceneObject>& cell : fourRewardList) DropDissolve(*cell);
    // Both the piece and the gems paid back belong to an equipment chest, whose flow
    // ChestControler carries on.
    if (chestType == ChestType::ROLE_EQ || isEquipBox)
      ChestControler::_instence->OpenEquipChestQuit();
  });
}
