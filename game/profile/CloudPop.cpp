#include "game/profile/CloudPop.h"

#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/facade/SdkHolder.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/profile/OnlineDataManage.h"

REGISTER(CloudLoading, UIBase)
REGISTER(CloudPop, UIBase)

namespace {
const char* WordsOf(int notice) {
  switch (notice) {
    case CloudPop::Restored:
      return "@CloudFinish";
    case CloudPop::NothingThere:
      return "@CloudFail";
    case CloudPop::Uploaded:
      return "@CloudUpFinish";
    case CloudPop::NotUploaded:
      return "@CloudUpFail";
    default:
      return "@CloudChoose";
  }
}
}  // namespace

void CloudPop::OpenThisLayer(int notice) {
  const bool isNews = thisLayer->IsOn();
  if (!isNews) notice = Choose;
  des->SetText(WordsOf(notice));
  choices->Show(notice != Restored);
  restartButton->Show(notice == Restored);
  if (!isNews) return OpenLayer();
  if (CloudLoading::_instence) CloudLoading::_instence->CloseLayer();
  Sequence().Append(ScaleTo(thisLayer, 0.f, 0.2f)).Append(ScaleTo(thisLayer, 1.f, 0.2f)).Unscaled();
}

void CloudPop::ShowResult(Notice notice) {
  if (!_instence) return;
  _instence->OpenThisLayer(notice);
  _instence->buttonCloudCancel2_F();
}

void CloudPop::Ask(Way way, const char* question) {
  PlayBigClick();
  CurChooseType = way;
  CloudConfirmText2->SetText(question);
  CloudTwoPanel->Show(true);
}

void CloudPop::OnCloudUpButton() { Ask(Up, "@CloudConfirmTextUP"); }
void CloudPop::OnCloudDownButton() { Ask(Down, "@CloudConfirmTextDown"); }

void CloudPop::buttonCloudConfirm2_F() {
  if (CurChooseType == None) return CloudTwoPanel->Show(false);
  if (CloudLoading::_instence) CloudLoading::_instence->OpenLayer();
  if (CurChooseType == Up)
    OnlineDataManage::_instance->SaveOnlineByButton();
  else
    OnlineDataManage::_instance->LoadOnlineByButton();
}

void CloudPop::buttonCloudCancel2_F() {
  CurChooseType = None;
  CloudTwoPanel->Show(false);
}

void CloudPop::OnRestartButton() { SdkHolder::ExitGame(); }
