/*
 * Draws a hero's tile with portrait, level, fragments, lock and hints, and opens his page when
 * pressed. SetData is the way in: it copies the hero's numbers, derives the flags for unlocked,
 * payable, at top level and enough fragments, and only then calls the painters, which read those
 * flags. Update keeps the streamer running while SetData has it switched on. A rank-up runs two
 * routines side by side, one fading the old portrait into the new and one replaying the quality
 * icon; while the portrait fades, SetData leaves it alone.
 */
#include "game/menus/heroes/RoleIcon.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/platform/Log.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/heroes/HeroScreens.h"
#include "game/menus/heroes/RoleChooseStruct.h"
#include "game/menus/heroes/RoleIntroduction.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/Reward.h"

REGISTER(RoleIcon, Component)

using namespace hero_screens;

namespace {
constexpr float kShineGain = 0.025f;  // a frame
constexpr const char* kFragmentIcon = "\uF431";

// White 0 and solid 1 is the portrait's ordinary look, to which both users of this function
// return.
void Light(Image& portrait, float white, float solid) {
  portrait.OwnMaterial().SetFloat("_White", white);
  portrait.OwnMaterial().SetFloat("_Translucent", solid);
}
}  // namespace

void RoleIcon::Started() {
  ToolControler::AddButtonScaleAndLiget(Get<Button>(), ButtonDown::None, 1.05f, 1);
}

// Counted in frames, not seconds. The step is a tenth of difference, squared, so it starts tiny
// and grows; from 1 it takes about 99 frames to pass -1, and the next frame starts over.
void RoleIcon::Update() {
  if (!is_StreamerAnimation) return;
  if (temp <= -1) {
    temp = 1;
    difference = 0;
  }
  difference += kShineGain;
  temp -= (difference / 10) * (difference / 10);
  streamer_effect->OwnMaterial().SetFloat("_X", temp);
}

void RoleIcon::Disabled() {  // a rank-up may be cut short
  // Once the object is gone its pictures must not be touched. Otherwise both are hidden here,
  // since the routines that show them hide them only at their end.
  if (object->IsGone()) return;
  roleIcon_Advanced->object->Show(false);
  upquality_effect->Show(false);
}

void RoleIcon::Onclick() {
  if (RoleControl::_instance->is_RoleDetailsPlane) return;  // a second finger must not change him
  // The hero is chosen before the page is opened, so that the page opens on him.
  RoleControl::_instance->Now_Role_Type = roleType;
  RoleControl::_instance->OpenRoleDetailsPlane();
}

void RoleIcon::OpenRoleIntroduction() { RoleIntroduction::_instance->OpenIntroductionPlane(); }

// --------------------------------------------------------------------------------- what it shows
void RoleIcon::SetData(const RoleStruct& hero) {
  roleType = hero.role_type;
  _role_rank = hero.role_rank;
  _role_quality = hero.role_quality;
  Role_Unlock = Heroes().IsRoleUnLock(roleType);
  // Both flags below need an unlocked hero, so a locked one never shows the streamer or the arrow,
  // nor counts as at his top level.
  Role_CanUp = Role_Unlock && CanPayNextStep(roleType);
  Role_Max = Role_Unlock && Heroes().IsRoleMaxLevel(roleType);
  // Also true when nothing is needed, since any stock covers a need of 0; UpdateRoleState then
  // shows the bar as satisfied.
  Role_Fragment = hero.role_fragment_Have >= hero.role_fragment_Need;
  // Heroes().test lets a locked hero be pressed as well.
  Get<Button>()->interactable = Role_Unlock || Heroes().test;

  is_StreamerAnimation = Role_CanUp && !IsFinished();
  streamer_effect->object->Show(is_StreamerAnimation);
  // The arrow, the red point and the lock tip may be absent from a tile and are checked before
  // use; the other parts must be set.
  if (arrow_tip) arrow_tip->Show(is_StreamerAnimation);
  roleLevel->object->Parent()->Show(Role_Unlock);
  roleLevel->SetText(std::to_string(hero.role_level));
  UpdataRoleRedPoint();
  UpdateLockTip(hero.unlock_level);
  UpdateRoleIcon();
  UpdateRoleState();
  UpdateProgress(hero);
  ShowRoleQuality(*role_level_icon, _role_quality);
}

