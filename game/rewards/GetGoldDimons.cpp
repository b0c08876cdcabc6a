#include "game/rewards/GetGoldDimons.h"

#include "engine/animation/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/menus/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(GetGoldDimons, Component)

namespace {
enum Tab { Information, Heroes, Map };

void Pulse(SceneObject* object) {
  Sequence().Append(ScaleTo(object, 1.2f, 0.1f)).Append(ScaleTo(object, 1.f, 0.1f));
}

void StartStep(int step) {
  if (NavalGuideControler::_instence) NavalGuideControler::_instence->StartGuideStep(step);
}
}  // namespace

void GetGoldDimons::PlayerAnim(SceneObject* start, Burst kind, int64_t number,
                               const Sprite* picture) {
  kind_ = kind;
  object->SetLocalPosition(ToolControler::LocalPositonToLocalPosition(start, object->Parent()));
  switch (kind) {
    case Burst::Gold:
      picture = goldSprite;
      before_ = PlayerDataManage::_instance->GetGoldNumber() - number;
      break;
    case Burst::Diamonds:
      picture = dimondsSprite;
      before_ = PlayerDataManage::_instance->GetDiamondNumber() - number;
      break;
    case Burst::Shovels:
      picture = shovelSprite;
      break;
    case Burst::Guides:
      picture = TacticalGuide;
      break;
    case Burst::Medals:
      picture = madelSprite;
      break;
    default:
      break;
  }
  for (SceneObject* icon : object->Children())
    if (Image* image = icon->Get<Image>()) image->sprite = picture;
  Get<Animator>()->Play("GetGoldDimonds");
  StartStep(70);
}

void GetGoldDimons::UnitMove() {
  if (!LayerControler::_instence) return object->Show(false);
  switch (kind_) {
    case Burst::Gold:
      FlyToCounter(true);
      break;
    case Burst::Diamonds:
      FlyToCounter(false);
      break;
    case Burst::Shovels: {
      if (!PlayerDataManage::_instance->NavalGuideShovel() && NavalGuideControler::_instence) {
        NavalGuideControler::_instence->is_getshovel = true;
        StartStep(10);
      }
      FlyToTab(Tab::Map);
      break;
    }
    case Burst::Medals:
      FlyToTab(Tab::Map);
      break;
    case Burst::ForInformation:
      FlyToTab(Information);
      break;
    default:
      FlyToTab(Heroes);
      break;
  }
}

void GetGoldDimons::FlyToCounter(bool gold) {
  const Ref<SceneObject> marker = gold ? goldObj : dimondsObj,
                         sparks = gold ? goldPartic : dimondsPartic;
  MoveTo(object, marker->LocalPosition(), 0.3f)
      .Then([self = Ref<GetGoldDimons>(this), gold, sparks] {
        LayerControler* shell = LayerControler::_instence;
        if (!self || !shell) return;
        self->object->Show(false);
        if (sparks) {
          sparks->Show(false);
          sparks->Show(true);
        }
        Pulse((gold ? shell->goldButton : shell->dimondButton)->object);
        const auto sound = EffectSoundType(gold ? 188 : 189);
        EffectSoundManager::PlaySingleSustainMusic(sound);
        const Ref<Text> counter = gold ? shell->goldNumberText : shell->dimondNumberText;
        const auto now = [gold] {
          return static_cast<float>(gold ? PlayerDataManage::_instance->GetGoldNumber()
                                         : PlayerDataManage::_instance->GetDiamondNumber());
        };
        CountTo(counter, static_cast<float>(self->before_), now(), 0.5f, [counter](float v) {
          counter->SetText(ToolControler::UnitConversion(v));
        }).Then([counter, now, sound] {
          counter->SetText(ToolControler::UnitConversion(now()));
          EffectSoundManager::StopSingleSustainMusic(sound);
        });
      });
}

void GetGoldDimons::FlyToTab(int tab) {
  const Ref<SceneObject> icon = LayerControler::_instence->_buttonIcon[tab]->object;
  const vec3 goal =
      ToolControler::LocalPositonToLocalPosition(icon, object->Parent()) + vec3(0, 150, 0);
  MoveTo(object, goal, 0.3f).Then([self = Ref<GetGoldDimons>(this), icon] {
    if (self) self->object->Show(false);
    if (icon) Pulse(icon);
  });
}
