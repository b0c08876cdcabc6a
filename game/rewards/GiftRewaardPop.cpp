#include "game/rewards/GiftRewaardPop.h"

#include <algorithm>
#include <set>

#include "engine/platform/Log.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rect.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/LayerControler.h"
#include "game/rewards/ExpParticControler.h"
#include "game/rewards/GetNewRole.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/Reward.h"

REGISTER(GiftRewaardPop, UIBase)

using DataStruct::GiftType;

namespace {
constexpr size_t kColumns = 4, kRowsInSight = 4;
constexpr float kFrameHeight = 298, kGapsHeight = 36, kRowHeight = 156;
}  // namespace

void GiftRewaardPop::Started() {
  const auto cells = grid->object->AllBelow<GiftPackageUnit>(true);
  giftPacageUnitList.assign(cells.begin(), cells.end());
  SetActionBack([this] { StartRoutine(&GiftRewaardPop::StartShowAnimIe); }, [this] { HasGone(); });
  GetNewRole::_instence->closed.Add(this, &GiftRewaardPop::OpenAfterHero);
}

void GiftRewaardPop::OpenThisLayer(const DataStruct::GiftGoods& goods, bool shopGift, int type) {
  is_shopGift = shopGift;
  rewardType = type;
  SetData(goods);
  std::set<int> heroes;  // in their order
  for (const auto& [kind, good] : goods)
    if (const Reward one = FromGift(kind, good); one.kind == RewardKind::Hero)
      heroes.insert(one.id);
  waitsForHero_ = true;
  for (const int hero : heroes)
    GetNewRole::_instence->ShowThisLayer(static_cast<DataStruct::RoleType>(hero), false);
  if (heroes.empty()) OpenAfterHero();
}

void GiftRewaardPop::OpenAfterHero() {
  if (!std::exchange(waitsForHero_, false)) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  flowers->object->Show(true);
  flowers->Play();
  OpenLayer();
}

void GiftRewaardPop::SetData(const DataStruct::GiftGoods& goods) {
  entries_.assign(goods.begin(), goods.end());
  if (entries_.size() > giftPacageUnitList.size()) {
    Error("GiftRewaardPop", "{} of {} things are not shown",
          entries_.size() - giftPacageUnitList.size(), entries_.size());
    entries_.resize(giftPacageUnitList.size());
  }
  grid->spacing.x = entries_.size() > 4 ? 10 : 25;
  FitCard(*thisLayer, *grid->object, entries_.size());
  for (size_t i = 0; i < giftPacageUnitList.size(); i++) {
    GiftPackageUnit& cell = *giftPacageUnitList[i];
    cell.object->SetScale(0);
    cell.object->Show(i < entries_.size());
    if (i < entries_.size()) cell.SetData(entries_[i].first, entries_[i].second, true);
  }
}

void GiftRewaardPop::FitCard(SceneObject& card, SceneObject& list, size_t things, float words) {
  const size_t rows = std::min((things + kColumns - 1) / kColumns, kRowsInSight);
  const float scale = std::clamp(3.6f / static_cast<float>(things), .94f, 1.7f);
  list.SetScale(scale);
  RectOf(card).SetHeight(kFrameHeight + words +
                         scale * (kGapsHeight + kRowHeight * static_cast<float>(rows)));
}

// One after the other drops into its place, the later ones from less high.
Routine GiftRewaardPop::StartShowAnimIe() {
  float from = 1.6f;
  const float rest = entries_.size() >= 5 ? 1.1f : 1.2f;
  for (size_t i = 0; i < entries_.size(); i++, from -= 0.05f) {
    giftPacageUnitList[i]->object->SetScale(from);
    ScaleTo(giftPacageUnitList[i]->object, rest, 0.2f);
    co_await Seconds(0.05f);
  }
}

void GiftRewaardPop::ClseThisLayer() {
  if (!IsOpen()) return;
  PlayClick();
  flowers->Stop();
  flowers->object->Show(false);
  bool isHeroTabAwake = false;
  for (size_t i = 0; i < entries_.size(); i++) FlyHome(i, isHeroTabAwake);
  CloseLayer();
}

// Heroes and all that is theirs come as sparks to the heroes' tab, which wakes for the first one.
void GiftRewaardPop::FlyHome(size_t place, bool& isHeroTabAwake) const {
  const auto& [kind, good] = entries_[place];
  const Reward reward = FromGift(kind, good);
  SceneObject* from = giftPacageUnitList[place]->picture->object;
  LayerControler& menu = *LayerControler::_instence;
  ExpParticControler& sparks = *ExpParticControler::_instence;
  switch (reward.kind) {
    case RewardKind::Gold:
    case RewardKind::Gems:
    case RewardKind::Shovels:
    case RewardKind::Guides:
    case RewardKind::Chest:
      if (kind != GiftType::PiceBox) return ::FlyHome(reward, from);
      break;
    case RewardKind::Experience:
      sparks.ShowExpParticByPosAndScale(
          from, menu.levelButton->object, [] { LayerControler::_instence->SetLevelAndPro(); },
          true);
      return;
    default:
      break;
  }
  sparks.ShowExpParticByPosAndScale(from, menu._buttonIcon[LayerControler::Heroes]->object, {},
                                    !std::exchange(isHeroTabAwake, true));
}

void GiftRewaardPop::HasGone() {
  for (const Ref<GiftPackageUnit>& cell : giftPacageUnitList) cell->object->Show(false);
  closed();
  if (const auto call = std::exchange(closedCallback, nullptr)) call();
}
