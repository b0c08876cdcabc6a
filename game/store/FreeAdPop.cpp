#include "game/store/FreeAdPop.h"

#include <fmt/format.h>

#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/GiftOffers.h"
#include "game/store/Purchase.h"

REGISTER(FreeAdPop, UIBase)

namespace {
constexpr int kAllLevelsFrom = 100;

// Whoever owns the pack without ads meets no video there either.
bool OwnsAllLevels() { return Player()._save_data._unlock_level >= kAllLevelsFrom || OwnsNoAds(); }

std::string Named(const char* key, const std::string& levels) {
  return GetText("UI", key) + ToolControler::TextColor("1BE165", "\n[" + levels + "]");
}

void ShowPrice(Button& button, bool isForSale, const char* product) {
  button.interactable = isForSale;
  button.object->Below<Text>()->SetText(isForSale ? GetText("UI", "BUG") + "  " + PriceText(product)
                                                  : GetText("UI", "Alreadypurchased"));
}
}  // namespace

void FreeAdPop::Started() { ReadTextConfig::languageChanged.Add(this, &FreeAdPop::SetData); }

void FreeAdPop::ShowOpener() { opener->Show(!OwnsAllLevels()); }

void FreeAdPop::OpenLayer() {
  UIBase::OpenLayer();
  SetData();
}

void FreeAdPop::SetData() {
  const PlayerSaveData& player = Player()._save_data;
  const int band = player._reward_level / 10 * 10;
  freeOneTitle->SetText(Named("StageRelief", fmt::format("Lv{}~Lv{}", band, band + 9)));
  freeAllTitle->SetText(Named("PermanentRelief", GetText("UI", "ALLGrades")));
  const bool ownsAll = OwnsAllLevels();
  ShowPrice(*freeOneButton, !ownsAll && player._reward_level > player._unlock_level, kTenLevels);
  ShowPrice(*freeAllButton, !ownsAll, kAllLevels);
}

void FreeAdPop::OnFreeOneButton() { BuyLevels(false); }
void FreeAdPop::OnFreeAllButton() { BuyLevels(true); }

void FreeAdPop::BuyLevels(bool all) {
  PlayBigClick();
  const std::string event = all ? "Buy_NoAD_2" : "Buy_NoAD_1";
  SdkHolder::EventAna("Buy_NoAD_Touch");
  SdkHolder::EventAna(event);
  Buy(this, all ? kAllLevels : kTenLevels, [this, all, event] {
    EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
    UnlockLevels(all);
    CloseLayer();
    InformationControler::_instence->SetInformationData(false);
    CallLater(&FreeAdPop::PlaySussessAnim, 0.2f);
    SdkHolder::EventAna("Buy_NoAD_Complete");
    SdkHolder::EventAna(event + "_Complete");
  });
}

void FreeAdPop::PlaySussessAnim() { PunchScale(opener, 0.35f, 0.4f, 3); }
