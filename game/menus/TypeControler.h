// The tutorial's speech bubbles over a dark screen that takes every tap.
#pragma once
#include <functional>

#include "engine/object/Component.h"

class Button;
class Image;
class Sprite;
class Text;

enum class Speaker { Narrator, Player, PlayerAlarmed, Sir, SirLowerLeft, WalkieTalkie };

class TypeControler : public Component {
 public:
  static inline Ref<TypeControler> _instence;

  // set in the scene file
  Ref<Button> maskButton;
  Ref<SceneObject> mask;  // covers the screen while the camera flies
  Ref<SceneObject> npcNode, npcNode_leftdown, playerNode, walkieTalkieNode, asideNode;
  Ref<Text> npcSpeakText, npcSpeakText_leftdown, playerText, walkieTalkieText, asideText,
      comfirmText;
  Ref<Image> playerImage;
  const Sprite *Anderson = nullptr, *Jerry = nullptr;  // the player's two faces
  Ref<Button> comfirmButton;
  FIELDS(maskButton, mask, npcNode, npcNode_leftdown, playerNode, walkieTalkieNode, asideNode,
         npcSpeakText, npcSpeakText_leftdown, playerText, walkieTalkieText, asideText, comfirmText,
         playerImage, Anderson, Jerry, comfirmButton)

  void Created() override { _instence = this; }
  void ShowSpeak(Speaker speaker, const std::string& str, bool showButton = false);
  void MaskButtonListenerChange(std::function<void()> callBack);  // what the next taps do
  bool IsSpeaking() const;
  void HideAllSpeak(bool needAnim = false);

 private:
  void FontSizeText();
  void ShowMask();
  std::function<void()> onTap_;
};
