#include "game/stagemap/NoADGetText.h"

#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"

REGISTER(NoADGetText, Component)

namespace {
constexpr float kDropsFrom = 10, kEndsAt = .3f;  // scales of the emblem
}  // namespace

bool NoADGetText::IsShown() const { return zhezhao && zhezhao->object->IsOn(); }

void NoADGetText::DoAnima() {
  if (!zhezhao || IsShown()) return;
  zjButton->object->Show(false);
  HellModeText->SetText(GetText("UI", "地狱模式"));
  EffectSoundManager::PlaySingleMusic(EffectSoundType::地狱模式动画音效);
  const vec3 size = image->Scale();
  zhezhao->object->Show(true);
  image->SetScale(kDropsFrom);
  Sequence()
      .Wait(.5f)
      .Call(this, [this] { image->Show(true); })
      .Append(ScaleTo(image, size, .2f))
      .Wait(2)
      .Append(ScaleTo(image, kEndsAt, 1))
      .Join(MoveWorldTo(image, zjButton->object->Position(), 1))
      .Call(this, [this] { ShowButton(); })
      .Wait(1)
      .Append(ColorTo(zhezhao, {0, 0, 0, 0}, 1))
      .Then(this, [this] { Hide(); });
}

void NoADGetText::ShowButton() {
  World::Destroy(image);
  zjButton->object->Show(true);
  Pulse(zjButton->object, 1.2f, .3f, .2f);
}

void NoADGetText::Hide() { World::Destroy(zhezhao->object); }
