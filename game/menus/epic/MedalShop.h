// The shelves of the medal shop: eight goods, and new ones every two hours. The page of the epic
// challenge has them, and so has a card of their own.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Component.h"

class ChllengeChangeUnit;
class Text;

class MedalShop : public Component {
 public:
  // set in the scene file
  Ref<Text> medals, newGoods;  // what the player has; when new goods come
  std::string timeColor = "F9E54B";
  std::vector<Ref<ChllengeChangeUnit>> changeUnit;
  bool sellsGuides = true;
  Ref<SceneObject> notice;  // why a good was not sold
  FIELDS(medals, newGoods, timeColor, changeUnit, sellsGuides, notice)
  OPERATIONS(OpenCard)

  void Started() override;
  void OpenCard();  // that holds it
  void SetData();
  static void ShowAnew();           // goods were sold, or others came before their time
  void Refuse(const char* reason);  // a text's key

 private:
  void ShowTimeLeft();
};
