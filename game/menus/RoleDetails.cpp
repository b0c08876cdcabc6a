/*
 * Fills and drives the page of one hero, whose type is read anew from RoleControl at each step, so
 * Now_Role_Type has to be set before the page opens. SetData writes the texts,
 * AdvancedLevelAnCenter redraws all that progress can change, and LevelLocation scrolls to the
 * present level. The two keys ask RolesDataManage for the step and get a Shortage back: None leads
 * to a redraw and an animation, anything else to a notice. A new level shows at once, a new rank
 * in timed steps with touches blocked.
 */
#include "game/menus/RoleDetails.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIDatamManager.h"
#include "game/heroes/ActorCloth.h"
#include "game/menus/RoleControl.h"
#include "game/menus/RoleEquip.h"
#include "game/menus/RoleIcon.h"
#include "game/menus/RoleLevelItem.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/stagemap/MapControl.h"

REGISTER(RoleDetails, UIBase)

using DataStruct::Role_UP_Type;
using DataStruct::RoleType;

namespace {
// Indexed by the hero's RoleType minus one, so the order must follow that enum: type 1 takes
// "gunner", type 3 "sniper". A new hero needs an entry here, or UpdataRoleModel reads past the
// end.
constexpr const char* kModels[] = {"gunner",   "medic", "sniper", "rocketeer", "shotgunner",
                                   "engineer", "cook",  "scout",  "hunter",    "signalman",
                                   "ninja",    "gamer", "frost",  "wizard"};
// LevelLocation reckons with this instead of measuring the rows, so it must agree with the height
// that one row of level_obj takes up in the list.
constexpr float kRowHeight = 114;

RolesDataManage& Heroes() { return *RolesDataManage::_instance; }
RoleType Hero() { return RoleControl::_instance->Now_Role_Type; }

// The list is cloned first, so that adding the skill does not lengthen the hero's static row on
// each call. A Skill_Eq of 0 or less means that he has none.
List<int> PiecesOf(const DataStruct::RolesStruct& row) {  // what he can wear; his skill comes last
  List<int> pieces = row._common_eq_list.Clone();
  if (row.Skill_Eq > 0) pieces.Add(row.Skill_Eq);
  return pieces;
}
// For display only: the number passes through a float, which holds whole numbers exactly only up
// to 16,777,216.
std::string Short(int64_t number) {
  return ToolControler::UnitConversion(static_cast<float>(number));
}
}  // namespace

void RoleDetails::Started() {
  // isOpen_ is read when this runs, not when it is registered. If the page has been closed in the
  // meantime, the list stays visible.
  SetActionBack([this] { behind->Show(!isOpen_); }, nullptr);  // the page covers it all
  for (const Ref<Button>& button : {up_button, upquality_button})
    ToolControler::AddTriggersListener(button->object, true, false, true);
  rotate_touch_area->drag.Add(
      this, [this](const Pointer& pointer) { model->object->Turn(kUp, -0.5f * pointer.delta.x); });
  // A closed page needs no new texts, since opening it calls SetData anyway.
  ReadTextConfig::languageChanged.Add(this, [this] {
    if (thisLayer->IsOn()) SetData();
  });
}

void RoleDetails::Update() {
  // Scaling by Time::delta keeps the speed the same at any frame rate. Closing the page leaves
  // turns_ as it was; the next opening clears it.
  if (turns_ && thisLayer->IsOn()) model->object->Turn(kUp, 36 * Time::delta);
}

void RoleDetails::OpenRoleDetailsPlane() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  turns_ = false;
  // Set before OpenLayer, because the callback given to SetActionBack in Started reads it to
  // decide whether to hide the list.
  isOpen_ = true;
  OpenLayer();
  SetData();
}

void RoleDetails::CloseRoleDetailsPlane() {
  // A second call on a closed page ends here, without another sound or another CloseLayer.
  if (!thisLayer->IsOn()) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  isOpen_ = false;
  behind->Show(true);
  CloseLayer();
  // Touching a piece on this page takes it off the unseen list, but the cards on the wall are not
  // told. Their red points are therefore read again here.
  for (const Ref<RoleIcon>& icon : RoleControl::_instance->roleicon_list)
    icon->UpdataRoleRedPoint();
}

// --------------------------------------------------------------------------------- what it shows
void RoleDetails::SetData() {
  name->SetText(UIDatamManager::GetRoleName(Hero()));
  description->SetText(
      GetText("RoleDescription", "RoleDescription" + std::to_string(static_cast<int>(Hero()))));
  AdvancedLevelAnCenter();
  LevelLocation(true);
}

// Runs on opening, on a change of language, after a level-up and in the middle of a rank-up. It
// does not scroll: each caller follows it with LevelLocation and chooses whether to jump or glide.
void RoleDetails::AdvancedLevelAnCenter() {
  card->SetData(Hero());
  RoleControl::_instance->SetData();
  ShowRows();
  ShowButtons();
  UpdataRoleBlood();
  UpdateEquip();
  UpdataRoleModel();
}

