// Hero cards, one by one and then all together; equipment with its bonus, its skill and its level.
#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Icons.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/RoleEquip.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/OpenChestLayer.h"

using DataStruct::EqAddType;
using DataStruct::RoleType;

namespace {
// Width and height of a full fragment bar, and the time it takes to fill.
constexpr float kFullBar = 123, kBarHeight = 28, kBarSeconds = 0.5f;
constexpr float kFullBonus = 165.8f, kBonusHeight = 38;
const Color kPale = ColorFrom("#E8ECE0"), kReady = ColorFrom("#56D911"),
            kBonus = ColorFrom("#6CCF29");

// Chests of one colour have the ids 30x1 and 30x2.
constexpr std::pair<int, const char*> kWalls[] = {
    {3001, "#1B3974"}, {3011, "#AA7D0D"}, {3021, "#6D1260"}, {3031, "#872D0B"}};

// A hero's card has the colour of his rarity.
std::string RarityOf(RoleType hero) {
  constexpr const char* kKinds[] = {"common", "rare", "epic", "legend"};
  // The clamp keeps the index inside the four names: rarity 3 gives "epic", 0 would give "common"
  // and 7 "legend".
  return kKinds[std::clamp(Heroes().GetRoleStaticData(hero).Rarity, 1, 4) - 1];
}

void PutCard(const SceneObject& window, Image& portrait, RoleType hero) {
  window.Get<Image>()->SetSprite("ui/window/" + RarityOf(hero));
  portrait.sprite = UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Portrait);
}

const char* BonusIcon(int kind) {
  switch (static_cast<EqAddType>(kind)) {
    case EqAddType::TREATMENT_NUMBER:
      return "UI/公用/治疗量";
    case EqAddType::HP:
      return "UI/公用/属性_生命_通用";
    // Every kind other than healing and health shares the damage picture.
    default:
      return "UI/公用/属性_伤害_通用";
  }
}

}  // namespace

// ------------------------------------------------------------------------------------- the cards
void OpenChestLayer::OpenThisLayer(const std::vector<int>& _rewardId, int chestId) {
  Begin(ChestType::CHEST_PIECE);
  isEquipBox = false;
  chestid = chestId;
  chestIcon->SetSprite(icons::Chest(chestId));
  youGotText->SetText("@YouGot");
  describText->color = {0, 0, 0, 0};
  // The second id of a colour is met by chest + 1: 3012 takes the wall of 3011.
  for (const auto& [chest, wall] : kWalls)
    if (chestId == chest || chestId == chest + 1) Paint(ColorFrom(wall));
  _rewardIdList.clear();
  cardNumber.clear();
  // Several cards of one hero become one entry with a count, in the order of first appearance: 5,
  // 7, 5 gives the list 5, 7 and two cards for 5.
  for (int id : _rewardId)
    if (cardNumber[id]++ == 0) _rewardIdList.push_back(id);
  OnTap(&OpenChestLayer::OnCarBg);
  SetCarListLenth();
  BgButton->object->Show(true);
  Play("OpenChestBox");
  // The opening clip reveals the first card itself, so one counts as shown. The clip steps find
  // the current card at localOpenNumber - 1.
  localOpenNumber = 1;
}

void OpenChestLayer::SetCarListLenth() {
  for (const Ref<SceneObject>& cell : fourRewardList) cell->Show(false);
  const size_t count = _rewardIdList.size();  // few cards are shown big
  // Twelve heroes stand in 4 columns at scale 1, six in 3 columns at 1.3, three in 2 columns at
  // double size.
  cardScrollList->Get<GridLayout>()->columns = count > 9 ? 4 : count > 4 ? 3 : 2;
  cardScrollList->SetScale(count > 9 ? 1 : count > 4 ? 1.3f : 2);
  // Cells are kept from chest to chest and added when there are too few; CardIconShow switches on
  // as many as it needs.
  while (fourRewardList.size() < _rewardIdList.size()) {
    fourRewardList.push_back(World::Instantiate(cardUnitPrefab, cardScrollList));
    fourRewardList.back()->Show(false);
  }
}