// Lit when an unlocked hero has at least one piece that is owned and not yet looked at.
void RoleIcon::UpdataRoleRedPoint() {
  if (!red_point) return;
  const auto isNew = [](int piece) {
    return Heroes().IsRoleEqUnLock(piece) && Player().NoSeeEq().Contains(piece);
  };
  red_point->Show(Role_Unlock &&
                  std::ranges::any_of(EquipmentOf(Heroes().GetRoleStaticData(roleType)), isNew));
}

// How much of his level has to be done: his gift lies on its bar.
int RoleIcon::PlaceIn(int level) const {
  const auto& gifts = ReadUserData::_instance->GetDataByLevel(level)._reward_list;
  const auto his = std::ranges::find_if(gifts, [this](const DataStruct::UserRewardData& gift) {
    const Reward reward = FromLevel(gift._data);
    // The kind is compared too, because an id alone could belong to a reward of another kind.
    return reward.kind == RewardKind::Hero && reward.id == static_cast<int>(roleType);
  });
  // Gives 0 when that level has no gift of this hero.
  return his == gifts.end() ? 0 : his->_exp_pro;
}

void RoleIcon::UpdateLockTip(int level) {
  if (!lock_tip) return;
  lock_tip->Show(!Role_Unlock);
  if (Role_Unlock) return;
  // Level 5 shows the star, the number and the text; level 1 or lower shows the first victory
  // instead.
  const bool comesByLevel = level > 1;  // who does not comes with the first victory
  for (const char* part : {"Star", "等级", "文本提示"}) lock_tip->Child(part)->Show(comesByLevel);
  lock_tip->Child("FirstVictory")->Show(!comesByLevel);
  lock_tip->Child("等级")->Get<Text>()->SetText(std::to_string(level));
  lock_tip->Child("文本提示")->Get<Text>()->SetText(GetTextWith("LevelNeeded", {PlaceIn(level)}));
}

// There are two portraits to a hero, one for rank 0 and one for every rank above. If the picture
// cannot be loaded, the error is logged and the present one stays.
const Sprite* RoleIcon::Portrait(int rank) const {
  const Sprite* portrait =
      Load<Sprite>("UI/RoleIcon/3/" +
                   UIDatamManager::PortraitName(roleType, DataStruct::RoleType::Role_Engineer) +
                   (rank <= 0 ? "初级" : "进阶"));
  if (!portrait) Error("RoleIcon", "头像信息读取失败");
  return portrait ? portrait : roleIcon->sprite;
}

void RoleIcon::UpdateRoleIcon() {
  // New data arriving in the middle of the fade would otherwise put the portrait back to its plain
  // look at once.
  if (IsRoutineRunning(&RoleIcon::AdvancedRoleIcon_An)) return;  // it ends with the right one
  roleIcon->sprite = Portrait(_role_rank);
  roleIcon->SetMaterial(roleIcon_material);
  roleIcon->OwnMaterial().SetFloat("_BlackOrWhite", Role_Unlock ? 0 : 1);
  Light(*roleIcon, 0, 1);
}

// The window tells the rank; trough and bar turn green once the fragments are enough.
void RoleIcon::UpdateRoleState() {
  const auto paint = [this](const Sprite* window, const Sprite* trough, const Sprite* bar) {
    roleState_Up->sprite = window;
    roleState_Down->sprite = trough;
    upgradeProgress->sprite = bar;
  };
  // The order decides: a lock hides everything else, and a finished hero shows the top look
  // whatever fragments he has.
  if (!Role_Unlock)
    paint(Locked_Up, Locked_Down, nullptr);
  else if (IsFinished())
    paint(Max_Up, Max_Down, Max_Progress);
  else if (Role_Fragment)
    paint(_role_rank <= 0 ? Unadvanced_Up : Advanced_Up, Satisfy_Down, Satisfy_Progress);
  else if (_role_rank <= 0)
    paint(Unadvanced_Up, Unadvanced_Down, Unadvanced_Progress);
  else
    paint(Advanced_Up, Advanced_Down, Advanced_Progress);
}

