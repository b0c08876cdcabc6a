#include "game/profile/CloudPop.h"

#include "engine/platform/AtQuit.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sight.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/profile/OnlineDataManage.h"
#include "game/services/SdkHolder.h"

REGISTER(CloudLoading, UIBase)
REGISTER(CloudPopStage, UIBase)
REGISTER(CloudPop, CloudPopStage)

namespace {
std::string WordsOf(int notice) {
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
      return OnlineDataManage::_instance->WhatToChoose(notice == CloudPop::Owned);
  }
}

void CoverMenu() {
  if (CloudLoading::_instence) CloudLoading::_instence->OpenLayer();
}
}  // namespace

AT_QUIT(CloudPopStage::isGameBack = false)

// ------------------------------------------------------------------------------------- the card
void CloudPopStage::Started() {
  if (isGameBack) ShowResult(Restored);
}

void CloudPopStage::OpenThisLayer(int notice) {
  const bool isNews = IsOpen();  // not while it closes
  if (!isNews && notice != Owned) notice = Choose;
  des->SetText(WordsOf(notice));
  choices->Show(notice != Restored);
  restartButton->Show(notice == Restored);
  if (notice == Restored) pause_.emplace();
  if (!isNews) return OpenLayer();
  if (CloudLoading::_instence) CloudLoading::_instence->CloseLayer();
  Sequence().Append(ScaleTo(thisLayer, 0.f, 0.2f)).Append(ScaleTo(thisLayer, 1.f, 0.2f)).Unscaled();
}

void CloudPopStage::ShowResult(Notice notice) {
  isGameBack |= notice == Restored;
  if (isGameBack) notice = Restored;  // whatever he had asked of the cloud before
  if (!_instence) return;
  if (!_instence->IsOpen()) _instence->OpenThisLayer(notice);  // this opens it,
  _instence->OpenThisLayer(notice);                            // and this tells the news
}

void CloudPopStage::OnCloudUpButton() {
  CoverMenu();
  OnlineDataManage::_instance->SaveOnlineByButton();
}

void CloudPopStage::OnCloudDownButton() {
  CoverMenu();
  OnlineDataManage::_instance->LoadOnlineByButton();
}

void CloudPopStage::OnRestartButton() { SdkHolder::ExitGame(); }

// -------------------------------------------------------------------------- with a second question
void CloudPop::OpenThisLayer(int notice) {
  CloudPopStage::OpenThisLayer(notice);
  buttonCloudCancel2_F();
}

void CloudPop::Ask(Way way, const char* question) {
  PlayBigClick();
  CurChooseType = way;
  CloudConfirmText2->SetText(question);
  CloudTwoPanel->Show(true);
  ui::Replaces(*CloudTwoPanel->FindDeep("CloudGo"));  // it lies partly where DOWNLOAD was
}

void CloudPop::OnCloudUpButton() { Ask(Up, "@CloudConfirmTextUP"); }
void CloudPop::OnCloudDownButton() { Ask(Down, "@CloudConfirmTextDown"); }

void CloudPop::buttonCloudConfirm2_F() {
  if (CurChooseType == None) return CloudTwoPanel->Show(false);
  if (CurChooseType == Up)
    CloudPopStage::OnCloudUpButton();
  else
    CloudPopStage::OnCloudDownButton();
}

void CloudPop::buttonCloudCancel2_F() {
  CurChooseType = None;
  CloudTwoPanel->Show(false);
}