void RoleDetails::ShowRows() {
  const int count = Heroes().GetRoleStaticData(Hero()).Max_Level;
  // Rows are made once and kept for every hero. After a hero with 30 levels, one with 20 refills
  // the first 20 and hides the other 10.
  while (static_cast<int>(rows_.size()) < count)
    rows_.push_back(World::Instantiate(level_obj, level_obj->Parent())->Get<RoleLevelItem>());
  for (int i = 0; i < static_cast<int>(rows_.size()); i++) {
    rows_[i]->object->Show(i < count);
    if (i < count) rows_[i]->SetData(i + 1);
  }
}

void RoleDetails::ShowButtons() {
  const RolesDataManage& heroes = Heroes();
  const RoleType hero = Hero();
  const auto& row = heroes.GetRoleStaticData(hero);
  // LevelState names at most one next step, so never more than one key shows; with neither,
  // "finished" takes their place.
  const bool level = row.LevelState == Role_UP_Type::UP_Level,
             rank = row.LevelState == Role_UP_Type::UP_Quality;
  up_button->object->Show(level);
  upquality_button->object->Show(rank);
  finished->Show(!level && !rank);
  // Each step is checked against its own price: a level needs diamonds, gold and fragments, a rank
  // only tactical guides.
  arrow_Tip->Show((level && heroes.IsEnoughDiamond(hero) && heroes.IsEnoughGold(hero) &&
                   heroes.IsEnoughFragment(hero)) ||
                  (rank && heroes.IsEnoughTacticalGuide(hero)));
  if (level) ShowPrice(up_button);
  if (rank) ShowPrice(upquality_button);
}

void RoleDetails::ShowPrice(Button* button) const {
  const auto& row = Heroes().GetRoleStaticData(Hero());
  // The first price above zero wins, in the order diamonds, gold, guides. The icon below repeats
  // the same order and must stay in step with it: with 0 diamonds and 500 gold, both choose gold.
  // If all are zero, the price is hidden.
  const int64_t price = row.DiamondNumber > 0 ? row.DiamondNumber
                        : row.GoldNumber > 0  ? row.GoldNumber
                                              : row.TacticalGuide;
  button->object->Child("Price")->Show(price > 0);
  button->object->Child("Price/Number")->Get<Text>()->SetText(Short(price));
  button->object->Child("Price/Icon")
      ->Get<Image>()
      ->SetSprite(row.DiamondNumber > 0 ? "UI/公用/icon-dimond"
                  : row.GoldNumber > 0  ? "UI/公用/icon-gold"
                                        : "UI/公用/icon_战术指南");
}

// The row's own values; what the equipment adds stands behind them.
void RoleDetails::UpdataRoleBlood() {
  constexpr int kHealth = 1, kHealing = 11, kFromTheCook = 15;
  const RolesDataManage& heroes = Heroes();
  const auto& row = heroes.GetRoleStaticData(Hero());
  int moreHealth = 0, morePower = 0;
  // Percentages are added up, not multiplied. Two owned health pieces of 10 and 5 make moreHealth
  // 15, shown as [115%]; the number before the bracket stays the bare value of the row.
  for (int piece : PiecesOf(row)) {
    if (!heroes.IsRoleEqUnLock(piece)) continue;
    const List<int> gain = RolesDataManage::GetAddEqScale(piece, heroes.GetEqLevel(piece));
    // A list too short to hold a type and an amount is skipped. Healing is left out because it
    // raises neither number; every type other than health counts as power.
    if (gain.Count() < 2 || gain[0] == kHealing) continue;
    (gain[0] == kHealth ? moreHealth : morePower) += gain[1];
  }
  // The cook's skill piece helps whichever hero is shown, not just the cook. It adds a flat 15 at
  // any level of the piece.
  if (heroes.IsRoleEqUnLock(heroes.GetRoleStaticData(RoleType::Role_Cook).Skill_Eq))
    moreHealth += kFromTheCook;
  const auto write = [](Text* text, int64_t value, int more) {
    text->SetText(Short(value) +
                  (more > 0 ? fmt::format(" <color=#4FC837>[{}%]</color>", 100 + more) : ""));
  };
  write(health, row.HP, moreHealth);
  write(power, static_cast<int64_t>(RolesDataManage::AttackComputing(Hero(), row)), morePower);
}

void RoleDetails::UpdataRoleModel() {
  model->model = kModels[static_cast<int>(Hero()) - 1];
  ActorCloth::Instance().ChangeClothDontCombine(
      model->object, ActorCloth::PartsOf(Hero(), "Prefab/ChangeModelHD/"), model->object);
  // Every refresh faces the toy forward again, so a level-up also undoes a turn made by hand.
  model->object->SetLocalEuler({0, 180, 0});
}

// The places are fixed in the scene: those without a piece are hidden, and pieces beyond the last
// place are not shown.
void RoleDetails::UpdateEquip() {
  const List<int> pieces = PiecesOf(Heroes().GetRoleStaticData(Hero()));
  for (int i = 0; i < static_cast<int>(role_equips.size()); i++) {
    role_equips[i]->object->Show(i < pieces.Count());
    if (i < pieces.Count()) role_equips[i]->SetData(pieces[i]);
  }
}

