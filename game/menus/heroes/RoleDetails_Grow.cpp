// A hero's next step, a level or a rank, and how the page celebrates it.
#include "engine/animation/Animator.h"
#include "engine/render/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/ui/Refusal.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/HeroScreens.h"
#include "game/menus/heroes/RoleDetails.h"
#include "game/menus/heroes/RoleIcon.h"
#include "game/menus/heroes/RoleLevelItem.h"
#include "game/menus/heroes/RoleModelControl.h"
#include "game/menus/heroes/RoleModelRotate.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/MapControl.h"

using DataStruct::Role_UP_Type;
using namespace hero_screens;

void RoleDetails::PlayRoleUp(DataStruct::RoleType hero) {
  UIDatamManager::_instance->PlayRoleUp(hero);
}

// -------------------------------------------------------------------------------------- a level
void RoleDetails::UpRoleLevel() {
  // The click sounds on every press, even when the next step is not a level and nothing else
  // happens.
  PlayClick();
  if (Row().LevelState != Role_UP_Type::UP_Level) return;
  // On a shortage the page stays as it was and only the notice appears. After None the step is
  // taken, and Row() read below already gives the new level.
  if (const Shortage what = Heroes().RoleLevelUp(Hero()); what != Shortage::None)
    return GemInadequateAnimal(what);
  PlayRoleUp(Hero());
  // The rows come before Rejoice, which reads next_up_isweapon: they are what tells whether the
  // level just reached brings a weapon.
  ShowLevelReached(Row().Level);
  RoleControl::_instance->SetData();
  UpdataValues();
  LevelLocation(Row().Level, false);
  Rejoice();
}

// Refreshes only the rows a step can change, from one below the new level to two above, never past
// the hero's top. Reaching 5 redraws 4 to 7, or 4 to 6 when Max_Level is 6. The row of the new
// level also plays its clip and its streamer.
void RoleDetails::ShowLevelReached(int level) {
  for (const Ref<RoleLevelItem>& row : level_list) {
    if (row->level >= level - 1 && row->level <= std::min(level + 2, Row().Max_Level))
      row->SetData(false);
    if (row->level != level) continue;
    row->Get<Animator>()->Play("rolelevel_up");
    row->StartRoutine(&RoleLevelItem::StreamerAnimation);
  }
}

// A change of weapon is never cut short, however fast the levels come.
void RoleDetails::Rejoice() {
  level_effect->Play();
  roledetails_plane->Get<Animator>()->Play("Grow");
  if (next_up_isweapon) {
    // The toy is left alone here, even if this level brings yet another weapon; CloseUpWeapon
    // compares shownWeapon_ with the row and catches up.
    if (is_up_weapon) return;
    is_up_weapon = true;
    UpdataRoleModel();
    temp_rolemodel->PlayAnimal(RoleModelControl::ChangeWeapon);
    // The length is read from the toy after UpdataRoleModel, so it belongs to the model that is
    // playing the change.
    CallLater(&RoleDetails::CloseUpWeapon, temp_rolemodel->_cahngeweapon_length);
  } else if (!is_up_weapon) {
    temp_rolemodel->PlayAnimal(RoleModelControl::LevelUp);
  }
  RoleModelRotate::_instance->InitRoleRotateValue();
}

void RoleDetails::CloseUpWeapon() {
  is_up_weapon = false;
  if (shownWeapon_ != Row().Weapon_Level) UpdataRoleModel();  // another one came meanwhile
}

// --------------------------------------------------------------------------------------- a rank
void RoleDetails::RoleUpQuality() {
  PlayClick();
  if (Row().LevelState != Role_UP_Type::UP_Quality) return;
  if (const Shortage what = Heroes().RoleRankUp(Hero()); what != Shortage::None)
    return GemInadequateAnimal(what);
  upquality_button->interactable = false;
  // With the call cancelled nobody else would clear is_up_weapon, and Rejoice would skip each
  // later change of weapon. So the flag is cleared by hand on the next line.
  CancelCalls(&RoleDetails::CloseUpWeapon);  // it would show the new rank too early
  is_up_weapon = false;
  StopRoutine(&RoleDetails::AdvancedAnEnter);
  StartRoutine(&RoleDetails::AdvancedAnEnter);
  role_icon->StartRoutine(&RoleIcon::UpQualityRoleIcon_An);
}

// Blocks touches, lets the icon start, and after 0.2 s plays sound, effect and the list's clip;
// 0.6 s later EndAdvance closes the step, 0.8 s in all. Whatever is blocked here or in
// RoleUpQuality is released in EndAdvance.
Routine RoleDetails::AdvancedAnEnter() {
  MapControl::_instance->OpenNoTouch();
  arrow_Tip->Show(false);
  role_icon->AdvancedRoleIcon();
  co_await Seconds(0.2f);
  PlayRoleUp(Hero());
  PlaySoundNamed("new_rank");
  advanced_effect->Play();
  temp_rolemodel->PlayAnimal(RoleModelControl::LevelUp);
  roledetails_level_parent->Parent()->Get<Animator>()->Play("Advanced_LevelPlane");
  co_await Seconds(0.6f);
  EndAdvance();
}

void RoleDetails::EndAdvance() {
  AdvancedLevelAnCenter();  // unless the list's clip has called for it
  MapControl::_instance->CloseNoTouch();
  upquality_button->interactable = true;
}

// Can be called twice for one rank-up, by the list's clip and by EndAdvance. The comparison with
// shownRank_ lets only the first call refill the page, and a closed page is not touched.
void RoleDetails::AdvancedLevelAnCenter() {
  if (!RoleControl::_instance->is_RoleDetailsPlane || shownRank_ == Row().Rank) return;
  FillRows(false);
  RoleControl::_instance->SetData();
  UpdataValues();
  UpdataRoleModel();
  LevelLocation(1, false);
  roledetails_plane->Get<Animator>()->Play("Grow");
  RoleModelRotate::_instance->InitRoleRotateValue();
}

// ------------------------------------------------------------------------------------ a refusal
void RoleDetails::GemInadequateAnimal(Shortage what) {
  struct Notice {
    Shortage what;
    const char* text;
    occasion::Kind offer;
  };
  constexpr Notice kNotices[] = {
      {Shortage::Gold, "@GoldInadequate", occasion::GoldShort},
      {Shortage::Diamond, "@GemInadequate", occasion::GemsShort},
      {Shortage::Fragment, "@FragmentInadequate", occasion::FragmentsShort},
      {Shortage::TacticalGuide, "@NoAvancedBook", occasion::RulebooksShort}};
  // The result is used unchecked, so each shortage passed in needs an entry in kNotices. Both
  // callers here have already ruled out None.
  const Notice& notice = *std::ranges::find(kNotices, what, &Notice::what);
  SceneObject* bubble = gemInadequate_plane->Child("图标");
  Text& text = *bubble->Child("文本")->Get<Text>();
  text.fontSize = ByLanguage({{Japanese, 30}}, 40);
  text.SetText(notice.text);
  ShowRefusal(bubble, -17, 46);
  Player().TriggerActivityWindows(notice.offer, occasion::kNoItem);
}