void OpenChestLayer::OnCarBg() {
  // The number of cards shown is also the index of the next one. With three heroes the taps at 1
  // and 2 bring a card, and the tap at 3 opens the page with all of them.
  if (localOpenNumber < std::ssize(_rewardIdList)) {
    Accept(false);
    Play("CarBoxClick");
    FadeTo(describText, 0, 0.1f);
  } else {
    Play("OpenCard");
    // CardIconShow allows taps again when the last cell has started.
    Accept(false);
    StartRoutine(&OpenChestLayer::CardIconShow);
  }
  roleCardText->object->Show(false);
  // Raised after the choice above, so that the steps of the clip just started see the new card.
  localOpenNumber++;
}

OpenChestLayer::Card OpenChestLayer::CardAt(size_t index) const {
  const int id = _rewardIdList.at(index);
  const auto hero = static_cast<RoleType>(id);
  // Holds the level, the fragments held and the fragments needed, in this order. The chest is
  // granted already, so those held include its cards.
  const List<int> fragments = Heroes().GetNeedFragment(hero);
  return {hero,
          cardNumber.at(id),
          fragments[0],
          fragments[1],
          fragments[2],
          Heroes().IsRoleUnLock(hero),
          Heroes().GetRoleStaticData(hero).LevelState == DataStruct::Role_UP_Type::MAX_Level};
}

void OpenChestLayer::ShowCard() {
  const Card card = CardAt(localOpenNumber - 1);
  // The two highest rarities, epic and legend, get an extra sound.
  if (Heroes().GetRoleStaticData(card.hero).Rarity > 2) PlaySoundNamed("card_shines");
  roleCardText->SetText("X" + std::to_string(card.number));
  roleCardText->object->Show(true);
  nameText->SetText(UIDatamManager::GetRoleName(card.hero));
  PutCard(*headIcon->object->Parent(), *headIcon, card.hero);
  // What he had before the chest: 8 held with 3 from here means the count starts at 5.
  localNumber = card.held - card.number;
  goldDimondNumber->SetText(card.isOwned ? card.Count(localNumber) : "0");
  RectOf(*progress->object).SetSize({0, kBarHeight});
}

void OpenChestLayer::NumberChngeZeroCardBox() {
  // Also refreshes level, colours and words through ShowState, before the bar and the number are
  // emptied for the new card.
  RewardSoundOne();
  RectOf(*progress->object).SetSize({0, kBarHeight});
  goldDimondNumber->SetText("0");
  openBoxPartic->object->Show(true);
  openBoxPartic->Play();
}

std::string OpenChestLayer::Card::Count(int64_t now) const {
  // A hero not owned yet, or one with nothing more to reach, shows the bare number without a goal.
  return std::to_string(now) + (isOwned && needed > 0 ? "/" + std::to_string(needed) : "");
}

// A full bar tells that the next level waits, or that there is none.
void OpenChestLayer::ShowState(const Card& card) {
  const bool ready = card.IsReady(), full = card.isOwned && (ready || card.needed == 0);
  roleLevel->SetText(std::to_string(card.level));
  roleLevel->object->Parent()->Show(card.isOwned);
  bgProgress->sprite = !card.isOwned ? bgLock : ready ? bgGree : bgBlue;
  // The front bar appears just when it is to be full; otherwise the fill of bgProgress shows how
  // far the hero has come.
  progress->object->Show(full);
  progress->sprite = ready ? proGree : proBlue;
  describText->SetText(!card.isOwned ? "@Locked" : ready ? "@CanUp" : "@YourGrade");
  ColorTo(describText, ready ? kReady : kPale, 0.1f);
  // The shimmer loops without end, so the one of the previous card must stop here even if this
  // card has none.
  shimmer_.Stop();
  progress->SetMaterial(ready ? liuguangMa : nullptr);
  if (!ready) return;
  const auto sweep = [this](float place) { progress->OwnMaterial().SetFloat("_X", place); };
  shimmer_ = CountTo(this, 1, -1, 1.28f, sweep).Ease(Linear).Loop();
}

// Semitones: the row climbs the white keys to its last card, however many there are.
int OpenChestLayer::HeightOf(size_t card) const {
  constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 12, 14, 16};
  const size_t last = _rewardIdList.size() - 1;
  // Spreads the nine notes over the row: three cards take the notes 0, 4 and 8, which are 0, 7 and
  // 16 semitones. A single card is answered apart, as last would be a zero divisor.
  return last == 0 ? 0 : kScale[card * (std::size(kScale) - 1) / last];
}

