// The counter of rulebooks over the heroes' packs, and the card that tells what they are for.
#pragma once
#include "game/foundation/ui/UIBase.h"

class Text;

class RoleQualityControl : public UIBase {
 public:
  static inline Ref<RoleQualityControl> _instance;

  // set in the scene file
  Ref<SceneObject> quality_button, quality_plane;  // the counter, the card
  Ref<Image> gray_mask;
  Ref<Text> quality__help_title, quality_help_details_text, quality_help_closebutton;
  FIELDS(quality_button, quality_plane, gray_mask, quality__help_title, quality_help_details_text,
         quality_help_closebutton)
  OPERATIONS(OpenQualityPlane, CloseQualityPlane)

  bool is_open_qualityhelp = false;
  int64_t up_quality_number = 0;  // rulebooks, when they were last counted

  void Created() override;
  void SetData();
  void OpenQualityPlane();
  void CloseQualityPlane();

 private:
  void GetText();
};
