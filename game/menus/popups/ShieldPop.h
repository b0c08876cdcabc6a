// A zombie of a new kind: the battle stands still and a card says what to do about it, once for
// each kind. Several wait their turn; a battle that was left shows no more. Kinds are named by the
// keys of their models; their templates name their texts (CommonMonsterBase::_card).
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Time.h"

class Animator;
class Button;
class Image;
class Text;

class ShieldPop : public Component {
 public:
  static inline Ref<ShieldPop> _instence;

  // set in the template
  Ref<Image> mask;
  Ref<SceneObject> showCloseObj;  // the card
  Ref<Animator> anim;
  Ref<Text> title, leftText, desText, comfirmText;
  Ref<Button> comfirmButton;
  Ref<Image> desImage;
  FIELDS(mask, showCloseObj, anim, title, leftText, desText, comfirmText, comfirmButton, desImage)
  OPERATIONS(CloseThisLayer, CloseEvent)

  std::vector<int> mosterIDList;  // the kind that is shown, and those that wait
  int MonsterId = 0;              // shown

  void Created() override;
  void Update() override;
  void ShowThisLayer(int id);
  void ShowThisLayer();  // the door zombie, whether he is known or not
  void CloseThisLayer();
  void CloseEvent();  // the card has gone

 private:
  void Enqueue(int id);
  void Show(int id);
  void WriteTexts(const std::string& card);
  void SetFontSize();
  std::optional<Time::Pause> pause_;
};
