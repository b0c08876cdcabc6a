#include "game/services/ServiceCards.h"

#include <cmath>
#include <optional>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/platform/OutsideServices.h"
#include "engine/render/WorldPicture.h"
#include "engine/time/Timers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/UIBase.h"
#include "game/menus/UIDatamManager.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/GiftRewaardPop.h"
#include "game/rewards/Reward.h"
#include "game/store/BackGift.h"
#include "game/store/GiftOffers.h"
#include "game/store/offers/LimitedGiftPackitem.h"

namespace {
constexpr float kPopsUp = 0.25f;     // seconds
constexpr float kWordsHeight = 250;  // on the card of a purchase: names, price, that it is a game

// A card that the player answers once. As on a phone, nothing goes on behind it: a battle would be
// lost to an ad.
class ServiceCard : public Component {
 public:
  float seconds = 0;  // before which only "no" can be said
  Ref<Text> count;    // the seconds that are left
  Ref<Text> subject;  // what it is about
  Ref<SceneObject> yes, no;
  Ref<Image> logo;  // as the loading screen has it in this edition
  FIELDS(seconds, Optional(count), Optional(subject), Optional(yes), Optional(no), Optional(logo))
  OPERATIONS(Yes, No)

  std::function<void(bool)> answer;

  void Created() override {
    pause_.emplace();
    if (logo && UIDatamManager::_instance) logo->sprite = UIDatamManager::_instance->logo->sprite;
    PopUp();
  }
  void Yes() { Close(true); }
  void No() { Close(false); }

  void Update() override {
    if (seconds <= 0) return;
    const bool isOver = CountDown(seconds, Time::unscaledDelta);
    if (count) count->SetText(isOver ? "" : std::to_string(static_cast<int>(std::ceil(seconds))));
    if (!isOver) return;
    if (yes) yes->Show(true), PopIn(yes);
    if (no) no->Show(false);
  }
  bool GoesOnInPause() const override { return true; }

 private:
  void PopUp() {
    CanvasGroup* all = UIBase::AddCompents(object);
    all->alpha = 0;
    FadeTo(all, 1, kPopsUp / 2).Unscaled();
    for (SceneObject* part : object->Children())
      if (part->Child("Hook")) {
        part->SetScale(0.7f);
        Pulse(part, 1.05f, kPopsUp * 0.6f, kPopsUp * 0.4f).Unscaled();
      }
    ui::Moves(*object, kPopsUp, true);  // a second tap may come where its "yes" appears
  }
  void Close(bool said) {
    Dissolve();
    World::Destroy(object);
    if (answer) std::exchange(answer, nullptr)(said);
  }
  std::optional<Time::Pause> pause_;
};
REGISTER(ServiceCard, Component)

ServiceCard* Open(const std::string& name) {
  const SceneObject* source = LoadTemplate("Prefab/Service/" + name);
  SceneObject* card = source ? World::Instantiate(source) : nullptr;
  if (!card) return nullptr;
  card->name = name;
  card->Keep();  // a scene change must not swallow the answer
  return card->Get<ServiceCard>();
}

ServiceCard* Ask(const std::string& name, const std::string& subject,
                 std::function<void(bool)> answer) {
  ServiceCard* card = Open(name);
  if (!card) {
    answer(false);
    return nullptr;
  }
  if (card->subject) card->subject->SetText(subject);
  card->answer = std::move(answer);
  return card;
}

OutsideServices::Ask AskWith(const std::string& name) {
  return [name](const std::string& subject, std::function<void(bool)> answer) {
    Ask(name, subject, std::move(answer));
  };
}

// What he would get: pictured, counted and named.
void ShowGoods(const SceneObject& card, const std::string& product, const std::string& activity) {
  const std::vector<GiftPackageUnit*> cells = card.AllBelow<GiftPackageUnit>(true);
  std::vector<std::string> names;
  const auto next = [&](std::string name) -> GiftPackageUnit& {
    GiftPackageUnit& cell = *cells.at(names.size());
    cell.object->Show(true);
    cell.countsOne = false;
    names.push_back(std::move(name));
    return cell;
  };
  const GiftOffer* gift = FindProduct(product);
  if (const auto offer = FindLimitedOffer(activity))
    for (const Reward& reward : RewardsOf(*offer)) next(NameOf(reward)).Show(reward);
  else if (gift && gift->id > 0)
    for (const auto& [kind, good] : BackGift::GetRewardList({gift->id}))
      next(NameOf(kind, good)).SetData(kind, good, true);
  else if (product == kVipProduct)
    next("VIP").Show({RewardKind::Vip});
  SceneObject& question = *card.Child("Question");
  question.FindDeep("Names")->Get<Text>()->SetText(
      fmt::format("{}", fmt::join(names, ReadTextConfig::Spoken().comma)));
  GiftRewaardPop::FitCard(question, *cells[0]->object->Parent(), names.size(), kWordsHeight);
}

void ShowBoard(const std::string&, const std::vector<int64_t>& best) {
  ServiceCard* card = Open("Board");
  if (!card || !card->subject) return;
  std::string list;
  for (size_t i = 0; i < std::min<size_t>(best.size(), 10); ++i)
    list += fmt::format("{}.  {}\n", i + 1, best[i]);
  card->subject->SetText(list.empty() ? "@NoScores" : list);
  if (list.empty()) card->subject->down = Align::Middle;
}
void CloseBoard() {
  for (ServiceCard* card : World::All<ServiceCard>())
    if (card->object->name == "Board") card->No();
}
}  // namespace

void TellInWindow(const std::string& key) {
  ServiceCard* card = Open("Message");
  if (card && card->subject) card->subject->SetText("@" + key);
}

bool IsAskedByService() { return World::First<ServiceCard>() != nullptr; }

void ShowServicesInWindow() {
  Services().showAd = AskWith("Ad");
  Services().askToBuy = [](const std::string& goods, const std::string& activity, auto answer) {
    const ServiceCard* card = Ask("Buy", Money(PriceOf(goods, activity)), std::move(answer));
    if (card) ShowGoods(*card->object, goods, activity);
  };
  Services().askToLink = AskWith("Account");
  Services().showBoard = ShowBoard;
  Services().closeBoard = CloseBoard;
}
