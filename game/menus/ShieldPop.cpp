/*
 * Queues cards about new kinds of zombies and shows them one at a time with the game's time
 * stopped. Enqueue adds an id and shows it if no card is up. CloseThisLayer only starts the
 * closing clip; CloseEvent must follow to free the time and bring up the next card.
 */
#include "game/menus/ShieldPop.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/UIDatamManager.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(ShieldPop, Component)

namespace {
// The position picks both picture and text: 1024 uses sp1 and keys without a number, 1025 uses sp2
// and "1", 1031 uses sp6 and "5". A new kind therefore needs a picture in GetText as well.
constexpr int kKinds[] = {1024, 1025, 1028, 1029, 1030, 1031};

// Every second part between % signs is marked red.
std::string Marked(const std::string& text) {
  // "Use %fire% now" puts only "fire" in red. A % without a partner colours the rest, and the tag
  // is closed at the end.
  std::string marked;
  bool red = false;
  for (const char letter : text) {
    if (letter != '%') {
      marked += letter;
      continue;
    }
    marked += red ? "</color>" : "<color=#DC340E>";
    red = !red;
  }
  return red ? marked + "</color>" : marked;
}
}  // namespace

void ShieldPop::GetText(int id) {
  const auto kind = std::find(std::begin(kKinds), std::end(kKinds), id);
  // An unknown id leaves the texts and picture as they were.
  if (kind == std::end(kKinds)) return;
  const auto number = kind - std::begin(kKinds);
  const std::string ending = number == 0 ? "" : std::to_string(number);
  const Sprite* pictures[] = {sp1, sp2, sp3, sp4, sp5, sp6};
  desImage->sprite = pictures[number];
  title->SetText("@ShieldPopTitle" + ending);
  // The leading :: is needed, because the member GetText hides the free function of that name.
  desText->SetText(Marked(::GetText("UI", "ShieldPopDes" + ending)));
  desText->fontSize =
      PlayerDataManage::_instance->SysTemLanguageChange() == Language::Japanese ? 23 : 29;
}

void ShieldPop::Show(int id) {
  MonsterId = id;
  // A kind is noted as known when its card is shown, not while it waits; until then the search in
  // Enqueue keeps out repeats.
  PlayerConfig::_instance->AddBossGuideList(id);
  Time::scale = 0;
  GetText(id);
  showCloseObj->Show(true);
  Get<Animator>()->Play("Open");
}

void ShieldPop::ShowThisLayer() { Enqueue(kKinds[0]); }

void ShieldPop::ShowThisLayer(int id) {
  if (!PlayerConfig::_instance->BossGuideList().Contains(id)) Enqueue(id);
}

void ShieldPop::Enqueue(int id) {
  // The card on show stays in the list until CloseEvent, so the same kind cannot be queued again
  // behind it.
  if (std::find(mosterIDList.begin(), mosterIDList.end(), id) == mosterIDList.end())
    mosterIDList.push_back(id);
  if (!showCloseObj->IsOn()) Show(id);
}

void ShieldPop::CloseThisLayer() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
  Get<Animator>()->Play("Close");
}

void ShieldPop::CloseEvent() {
  showCloseObj->Show(false);
  const bool inBattle = UIDatamManager::_instance->gameState == GameState::Gaming;
  // In battle the player's speed comes back, but never below 1: 2 stays 2, and 0.5 becomes 1. If
  // another card waits, Show stops the time again at once.
  Time::scale = inBattle ? std::max(PlayerDataManage::_instance->GetGlobleTimeScale(), 1.f) : 1;
  // The finished id must go before the front is read, or the same card would open again.
  std::erase(mosterIDList, MonsterId);
  if (!mosterIDList.empty()) Show(mosterIDList.front());
}
