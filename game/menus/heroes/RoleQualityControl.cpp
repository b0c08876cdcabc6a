#include "game/menus/heroes/RoleQualityControl.h"

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/heroes/HeroScreens.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(RoleQualityControl, UIBase)

void RoleQualityControl::Created() {
  _instance = this;
  ToolControler::AddTriggersListener(quality_button, false, false, true);
  layerType = LayerType::Scale;
}

void RoleQualityControl::SetData() {
  GetText();
  up_quality_number = Player().GetTacticalGuideNumber();
  quality_button->Child("数量")->Get<Text>()->SetText(AmountText(up_quality_number));
}

void RoleQualityControl::GetText() {
  for (const char* path : {"升级品质提示/文本", "升级品质提示2/文本", "升级品质提示3/文本"}) {
    Text& tip = *quality_plane->Child(path)->Get<Text>();
    tip.fontSize = ByLanguage({{Japanese, 25}}, 30);
    tip.SetText("@Consume");
  }
  quality__help_title->fontSize = ByLanguage({{Japanese, 50}}, 69);
  quality__help_title->SetText("@AvanceBookPopTitle");
  quality_help_details_text->SetText("@AvanceBookPopDes");
  quality_help_closebutton->SetText("@comfirm");
}

void RoleQualityControl::OpenQualityPlane() {
  if (is_open_qualityhelp) return;
  is_open_qualityhelp = true;
  PlayClick();
  OpenLayer();
}

void RoleQualityControl::CloseQualityPlane() {
  if (!is_open_qualityhelp) return;
  is_open_qualityhelp = false;
  PlayClick();
  CloseLayer();
}
