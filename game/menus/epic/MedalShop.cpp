#include "game/menus/epic/MedalShop.h"

#include "engine/object/World.h"
#include "engine/platform/WallClock.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/Countdown.h"
#include "game/foundation/ui/Refusal.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/foundation/ui/UIBase.h"
#include "game/menus/epic/ChllengeChangeUnit.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(MedalShop, Component)

namespace {
constexpr float kNoticeRests = -63;  // y
}  // namespace

void MedalShop::Started() {
  CountDown(*newGoods, UtcNow()).ended.Add(this, &MedalShop::SetData);
  ReadTextConfig::languageChanged.Add(this, &MedalShop::SetData);
  SetData();
}

void MedalShop::OpenCard() {
  PlayBigClick();
  SetData();
  Get<UIBase>()->OpenLayer();
}

void MedalShop::SetData() {
  ShowTimeLeft();
  medals->SetText(AmountText(Player().GetMilitaryExploitsNumber()));
  const CavernSave& offers = Epic()._save_data;
  size_t used = 0;
  const auto next = [&]() -> ChllengeChangeUnit* {
    if (used == changeUnit.size()) return nullptr;
    changeUnit[used]->object->Show(true);
    return changeUnit[used++];
  };
  if (sellsGuides)
    for (const auto& [key, isSold] : offers._tacticalGuide_state)
      if (auto* good = next()) good->SetDataByTacticalGuide(key);
  for (const auto& [key, isSold] : offers._reward_state)
    if (auto* good = next()) good->SetDataByDimonds(key);
  for (const CavernRewardRole& offer : offers._reward_role_state)
    if (auto* good = next()) good->SetData(offer);
  while (used < changeUnit.size()) changeUnit[used++]->object->Show(false);
}

void MedalShop::ShowTimeLeft() {
  CavernStageDataManage& epic = Epic();
  double left = epic.GetUpdateTime();
  if (left < 0) left = epic.GetUpdateTime();  // new goods have just come
  const std::chrono::milliseconds untilThen(static_cast<int64_t>(1000 * left) + 1);
  CountDown(*newGoods, UtcNow() + untilThen, [this](int64_t seconds) {
    return GetText("UI", "ExchangePopRefDes") + " " +
           ToolControler::TextColor(timeColor, ToolControler::SecondToTimeStr(seconds));
  });
}

void MedalShop::ShowAnew() {
  for (MedalShop* shop : World::All<MedalShop>()) shop->SetData();
}

void MedalShop::Refuse(const char* reason) {
  notice->Below<Text>(true)->SetText(reason);
  ShowRefusal(notice, kNoticeRests, 0);
}