// The rarer, the richer; the last one crowns the row.
void OpenChestLayer::RingFor(size_t card) const {
  PlaySoundNamed("card_" + RarityOf(CardAt(card).hero));
  // A chest with one hero has no row to crown, so it gets just the sound of its rarity.
  if (card > 0 && card + 1 == _rewardIdList.size()) PlaySoundNamed("card_last");
}

void OpenChestLayer::OpenCardNext(size_t index) {
  // The index comes from localOpenNumber - 1 and would wrap round to a huge value at 0; this
  // catches that too. The message counts cards from 1.
  if (index >= _rewardIdList.size())
    return Error("OpenChestLayer", "there is no card {} in this chest", index + 1);
  RingFor(index);
  const Card card = CardAt(index);
  localNumber = card.held - card.number;
  ShowState(card);
  const auto part = [&](int64_t held) {
    // Share of the goal that is reached, held between 0 and 1. Without a goal the bar is full,
    // which also avoids dividing by zero.
    return card.needed > 0
               ? std::clamp(static_cast<float>(held) / static_cast<float>(card.needed), 0.f, 1.f)
               : 1;
  };
  WidthTo(progress->object, part(card.held) * kFullBar, kBarSeconds);
  // With 5 fragments before, 8 now and 10 needed, the fill starts at 0.5 and runs to 0.8. A locked
  // hero, or one ready to rise, has a full background at once, and for the latter the front bar
  // grows over it.
  bgProgress->fill = card.isOwned && !card.IsReady() ? part(localNumber) : 1;
  if (card.isOwned) FillTo(bgProgress, card.IsReady() ? 1 : part(card.held), kBarSeconds);
  CountUp(
      localNumber, card.held,
      [this, card](int64_t now) { goldDimondNumber->SetText(card.Count(now)); },
      EffectSoundType::计数_卡片);
  // Celebrates only if this chest crossed the goal: 8 to 11 of 10 does, 11 to 13 doesn't. It waits
  // for the number to arrive.
  if (card.IsReady() && localNumber < card.needed) counting_.Then(this, [this] { Cheer(); });
}

// The next level has just become possible.
void OpenChestLayer::Cheer() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::士兵升级);
  cheers->Play();
  Punch(describText->object, vec3(0, 16, 0), 0.5f, 3);
}

Routine OpenChestLayer::CardIconShow() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::开箱物品飘出汇总);
  cardRewardNode->Show(true);
  const size_t count = _rewardIdList.size();
  // All cells get scale 0 and the dissolve material before they are switched on, so none is seen
  // with the picture of an earlier chest.
  for (size_t i = 0; i < count; i++) {
    SceneObject& cell = *fourRewardList[i];
    cell.SetScale(0);
    for (SceneObject* part : std::initializer_list<SceneObject*>{&cell, cell.Child(0)})
      if (Image& picture = *part->Get<Image>(); picture.HasDefaultMaterial())
        picture.SetMaterial(cardMeterail);
    cell.Show(true);
  }
  co_await Seconds(0.5f);
  for (size_t i = 0; i < count; i++) {
    SceneObject& cell = *fourRewardList[i];
    const Card card = CardAt(i);
    const float place = static_cast<float>(i);
    PutCard(cell, *cell.Child(0)->Get<Image>(), card.hero);
    cell.Child(1)->Get<Text>()->SetText("X" + std::to_string(card.number));
    // Later cells start larger and settle more slowly: the first shrinks from 1.2 in 0.1 seconds,
    // the sixth from 1.7 in 0.35.
    cell.SetScale(1.2f + 0.1f * place);
    ScaleTo(&cell, 1, 0.1f + 0.05f * place);
    // Runs beside this loop and is not waited for, so the cells dissolve in overlapping, 0.04
    // seconds apart.
    StartRoutine(&OpenChestLayer::cardValue, Ref<Image>(cell.Get<Image>()));
    co_await Seconds(0.04f);
  }
  // From now on a tap closes the layer; before this the background still held the step to the next
  // card.
  OnTap(&OpenChestLayer::CloseThisLayer);
  Accept(true);
}

