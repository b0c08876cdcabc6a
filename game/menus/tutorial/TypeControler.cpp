/*
 * Shows one speech at a time in a bubble over a dark mask and leaves the writing of it to
 * TypeWriter. ShowSpeak gets bubble, entrance clip and voice from BubbleOf, brings up the mask if
 * it is off, and makes a tap complete the text; MaskButtonListenerChange then puts another action
 * in its place. HideAllSpeak ends the scene at once or by FadeOut, and both ways end in HideAll.
 * The mask doubles as the state: while it is on, IsSpeaking is true.
 */
#include "game/menus/tutorial/TypeControler.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/foundation/ui/UIBase.h"
#include "game/menus/tutorial/TypeWriter.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(TypeControler, Component)

namespace {
constexpr float kFadeTime = 0.3f, kDarkness = 0.85f;
constexpr float kSirTextY = 0.35f, kSirTextYOverButton = 5;
}  // namespace

void TypeControler::ShowSpeak(Speaker type, const std::string& str, bool showButton) {
  fading_.Complete();  // or the end of the last speech would take this one along
  FontSizeText();
  comfirmButton->object->Show(showButton);
  if (showButton) ShowConfirmButton();
  const vec3 place = npcSpeakText->object->LocalPosition();
  // Set for each speech, whoever speaks, so that the place made for a button does not last into
  // the next one.
  npcSpeakText->object->SetLocalPosition(
      {place.x, showButton ? kSirTextYOverButton : kSirTextY, place.z});
  const Bubble bubble = BubbleOf(type);
  if (!bubble.node) return;
  if (!IsSpeaking()) ShowMask();
  if (bubble.node == playerNode) {
    playerImage->sprite = type == Speaker::Jerry ? Jerry : Anderson;
    playerName->SetText(GetText("UI", type == Speaker::Jerry ? "SpeakerSheriff" : "PlayerName"));
  }
  ShowBubble(bubble);
  // Has to come before StartTyper: once the text is complete the typewriter reports to the guide,
  // and a tap action set from there must not be overwritten by this one.
  MaskButtonListenerChange({this, [] { TypeWriter::_instence->CloseTyper(); }});
  if (!voice_) voice_ = object->Add<AudioSource>();
  voice_->clip = Audio::Find(bubble.voice);
  TypeWriter::_instence->StartTyper(bubble.text, str, voice_);
}

// Six speakers share five bubbles: Jerry and Anderson use the same one, so ShowSpeak tells them
// apart by portrait and name.
TypeControler::Bubble TypeControler::BubbleOf(Speaker type) const {
  switch (type) {
    case Speaker::Narrator:
      return {asideNode, asideText, "NarratorSpeak", "talk_radio"};
    case Speaker::Jerry:
      return {playerNode, playerText, "PlayerSpeak", "talk_sheriff"};
    case Speaker::Anderson:
      return {playerNode, playerText, "PlayerSpeak", "talk_captain"};
    case Speaker::Sir:
      return {npcNode, npcSpeakText, "SirSpeak", "talk_commander"};
    case Speaker::SirLowerLeft:
      return {npcNode_leftdown, npcSpeakText_leftdown, "SirSpeak", "talk_commander"};
    case Speaker::WalkieTalkie:
      return {walkieTalkieNode, walkieTalkieText, "WaikieSpeak", "talk_radio"};
  }
  return {};
}

// A new bubble has to be added here too, or nothing would hide it.
std::vector<Ref<SceneObject>> TypeControler::Bubbles() const {
  return {asideNode, playerNode, npcNode, npcNode_leftdown, walkieTalkieNode};
}

// Who goes on speaking does not come in again.
void TypeControler::ShowBubble(const Bubble& bubble) {
  // Asked before the loop, which turns the node on.
  if (!bubble.node->IsOn()) anim->Play(bubble.entrance);
  for (const Ref<SceneObject>& node : Bubbles()) node->Show(node == bubble.node);
  // FadeOut leaves scale 0.8 and alpha 0 behind.
  bubble.node->SetScale(1);
  UIBase::AddCompents(bubble.node)->alpha = 1;
}

void TypeControler::ShowConfirmButton() {
  // Runs again for each speech with a button; without this, one press would be answered several
  // times.
  comfirmButton->clicked.RemoveAll();
  comfirmButton->clicked.Add(this, [](SceneObject*) {
    TypeWriter::_instence->CloseTyper();
    PlayBigClick();
  });
  ToolControler::AddTriggersListener(comfirmButton->object, true, false, true);
  comfirmText->SetText(GetText("UI", "comfirm"));
}

void TypeControler::ShowMask() {
  Image* dark = maskButton->Get<Image>();
  maskButton->object->SetScale(0.7f);
  dark->color = {0, 0, 0, 0};
  // From here on IsSpeaking is true, though the screen is still clear.
  maskButton->object->Show(true);
  ScaleTo(maskButton->object, 1.f, kFadeTime);
  FadeTo(dark, kDarkness, kFadeTime);
}

void TypeControler::FontSizeText() {
  for (const Ref<Text>& text :
       {npcSpeakText, npcSpeakText_leftdown, playerText, walkieTalkieText, asideText}) {
    text->fontSize = ByLanguage({{Chinese, 30}}, 32);
    text->lineSpacing = ByLanguage({{Chinese, 1.2f}}, 1);
  }
}

void TypeControler::MaskButtonListenerChange(Callback<> callBack) {
  maskButton->clicked.RemoveAll();
  maskButton->clicked.Add(this, [callBack = std::move(callBack)](SceneObject*) {
    callBack();
    ClickSound();
  });
}

void TypeControler::ClickSound() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::按钮_标签);
}

bool TypeControler::IsSpeaking() const { return maskButton->object->IsOn(); }

void TypeControler::HideAllSpeak(bool needAnim) {
  TypeWriter::_instence->FallSilent();
  comfirmButton->object->Show(false);
  if (needAnim) return FadeOut();
  HideAll();
}

void TypeControler::HideAll() {
  maskButton->object->Show(false);
  for (const Ref<SceneObject>& node : Bubbles()) node->Show(false);
}

void TypeControler::FadeOut() {
  // A fade under way is left to finish rather than begun again.
  if (fading_.IsRunning()) return;
  Sequence fade;
  // The bubbles' tweens join the mask's, so all of them run in the same 0.3 seconds.
  fade.Append(FadeTo(maskButton->Get<Image>(), 0, kFadeTime));
  for (const Ref<SceneObject>& node : Bubbles())
    fade.Join(FadeTo(UIBase::AddCompents(node), 0, kFadeTime)).Join(ScaleTo(node, 0.8f, kFadeTime));
  fading_ = fade.Then(this, &TypeControler::HideAll);
}
