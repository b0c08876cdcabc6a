// The card that tells who a hero is; the pack on his page opens it.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

class RoleIntroduction : public UIBase {
 public:
  static inline Ref<RoleIntroduction> _instance;

  // set in the scene file
  Ref<SceneObject> introduction_plane_root, introduction_plane;  // all of it; the card
  Ref<SceneObject> close_button;
  Ref<Text> _title, _introduction_text, role_name, occupation;
  Ref<Image> portrait;
  FIELDS(introduction_plane_root, introduction_plane, close_button, _title, _introduction_text,
         role_name, occupation, portrait)
  OPERATIONS(CloseIntroductionPlane)

  bool is_open_Iitroduction = false;

  void Created() override;
  void OpenIntroductionPlane();
  void CloseIntroductionPlane();

 private:
  void ShowParts(bool on);
  void WaitClose() { ShowParts(false); }
};