// The card's picture comes out of the light.
Routine OpenChestLayer::cardValue(Ref<Image> picture) {
  // About 49 steps of 16 ms, some 0.8 seconds.
  for (float value = 0.98f; value > 0; value -= 0.02f) {
    picture->OwnMaterial().SetFloat("_Value", value);
    co_await Seconds(0.016f);
  }
  // The loop ends before it has set 0, so the last value is written here.
  picture->OwnMaterial().SetFloat("_Value", 0);
}

void OpenChestLayer::DropDissolve(const SceneObject& cell) {
  cell.Get<Image>()->SetMaterial(nullptr);
  cell.Child(0)->Get<Image>()->SetMaterial(nullptr);
}

// ------------------------------------------------------------------------------------- equipment
bool OpenChestLayer::IsSkill() const { return ReadRolesData::_instance->GetIsSkillEq(equpId); }

void OpenChestLayer::ShowEquipment(int id) {
  equpId = id;
  equipLevel = Heroes().GetEqLevel(id);
  const std::string key = std::to_string(id);
  const List<int> bonus = RolesDataManage::GetAddEqScale(id, equipLevel);
  // Replaces the sum that OpenthisLayer put there: from now on it is the bonus in percent, which
  // NumberChange and FillLevelUpPage read. The first entry of the list is the kind of bonus.
  rewardNumber = bonus[1];
  goldDimondNumber->SetText("+0%");
  goldDimondIma->SetSprite(BonusIcon(bonus[0]));
  nameText->SetText(GetText("装备名", "装备" + key + "名称"));
  std::string words = GetText("装备描述", "装备" + key + "描述");
  // Keeps the words before the first colon, narrow or wide: "Attack: +5%" becomes "Attack".
  // Without a colon the text stays whole.
  for (const char* colon : {":", "："}) words = words.substr(0, words.find(colon));
  describText->SetText(words);
  describText->color = kBonus;
  equipDes->SetText(GetText("技能描述", "技能" + key + "描述"));
  equipDes->lineSpacing = SpeaksChinese() ? 1.2f : 1.1f;
  Paint(ColorFrom("#872D0B"));
  rewardIconBg->SetSprite("ui/window/legend");
  chestIcon->SetSprite(icons::Chest(4001));
  if (IsSkill()) equipImage->sprite = UIDatamManager::_instance->GetSkillEqIcon(id);
  // The piece is granted already, so a level above 1 means that he had it before and it has risen
  // now.
  const bool raised = equipLevel > 1;
  if (raised) FillLevelUpPage();
  // A skill goes to its own page first, and from there to the level-up page if it has risen. A
  // plain piece goes straight to the level-up page, or closes if it is new.
  OnTap(IsSkill() ? &OpenChestLayer::OnEquipBg
        : raised  ? &OpenChestLayer::OnEquipBgByNewLevelUp
                  : &OpenChestLayer::CloseThisLayer);
  Play(raised ? "OpenEquipLevelUp" : "OpenChestBox");
}

void OpenChestLayer::FillLevelUpPage() {
  const std::string picture = icons::Gear(equpId);
  equipLevelUpImage->Show(true);
  // Shows the level before the rise until the clip calls SetEquipLevelText. This and the old bonus
  // below need a level of at least 2, which the caller has checked.
  equipLevelUpText->SetText("Lv" + std::to_string(equipLevel - 1));
  upLayerRoleIcon->sprite =
      UIDatamManager::_instance->GetRoleIcon(Wearer(), UIDatamManager::Portrait);
  upLayerLevelText->SetText("LV " + std::to_string(equipLevel));
  upLayerEquipImage->SetSprite(picture);
  upLayerEquipImageAnim->SetSprite(picture);
  upLayerEquipAddImage->SetSprite(BonusIcon(RolesDataManage::GetAddEqScale(equpId, equipLevel)[0]));
  // The old and the new bonus are the two ends of the count in NewEquipEvent.
  upLayerAddTextOrige = RolesDataManage::GetAddEqScale(equpId, equipLevel - 1)[1];
  upLayerAddTextNow = static_cast<int>(rewardNumber);
  ShowBonus(upLayerAddTextOrige);
  upLayerLevelUpText->SetText("@LevelUp");
  upLayerEquipName->SetText(GetText("装备名", "装备" + std::to_string(equpId) + "名称"));
  upLayerComfirmText->SetText("@comfirm");
}

