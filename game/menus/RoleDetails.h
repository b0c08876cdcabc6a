// The page of one hero: the toy itself, what each level brings, what he wears, and ONE key: the
// next step.
#pragma once
#include <vector>

#include "game/foundation/ReadRolesData.h"
#include "game/foundation/UIBase.h"

class Button;
class Figure;
class PointerEvents;
class RoleEquip;
class RoleIcon;
class RoleLevelItem;
class Particles;
class ScrollView;
class Text;
enum class Shortage;

class RoleDetails : public UIBase {
 public:
  static inline Ref<RoleDetails> _instence;

  // set in the scene file
  Ref<RoleIcon> card;
  Ref<Text> name, description, health, power;
  Ref<Figure> model;
  Ref<PointerEvents> rotate_touch_area;
  Ref<ScrollView> levels;
  Ref<SceneObject> level_obj;  // template of the rows
  std::vector<Ref<RoleEquip>> role_equips;
  Ref<Button> up_button, upquality_button;  // a level, a rank
  Ref<SceneObject> finished;                // in their place at the very top
  Ref<SceneObject> arrow_Tip, gemInadequate_plane;
  Ref<SceneObject> behind;  // the list that the page covers
  Ref<Text> shortage;
  Ref<Image> shortage_icon;
  Ref<Particles> advanced_effect;
  FIELDS(card, name, description, health, power, model, rotate_touch_area, levels, level_obj,
         role_equips, up_button, upquality_button, finished, arrow_Tip, gemInadequate_plane,
         shortage, shortage_icon, advanced_effect, behind)
  OPERATIONS(CloseRoleDetailsPlane, UpRoleLevel, RoleUpQuality, ToggleRotate)

  void Created() override { _instence = this; }
  void Started() override;
  void Update() override;
  void OpenRoleDetailsPlane();
  void CloseRoleDetailsPlane();
  void UpRoleLevel();
  void RoleUpQuality();
  void AdvancedLevelAnCenter();  // after a rank-up everything reads anew
  void ToggleRotate() { turns_ = !turns_; }

 private:
  void SetData();
  void ShowRows();
  void ShowButtons();
  void ShowPrice(Button* button) const;
  void UpdataRoleBlood();
  void UpdataRoleModel();
  void UpdateEquip();
  void LevelLocation(bool atOnce);
  void GemInadequateAnimal(Shortage what);
  void Play(const char* clip);
  void AdvancedAnEnter();

  std::vector<Ref<RoleLevelItem>> rows_;
  bool turns_ = false;  // the toy turns by itself
  bool isOpen_ = false;
};
