#include "game/stagemap/OpenChallengePop.h"

#include "engine/content/Load.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/epic/ChallengeLayer.h"
#include "game/stagemap/MiningAwardPopUp.h"
#include "game/store/gifts/ShovolGiftControler.h"

REGISTER(OpenChallengePop, UIBase)

void OpenChallengePop::OpenLayer(int gift) {
  gift_ = gift;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::奖励小弹窗);
  icon->SetSprite(gift ? "UI/公用/礼包_" + std::to_string(MiningFind::GiftKind(gift))
                       : "UI/公用/史诗挑战按钮icon");
  epicchallengeText->SetText(gift ? MiningAwardItem::GetGiftName(gift) : GetText("UI", "Epic"));
  unlockText->SetText(GetText("UI", gift ? "MiningGiftTip" : "FindChallenge"));
  icon->object->Show(true);
  UIBase::OpenLayer();
}

void OpenChallengePop::CloseButton() {
  if (std::exchange(isFlying_, true)) return;
  PlayBigClick();
  Image& button = gift_ ? ShovolGiftControler::_instence->ShowMainGift()
                        : ChallengeLayer::_instence->ShowMainIcon();
  FlyToButton(*icon, button, [this] {
    isFlying_ = false;
    CloseLayer();
  });
}

void FlyToButton(Image& picture, Image& button, std::function<void()> arrived) {
  SceneObject *flying = picture.object, *goal = button.object;
  Image* shine = &button;
  const vec3 rest = flying->LocalPosition(),
             there = ToolControler::LocalPositonToLocalPosition(goal, flying->Parent());
  ScaleTo(flying, RectOf(*goal).Width() / RectOf(*flying).Width(), .5f);
  MoveTo(flying, {there.x, there.y, rest.z}, .5f).Ease(OutCircular).Then(flying, [=] {
    flying->Show(false);
    flying->SetLocalPosition(rest);
    flying->SetScale(1);
    if (arrived) arrived();
    Sequence()
        .Append(ScaleTo(goal, .7f, .2f))
        .Call(goal,
              [shine] {
                shine->SetMaterial(Load<Material>("UI/ButtonHigetList"));
                shine->OwnMaterial().SetFloat("_highlight", 1);
              })
        .Append(ScaleTo(goal, 1.1f, .2f))
        .Append(ScaleTo(goal, 1, .1f))
        .Then(goal, [shine] { shine->SetMaterial(nullptr); });
  });
}
