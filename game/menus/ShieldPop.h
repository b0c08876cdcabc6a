// A zombie of a new kind: the battle stands still and a card says what to do about it, once for
// each kind. Several wait their turn.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Animator;
class Image;
class Sprite;
class Text;

class ShieldPop : public Component {
 public:
  static inline Ref<ShieldPop> _instence;

  // set in the template
  Ref<SceneObject> showCloseObj;  // the card with all around it
  Ref<Text> title, desText;
  Ref<Image> desImage;
  const Sprite *sp1 = nullptr, *sp2 = nullptr, *sp3 = nullptr, *sp4 = nullptr, *sp5 = nullptr,
               *sp6 = nullptr;
  FIELDS(showCloseObj, title, desText, desImage, sp1, sp2, sp3, sp4, sp5, sp6)
  OPERATIONS(CloseThisLayer, CloseEvent)

  void Created() override { _instence = this; }
  void ShowThisLayer(int id);  // the model's key
  void ShowThisLayer();        // the first kind, whether it is known or not
  void CloseThisLayer();
  void CloseEvent();  // the card has gone

  std::vector<int> mosterIDList;  // those that wait, and the one that is shown

 private:
  void GetText(int id);
  void Enqueue(int id);
  void Show(int id);
  int MonsterId = 0;
};