RoleType OpenChestLayer::Wearer() const {
  return ReadRoleEqData::_instance->GetDataByID(equpId).Role_Type;
}

void OpenChestLayer::ShowBonus(int64_t percent) {
  upLayerEquipAddText->SetText("+" + std::to_string(percent) + "%");
  const float part = static_cast<float>(percent) / 100;
  RectOf(*upLayerEquipAddProgress->object)
      .SetSize({std::min(part, 1.f) * kFullBonus, kBonusHeight});
}

void OpenChestLayer::SetEquipLevelText() {
  equipLevelUpText->SetText("Lv" + std::to_string(equipLevel));
  equipLevelUpPartic->Play();
}

void OpenChestLayer::OnEquipBg() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::获得技能装备);
  equipNode->Show(true);
  Play("OpenEquip");
  equipLevel = Heroes().GetEqLevel(equpId);
  // A first piece has no rise to show, so the skill page is its last.
  OnTap(equipLevel < 2 ? &OpenChestLayer::CloseThisLayer : &OpenChestLayer::OnEquipBgByNewLevelUp);
}

void OpenChestLayer::OnEquipBgByNewLevelUp() {
  const bool skill = IsSkill();
  // The page has two faces on the same place: picture and bonus bar for plain pieces, skill icon
  // and gain in words for skills.
  for (const Ref<Image>& part : {upLayerEquipImage, upLayerEquipImageAnim})
    part->object->Show(!skill);
  for (const Ref<Image>& part : {upLayerEquipSkillIcon, upLayerEquipSkillIconAnim})
    part->object->Show(skill);
  upLayerEquipAddObj->Show(!skill);
  upLayerEquipSkillAddObj->object->Show(skill);
  if (skill) {
    upLayerEquipSkillIcon->sprite = upLayerEquipSkillIconAnim->sprite =
        UIDatamManager::_instance->GetSkillEqIcon(equpId);
    upLayerEquipSkillAddObj->SetText("@RoleEqSKill");
    // Starts the gain at zero, from where NewEquipEvent counts up. If the level brings none, the
    // heading set above stays.
    if (const auto gain = GainOfLevel()) ShowGain({gain->_type, 0});
    upLayerEquipName->SetText("@RoleEqSKill");
  }
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挖掘掉落3);
  OnTap(&OpenChestLayer::CloseThisLayer);
  // Taps come back through NewEquipEvent, when its count is done.
  Accept(false);
  Play("OpenEuipLevelUpNew");
  // The hero moves on an Animator layer of his own, so this clip doesn't replace the one just
  // started.
  Play("Role", 1);
}

std::optional<EqSkillData> OpenChestLayer::GainOfLevel() const {
  const std::vector<EqSkillData> gains = RolesDataManage::GetEqSkillByLevel(Wearer(), equipLevel);
  // A level may list several gains; the page has room for the first.
  return gains.empty() ? std::nullopt : std::optional(gains[0]);
}

void OpenChestLayer::ShowGain(EqSkillData gain) {
  upLayerEquipSkillAddObj->SetText(RoleEquip::GetSkillStr(Wearer(), gain._type) + "  " +
                                   RoleEquip::GetSkillNumberStr(Wearer(), gain));
}

void OpenChestLayer::NewEquipEvent() {
  if (!IsSkill()) {
    CountUp(upLayerAddTextOrige, upLayerAddTextNow, [this](int64_t now) { ShowBonus(now); });
    // The confirm button can close the layer during the count; taps must then stay off.
    counting_.Then(this, [this] { Accept(!isClosing_); });
    return;
  }
  const std::optional<EqSkillData> gain = GainOfLevel();
  // There is nothing to count, so the page may be left at once.
  if (!gain) return Accept(true);
  counting_.Stop();
  counting_ = CountTo(this, 0, gain->_number, kBarSeconds, [this, kind = gain->_type](float now) {
    ShowGain({kind, now});
  });
  counting_.Then(this, [this, gain] {
    // Writes the exact number from the table after the float steps of the count.
    ShowGain(*gain);
    Accept(!isClosing_);
  });
}
