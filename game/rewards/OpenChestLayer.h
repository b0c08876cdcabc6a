// A chest opens: it hops, its lid flies up, and what was in it comes out one by one. All of it is
// granted already.
#pragma once
#include <string>
#include <vector>

#include "game/foundation/ui/UIBase.h"

class Button;
class Particles;
class Sprite;
class Text;

class OpenChestLayer : public UIBase {
 public:
  static inline Ref<OpenChestLayer> _instence;

  struct Find {
    const Sprite* picture = nullptr;
    std::string name, amount, note;
  };
  static Find Money(bool gold, int64_t amount);
  static Find Gear(int piece);
  // One for each hero, with his cards.
  static std::vector<Find> Cards(const std::vector<int>& heroes);

  // set in the scene file
  Ref<Image> chest, picture;
  Ref<Text> name, amount, note;
  Ref<SceneObject> reward;  // picture and words
  Ref<Button> BgButton;     // anywhere: goes on
  FIELDS(chest, picture, name, amount, note, reward, BgButton)
  OPERATIONS(Next)

  void Created() override { _instence = this; }
  void Show(int chestId, std::vector<Find> finds);
  void Next();

 private:
  Routine OpenIt(int chestId);
  void ShowFind();
  std::vector<Find> finds_;
  size_t shown_ = 0;
};