void RoleIcon::UpdateProgress(const RoleStruct& hero) {
  const int have = hero.role_fragment_Have, need = hero.role_fragment_Need;
  upgradeProgress->object->Show(Role_Unlock);
  // The division is reached only with fewer fragments than needed, so the need cannot be 0 there:
  // 3 of 12 fill a quarter.
  upgradeProgress->fill =
      Role_Fragment || IsFinished() ? 1 : static_cast<float>(have) / static_cast<float>(need);
  // At the top level the text offers the rank while the hero is still at rank 0, and Max
  // afterwards. The last case covers locked heroes and those who need no fragments but cannot pay
  // yet; it shows just the stock.
  if (Role_Max)
    roleFragment->SetText(_role_rank <= 0 ? "@Advanced" : "Max");
  else if (Role_Unlock && need > 0)
    roleFragment->SetText(fmt::format("{}/{}", have, need));
  else if (Role_Unlock && Role_CanUp)  // this level costs gold alone
    roleFragment->SetText("@LevelUp");
  else
    roleFragment->SetText(fmt::format("{} {}", kFragmentIcon, have));
}

// ------------------------------------------------------------------------------------ a rank-up
void RoleIcon::AdvancedRoleIcon() {
  StopRoutine(&RoleIcon::AdvancedRoleIcon_An);
  StartRoutine(&RoleIcon::AdvancedRoleIcon_An);
}

// The old portrait bleaches and fades; the new one comes in white and takes on its colours.
Routine RoleIcon::AdvancedRoleIcon_An() {
  const float step = Time::kFrame * 2.2f;
  float oldWhite = 0, oldSolid = 1, newWhite = 1, newSolid = 0;
  // Rank 1 is asked for outright, because _role_rank still holds the old rank until SetData runs
  // again.
  roleIcon_Advanced->sprite = Portrait(1);
  while (newWhite >= 0) {
    Light(*roleIcon, oldWhite, oldSolid);
    Light(*roleIcon_Advanced, newWhite, newSolid);
    co_await Seconds(0.016f);
    oldWhite = std::min(oldWhite + step, 1.f);
    // The stages overlap: the old portrait fades only once it is nearly white, and the new one
    // stays hidden until the old has dropped below 0.8.
    if (oldWhite > 0.9f) oldSolid = std::max(oldSolid - step, 0.f);
    if (oldSolid >= 0.8f) continue;
    roleIcon_Advanced->object->Show(true);
    newWhite -= step;
    // Twice as fast up to 0.8, so the new portrait is fully solid while still about 0.4 white, and
    // its colours come in on a solid picture.
    newSolid = std::min(newSolid + (newSolid < 0.8f ? 2 * step : step), 1.f);
  }
  // The main image takes over the new portrait before the helper is hidden, so no frame shows the
  // old one again.
  roleIcon->sprite = roleIcon_Advanced->sprite;
  roleIcon_Advanced->object->Show(false);
  Light(*roleIcon, 0, 1);
}

Routine RoleIcon::UpQualityRoleIcon_An() {
  co_await Seconds(0.1f);
  Sequence()
      .Append(ScaleTo(role_level_icon->object, 0.f, 0.2f))
      .Wait(0.2f)
      .Append(ScaleTo(role_level_icon->object, 1.f, 0.2f));
  co_await Seconds(0.5f);
  upquality_effect->Show(true);
  co_await Seconds(0.3f);
  upquality_effect->Show(false);
}