// The present level stands in the middle of its list.
void RoleDetails::LevelLocation(bool atOnce) {
  const RolesDataSave& hero = *Heroes().GetRoleDataByType(Hero());
  const float view = levels->ViewportHeight(),
              all = static_cast<float>(Heroes().GetRoleStaticData(Hero()).Max_Level) * kRowHeight;
  // Part 1 is the top of the list and 0 the bottom. With a view of 570 and 20 levels, the list is
  // 2280 high; level 10 gives top = 9.5 * 114 - 285 = 798, and part = 1 - 798 / 1710, about 0.53.
  // The clamp keeps the first and last levels from scrolling past the ends, and a list no taller
  // than the view stays at 1, which also avoids dividing by zero.
  const float top = (static_cast<float>(hero._role_level) - 0.5f) * kRowHeight - view / 2;
  const float part = all > view ? 1 - std::clamp(top / (all - view), 0.f, 1.f) : 1;
  // Leftover momentum would carry the list away from its goal, and rows just made or hidden must
  // be laid out before a share of the whole height means anything.
  levels->StopMovement();
  Layout::ArrangeAll();
  if (atOnce)
    levels->SetPart(part);
  else
    CountTo(this, levels->Part(), part, 0.3f, [this](float to) { levels->SetPart(to); });
}

// ----------------------------------------------------------------------------------- next steps
void RoleDetails::UpRoleLevel() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  if (Heroes().GetRoleStaticData(Hero()).LevelState != Role_UP_Type::UP_Level) return;
  // Any shortage ends the step here, before the tasks are counted or anything is redrawn.
  if (const Shortage what = Heroes().RoleLevelUp(Hero()); what != Shortage::None)
    return GemInadequateAnimal(what);
  UIDatamManager::_instance->PlayRoleUp(Hero());
  TaskDataManage& tasks = *TaskDataManage::_instance;
  tasks.CompleteTask(DataStruct::TaskType::Role_Up_level, 1, 0, true);
  tasks.CompleteTask(DataStruct::TaskType::One_Role_Up_level, 1, static_cast<int>(Hero()), true);
  AdvancedLevelAnCenter();
  LevelLocation(false);
  // The level is read after the rise, so this is the row just reached. AdvancedLevelAnCenter has
  // to come first: it makes sure that the row exists and refreshes its is_Weapon, which picks the
  // clip below.
  RoleLevelItem& reached = *rows_[Heroes().GetRoleDataByType(Hero())->_role_level - 1];
  reached.StreamerAnimation();
  Play(reached.is_Weapon ? "changeWeapon1" : "levelup");
}

void RoleDetails::RoleUpQuality() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(131));
  if (Heroes().GetRoleStaticData(Hero()).LevelState != Role_UP_Type::UP_Quality) return;
  if (const Shortage what = Heroes().RoleRankUp(Hero()); what != Shortage::None)
    return GemInadequateAnimal(what);
  // The rank is already settled at this point; what follows only delays the showing of it.
  AdvancedAnEnter();
}

// Touches are blocked from the start to 0.8 s. The card swaps its portrait at 0.4 s under full
// white, the page reads anew at 0.6 s, and the card's light has faded by 0.8 s, when touches
// return.
void RoleDetails::AdvancedAnEnter() {
  MapControl::_instance->OpenNoTouch();
  card->AdvancedRoleIcon();
  CallLater(
      [this] {
        UIDatamManager::_instance->PlayRoleUp(Hero());
        advanced_effect->Play();
      },
      0.2f);
  CallLater(
      [this] {
        AdvancedLevelAnCenter();
        LevelLocation(true);
        Play("levelup");
      },
      0.6f);
  CallLater([] { MapControl::_instance->CloseNoTouch(); }, 0.8f);
}

void RoleDetails::Play(const char* clip) {
  // Looked up at each call; a model without an Animator just stands still.
  if (Animator* toy = model->Get<Animator>()) toy->Play(clip);
}

void RoleDetails::GemInadequateAnimal(Shortage what) {
  struct Notice {
    const char *text, *picture;
    int offer;
  };
  // Indexed by the value of Shortage, so the order must match that enum. Both callers filter out
  // None, hence the empty first entry; value 2 gives the gem text, the diamond icon and offer 9.
  const Notice notices[] = {{"", "", 0},
                            {"@GoldInadequate", "UI/公用/icon-gold", 1},
                            {"@GemInadequate", "UI/公用/icon-dimond", 9},
                            {"@FragmentInadequate", "UI/公用/未知角色碎片", 5},
                            {"@NoAvancedBook", "UI/公用/icon_战术指南", 6}};
  const Notice& notice = notices[static_cast<int>(what)];
  shortage->SetText(notice.text);
  shortage_icon->SetSprite(notice.picture);
  PlayerDataManage::_instance->TriggerActivityWindows(notice.offer, 10000);
  RiseAndSink(gemInadequate_plane, -17, 46);
}
