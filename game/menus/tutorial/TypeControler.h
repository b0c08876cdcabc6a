// The tutorial's speech bubbles, over a dark screen that takes every tap. The first tap completes
// the text; what the next one does, the tutorial says then.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Tween.h"

class Animator;
class AudioSource;
class Button;
class Image;
class Sprite;
class Text;

// Anderson is the captain, Jerry the sheriff who joins him.
enum class Speaker { Narrator, Jerry, Anderson, Sir, SirLowerLeft, WalkieTalkie };

class TypeControler : public Component {
 public:
  static inline Ref<TypeControler> _instence;

  // set in the template
  Ref<Button> maskButton;
  Ref<SceneObject> mask;  // unseen; takes all touches while the player has only to watch
  Ref<SceneObject> npcNode, npcNode_leftdown, playerNode, walkieTalkieNode, asideNode;
  Ref<Text> npcSpeakText, npcSpeakText_leftdown, playerText, walkieTalkieText, asideText;
  Ref<Image> playerImage;
  Ref<Text> playerName;
  const Sprite *Anderson = nullptr, *Jerry = nullptr;
  Ref<Animator> anim;  // brings the bubbles in, and counts down before an escape
  Ref<Button> comfirmButton;
  Ref<Text> comfirmText;
  FIELDS(maskButton, mask, npcNode, npcNode_leftdown, playerNode, walkieTalkieNode, asideNode,
         npcSpeakText, npcSpeakText_leftdown, playerText, walkieTalkieText, asideText, playerImage,
         playerName, Anderson, Jerry, anim, comfirmButton, comfirmText)

  void Created() override { _instence = this; }
  void ShowSpeak(Speaker type, const std::string& str, bool showButton = false);
  void MaskButtonListenerChange(Callback<> callBack);  // what taps do from now on
  void HideAllSpeak(bool needAnim);
  bool IsSpeaking() const;

 private:
  struct Bubble {
    Ref<SceneObject> node;
    Ref<Text> text;
    const char *entrance, *voice;
  };
  Bubble BubbleOf(Speaker type) const;
  std::vector<Ref<SceneObject>> Bubbles() const;
  void ShowBubble(const Bubble& bubble);
  void ShowConfirmButton();
  void ShowMask();
  void FontSizeText();
  void FadeOut();
  void HideAll();
  static void ClickSound();

  TweenHandle fading_;
  Ref<AudioSource> voice_;  // of who speaks
};
