/*
 * Shows one speech bubble at a time over a darkened screen that catches taps. ShowSpeak readies
 * the fonts, the confirm button and the mask, switches to the speaker's bubble and hands the text
 * to TypeWriter. While the text is being typed, a tap on the mask completes it;
 * MaskButtonListenerChange then lets others decide what further taps do. HideAllSpeak ends the
 * talk, and until it has switched the mask off, IsSpeaking can still answer yes.
 */
#include "game/menus/TypeControler.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/EffectSoundManager.h"
#include "game/foundation/ReadTextConfig.h"
#include "game/foundation/ToolControler.h"
#include "game/foundation/UIBase.h"
#include "game/menus/TypeWriter.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(TypeControler, Component)

void TypeControler::FontSizeText() {
  // Read anew for each speech, so a change of language takes effect with the next bubble.
  const int32_t language = PlayerDataManage::_instance->SysTemLanguageChange();
  const bool chinese =
      language == Chinese || language == ChineseSimplified || language == ChineseTraditional;
  for (const Ref<Text>& text :
       {npcSpeakText, npcSpeakText_leftdown, playerText, walkieTalkieText, asideText}) {
    if (!text) continue;
    text->fontSize = chinese ? 30 : 32;
    text->lineSpacing = chinese ? 1.2f : 1;
  }
}

void TypeControler::ShowSpeak(Speaker speaker, const std::string& str, bool showButton) {
  FontSizeText();
  comfirmButton->object->Show(showButton);
  if (showButton) {
    comfirmButton->clicked.RemoveAll();
    comfirmButton->clicked.Add(this, [](SceneObject*) {
      TypeWriter::_instence->CloseTyper();
      EffectSoundManager::PlaySingleMusic(EffectSoundType(130));
    });
    ToolControler::AddTriggersListener(comfirmButton->object, true, false, true);
    comfirmText->SetText(GetText("UI", "comfirm"));
  }
  // Indexed by the value of Speaker, so the rows must keep the order of that enum. Player and
  // PlayerAlarmed share a bubble and differ in the face set below.
  const struct {
    Ref<SceneObject> bubble;
    Ref<Text> text;
    const char* entrance;
  } looks[] = {{asideNode, asideText, "NarratorSpeak"},
               {playerNode, playerText, "PlayerSpeak"},
               {playerNode, playerText, "PlayerSpeak"},
               {npcNode, npcSpeakText, "SirSpeak"},
               {npcNode_leftdown, npcSpeakText_leftdown, "SirSpeak"},
               {walkieTalkieNode, walkieTalkieText, "WaikieSpeak"}};
  const auto& [bubble, text, entrance] = looks[static_cast<int>(speaker)];
  if (!maskButton->object->IsOn()) ShowMask();
  // Must be read before the loop below switches the bubbles. A second line from the same speaker
  // finds its bubble on and retypes the text without a new entrance.
  const bool enters = !bubble->IsOn();
  if (speaker == Speaker::Player) playerImage->sprite = Jerry;
  if (speaker == Speaker::PlayerAlarmed) playerImage->sprite = Anderson;
  for (const Ref<SceneObject>& other :
       {asideNode, playerNode, npcNode, npcNode_leftdown, walkieTalkieNode})
    if (other) other->Show(other == bubble);
  // An animated HideAllSpeak leaves the bubble shrunk to 0.8.
  bubble->SetScale(1);
  if (enters) Get<Animator>()->Play(entrance);
  TypeWriter::_instence->StartTyper(text, str);
  MaskButtonListenerChange([] { TypeWriter::_instence->CloseTyper(); });
}

void TypeControler::MaskButtonListenerChange(std::function<void()> callBack) {
  onTap_ = std::move(callBack);
  maskButton->clicked.RemoveAll();
  maskButton->clicked.Add(this, [this](SceneObject*) {
    // The callback may call MaskButtonListenerChange itself and so replace onTap_; the copy keeps
    // the running function alive until it returns.
    const auto call = onTap_;
    call();
    EffectSoundManager::PlaySingleMusic(EffectSoundType(132));
  });
}

void TypeControler::ShowMask() {
  Image* image = maskButton->Get<Image>();
  // Small and clear before it is switched on, so the mask does not flash at full size and
  // darkness.
  maskButton->object->SetScale(0.7f);
  image->color = {0, 0, 0, 0};
  maskButton->object->Show(true);
  ScaleTo(maskButton->object, 1.f, 0.3f);
  FadeTo(image, 0.85f, 0.3f);
}

bool TypeControler::IsSpeaking() const { return maskButton->object->IsVisible(); }

void TypeControler::HideAllSpeak(bool needAnim) {
  const std::vector<Ref<SceneObject>> bubbles = {asideNode, npcNode, npcNode_leftdown, playerNode};
  comfirmButton->object->Show(false);
  if (!needAnim) {
    maskButton->object->Show(false);
    for (const Ref<SceneObject>& bubble : bubbles)
      if (bubble) bubble->Show(false);
    return;
  }
  Tween leaving = Sequence();
  leaving.Append(FadeTo(maskButton->Get<Image>(), 0, 0.3f));
  for (const Ref<SceneObject>& bubble : bubbles) {
    if (!bubble) continue;
    // Not part of the sequence, but as long as the scaling that is, so both end together.
    FadeTo(UIBase::AddCompents(bubble), 0, 0.3f);
    leaving.Join(ScaleTo(bubble, 0.8f, 0.3f));
  }
  // The component may be gone when the tween ends, hence the check of self.
  leaving.Then([self = Ref<TypeControler>(this), bubbles] {
    if (!self) return;
    self->maskButton->object->Show(false);
    for (const Ref<SceneObject>& bubble : bubbles) {
      if (!bubble) continue;
      bubble->Show(false);
      // The group holds the faded opacity; left in place, it would keep the bubble invisible at
      // its next showing.
      World::Destroy(bubble->Get<CanvasGroup>());
    }
  });
}
