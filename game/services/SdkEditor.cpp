#include "game/services/SdkEditor.h"

#include <algorithm>
#include <array>

#include "engine/content/Json.h"
#include "engine/platform/Build.h"
#include "game/services/SdkId.h"
#include "game/services/SdkTools.h"

namespace {
void Answer(const SdkCallback& callback, int code, const std::string& text) {
  if (callback) callback(code, text);
}
}  // namespace

bool SdkEditor::IsInUse() { return Build::Flag("standAloneServices"); }

void SdkEditor::ClickAd(const std::string& placement,
                        const std::function<void(int, const std::string&)>& callback) {
  callback(1, placement);
}
void SdkEditor::BuyProductId(const SdkCallback& callback) { Answer(callback, 1, "Success"); }
void SdkEditor::BuyProductIdActivity(const SdkCallback& callback) {
  Answer(callback, 1, "TestUser");
}
void SdkEditor::SaveToCloud(const SdkCallback& callback) { Answer(callback, 2, ""); }
void SdkEditor::LoadFromCloud(const SdkCallback& callback) { Answer(callback, 1, ""); }

void SdkEditor::FbLogin(const SdkCallback& callback) {
  const std::string user =
      ToJson(FbUserdata{.nickname = "nickname", .email = "email", .language = "CH"});
  Sdk::SaveData::Save("FbUser", user);
  Answer(callback, 1, user);
}

void SdkEditor::ALogin(SdkCallback callback) { SdkHelper::MoniLogin(std::move(callback)); }

bool SdkEditor::IsChannel() {
  constexpr std::array others{"Toutiao", "_default_", "mj", "kuaishou", "duoku", "mirelo"};
  return std::find(others.begin(), others.end(), SdkId::Channel) == others.end();
}
