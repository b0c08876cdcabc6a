#include "game/battle/tower/GuardPropertyText.h"

#include "engine/object/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/ui/ToolControler.h"

REGISTER(GuardPropertyText, Component)

namespace {
void Empty(SceneObject* parent) {
  for (SceneObject* child : parent->Children()) World::Destroy(child);
}
}  // namespace

// The display outlives its battle: a new one starts without gains.
void GuardPropertyText::Enabled() {
  Empty(canvasGroup);
  ClearBuff();
}

void GuardPropertyText::ShowPropertyText(EnumTowerStrength stat, float num) {
  SceneObject* gain = World::Instantiate(propertyText, canvasGroup);
  gain->Child("icon")->Get<Image>()->SetSprite(TowerGain::Of(stat).Picture());
  gain->Child("文本")->Get<Text>()->SetText(
      ToolControler::TextColor(TowerGain::kNumberColor, TowerGain::Of(stat).Reads(num)));
  gain->SetLocalPosition(vec3(0));
  gain->Show(true);
  StartAnima(gain);
  ShowBuff(stat, num);
}

// Comes when the card has gone, and can be read at any battle speed. Several stand below each
// other, so each fades by itself.
void GuardPropertyText::StartAnima(SceneObject* gain) {
  CanvasGroup* fade = gain->Get<CanvasGroup>();
  fade->alpha = 0;
  gain->SetScale(2);
  Sequence()
      .Wait(1)
      .Append(FadeTo(fade, 1, .2f))
      .Wait(.2f)
      .Append(ScaleTo(gain, 1, .3f).Ease(OutBack))
      .Wait(2)
      .Append(FadeTo(fade, 0, .5f))
      .Unscaled()
      .Then(gain, [gain] { World::Destroy(gain); });
}

void GuardPropertyText::ShowBuff(EnumTowerStrength stat, float num) {
  for (Buff* chip : buffPraent->AllBelow<Buff>())
    if (chip->type == stat) {
      PunchScale(chip->object, .25f, .3f, 3).Unscaled();
      return chip->AddNumber(num);
    }
  SceneObject* chip = World::Instantiate(buff, buffPraent);
  chip->SetScale(1);
  auto sum = chip->Get<Buff>();
  sum->type = stat;
  sum->number = num;
  sum->Show();
}

void GuardPropertyText::ClearBuff() { Empty(buffPraent); }
