// A zombie of a new kind: the battle stands still and a card says what to do about it, once for
// each kind. Several wait their turn; a battle that was left shows no more. Kinds are named by the
// keys of their models.
#pragma once
#include <optional>
#include <vector>

#include "engine/object/Component.h"
#include "engine/time/Time.h"

class Animator;
class Button;
class Image;
class Sprite;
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
  const Sprite *sp1 = nullptr, *sp2 = nullptr, *sp3 = nullptr, *sp4 = nullptr, *sp5 = nullptr,
               *sp6 = nullptr;
  FIELDS(mask, showCloseObj, anim, title, leftText, desText, comfirmText, comfirmButton, desImage,
         sp1, sp2, sp3, sp4, sp5, sp6)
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
  void GetText(int id);
  void SetFontSize();
  std::optional<Time::Pause> pause_;
};
