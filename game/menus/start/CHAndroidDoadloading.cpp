#include "game/menus/start/CHAndroidDoadloading.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Json.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/ParseNumber.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/menus/popups/ChangeTimePop.h"
#include "game/services/SdkHolder.h"

REGISTER(CHAndroidDoadloading, Component)

namespace {
constexpr const char* kUpdateLayer = "CHAndroidDoadloading";
constexpr const char* kProgress = "更新进度：{}/{}";

ChangeTimePop::Notice NoticeOf(WebReply::Fault fault) {
  if (fault == WebReply::Fault::Disk) return ChangeTimePop::NoRoomForUpdate;
  return fault == WebReply::Fault::Seal ? ChangeTimePop::ForgedUpdate : ChangeTimePop::UpdateFailed;
}
}  // namespace

void CHAndroidDoadloading::SetData(const std::string& msg) {
  const JsonNode update = JsonNode::Parse(msg);
  downloadUrl = update["linkurl"].Text();
  version_ = update["versionCode"].Integer();
  textUpdateDesc->SetText(update["msg"].Text());
  ShowDownload(false);
}

void CHAndroidDoadloading::ShowDownload(bool runs) {
  slider->fill = 0;
  progress->Show(runs);
  textDownloadTips->object->Show(runs);
  buttonDownload->object->Show(!runs);
}

void CHAndroidDoadloading::OnClickButtonDownload() {
  PlayBigClick();
  if (!SdkHolder::IsChiese()) return SdkHolder::AssessApp();
  if (downloadUrl.empty()) {
    Info(kUpdateLayer, "=> 下载链接不可用：downloadUrl = {}", downloadUrl);
    return ChangeTimePop::_instence->OpenLayer_New(ChangeTimePop::NoUpdate);
  }
  ShowDownload(true);
  textDownloadTips->SetText(fmt::format(kProgress, "-", "-"));
  ExecDownloadAndInstall(downloadUrl);
}

void CHAndroidDoadloading::ExecDownloadAndInstall(const std::string& url) {
  const std::string folder = PrivateFolder() / "Download";
  SdkHolder::DownloadFileAndSave(
      url, version_, folder, {this, &CHAndroidDoadloading::OnCurrentDownloadProgress},
      {this, [this, folder](const std::string& path, WebReply::Fault fault) {
         if (!path.empty()) {
           textDownloadTips->SetText("更新完成！\n" + folder);
           return SdkHolder::InstallAPK(path);
         }
         Warn(kUpdateLayer, "=> 下载文件失败！");
         ShowDownload(false);
         ChangeTimePop::_instence->OpenLayer_New(NoticeOf(fault));
       }});
}

void CHAndroidDoadloading::OnCurrentDownloadProgress(const std::string& total, uint64_t now,
                                                     float part) {
  slider->fill = std::clamp(part, 0.f, 1.f);
  textDownloadTips->SetText(
      fmt::format(kProgress, ByteConversionGBMBKB(static_cast<int64_t>(now)),
                  ByteConversionGBMBKB(ParseNumber<int64_t>(total).value_or(0))));
}

std::string CHAndroidDoadloading::ByteConversionGBMBKB(int64_t size) {
  constexpr int GB = 1 << 30, MB = 1 << 20, KB = 1 << 10;
  if (size < KB) return fmt::format("{}Byte", size);
  const auto [unit, name] = size >= GB   ? std::pair(GB, "GB")
                            : size >= MB ? std::pair(MB, "MB")
                                         : std::pair(KB, "KB");
  const float count = static_cast<float>(size) / static_cast<float>(unit);
  return fmt::format("{}{}", std::nearbyint(double{count} * 100) / 100, name);
}
