/*
 * Draws a hero's card from his static row and his saved progress, and opens his page on a touch.
 * SetData stores the hero first, because ShowFragments, the red point and the touch all work from
 * roleType afterwards. The same class serves the wall and the large card on RoleDetails, which
 * also starts the rank-up animation here.
 */
#include "game/menus/RoleIcon.h"

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/UIDatamManager.h"
#include "game/menus/RoleControl.h"
#include "game/menus/RoleDetails.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleIcon, Component)

namespace {
RolesDataManage& Heroes() { return *RolesDataManage::_instance; }

// All four prices must be covered at once, whichever step comes next; the arrow on the hero's page
// checks only the price of that step.
bool CanRise(DataStruct::RoleType hero) {
  const RolesDataManage& heroes = Heroes();
  return heroes.IsRoleUnLock(hero) && heroes.IsEnoughDiamond(hero) && heroes.IsEnoughGold(hero) &&
         heroes.IsEnoughFragment(hero) && heroes.IsEnoughTacticalGuide(hero);
}
}  // namespace

void RoleIcon::SetData(DataStruct::RoleType hero) {
  roleType = hero;
  const RolesDataManage& heroes = Heroes();
  const auto& row = heroes.GetRoleStaticData(hero);
  const RolesDataSave* saved = heroes.GetRoleDataByType(hero);
  const bool owned = heroes.IsRoleUnLock(hero);
  // A hero without saved data counts as rank 0, and his level and fragments also read as 0.
  const int rank = saved ? saved->_role_rank : 0;
  // The top level alone is not the end: at rank 0 the hero still has a rank-up before him.
  const bool finished = owned && rank >= 1 && heroes.IsRoleMaxLevel(hero);

  roleIcon->sprite = UIDatamManager::_instance->GetRoleIcon(hero, 3);
  roleIcon->SetMaterial(owned ? nullptr : Load<Material>("ui/grey"));
  window->SetSprite(!owned      ? "ui/window/off"
                    : finished  ? "ui/window/rare"
                    : rank >= 1 ? "ui/window/epic"
                                : "ui/window/common");
  roleLevel->object->Parent()->Show(owned);
  roleLevel->SetText(std::to_string(saved ? saved->_role_level : 0));
  role_level_icon->SetSprite("ui/rarity/" + std::to_string(row.Rarity));
  // The arrow and the lock are optional in the template, hence the null checks here and below.
  if (arrow_tip) arrow_tip->Show(CanRise(hero) && !finished);
  if (lock_tip) {
    lock_tip->Show(!owned);
    unlock_level->SetText(std::to_string(row.Unlook_Level));
  }
  // The hero's page uses his saved data without a null check, so a card that is not owned must not
  // open it.
  Get<Button>()->interactable = owned;
  ShowFragments(owned);
  UpdataRoleRedPoint();
}

void RoleIcon::ShowFragments(bool owned) {
  const RolesDataManage& heroes = Heroes();
  const RolesDataSave* saved = heroes.GetRoleDataByType(roleType);
  const int have = saved ? saved->_role_fragment : 0,
            need = heroes.GetRoleStaticData(roleType).PieceNumber;
  const int rank = saved ? saved->_role_rank : 0;
  const bool full = owned && heroes.IsRoleMaxLevel(roleType), enough = have >= need;
  // The first match wins, so a finished hero is yellow even when he also has enough fragments. An
  // owned hero with 30 of 20 turns green; with 10 of 20 he is blue, or purple once he has a rank.
  const std::string kind = full && rank >= 1 ? "yellow"
                           : owned && enough ? "green"
                           : rank >= 1       ? "purple"
                                             : "blue";
  bar->SetSprite("ui/trough/" + kind);
  fill->SetSprite("ui/bar/" + kind);
  fill->object->Show(owned);
  // 30 of 40 fills 0.75, and a surplus stops at 1. A need of zero counts as full, which also
  // avoids the division.
  fill->fill =
      full || need <= 0 ? 1 : std::min(1.f, static_cast<float>(have) / static_cast<float>(need));
  const bool free = owned && need == 0;
  roleFragment->SetText(free ? ""
                        : full
                            ? (rank >= 1 ? "MAX" : "@Advanced")
                            : std::to_string(have) + "/" + (owned ? std::to_string(need) : "???"));
}

// Also called by itself when the hero's page closes, so it reads the unseen list afresh. Pieces of
// a hero still at level 0 do not count.
void RoleIcon::UpdataRoleRedPoint() {
  if (!red_point) return;
  const List<int> unseen = PlayerDataManage::_instance->NoSeeEq();
  const RolesDataSave* saved = Heroes().GetRoleDataByType(roleType);
  bool news = false;
  if (saved && saved->_role_level > 0)
    for (int piece : saved->_role_eq) news |= unseen.Contains(piece);
  red_point->Show(news);
}

void RoleIcon::Onclick() {
  // The page reads the hero from RoleControl while it opens, so this has to be set first.
  RoleControl::_instance->Now_Role_Type = roleType;
  RoleDetails::_instence->OpenRoleDetailsPlane();
}

void RoleIcon::AdvancedRoleIcon() {
  Material& light = roleIcon->OwnMaterial();
  light.look = "picture";
  // The material is fetched at every step and not kept, since SetData can set another one while
  // the light is still fading.
  const auto bleach = [this](float white) { roleIcon->OwnMaterial().SetFloat("_White", white); };
  // The portrait whitens for 0.4 s, is swapped while fully white so that the change is not seen,
  // and clears again by 0.8 s. Beside it, the rarity icon shrinks from 0.1 to 0.3 s and grows back
  // from 0.5 to 0.7 s.
  Sequence()
      .Append(CountTo(this, 0, 1, 0.4f, bleach))
      .Call([this] { roleIcon->sprite = UIDatamManager::_instance->GetRoleIcon(roleType, 3); })
      .Append(CountTo(this, 1, 0, 0.4f, bleach));
  Sequence()
      .Wait(0.1f)
      .Append(ScaleTo(role_level_icon->object, 0.f, 0.2f))
      .Wait(0.2f)
      .Append(ScaleTo(role_level_icon->object, 1.f, 0.2f).Ease(OutBack));
}
