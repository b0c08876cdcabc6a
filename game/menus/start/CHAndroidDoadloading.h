// This version is too old to play: what is new, and a button that loads the newer one. It is put
// into a folder, never run; overseas the button opens the store's page.
#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Component.h"

class Button;
class Image;
class Text;

class CHAndroidDoadloading : public Component {
 public:
  // set in the scene file
  Ref<Text> textUpdateDesc, textDownloadTips;
  Ref<SceneObject> progress;  // the bar; its filling is the slider
  Ref<Image> slider;
  Ref<Button> buttonDownload;
  FIELDS(textUpdateDesc, textDownloadTips, progress, slider, buttonDownload)
  OPERATIONS(OnClickButtonDownload)

  void SetData(const std::string& msg);  // from the version check
  void OnClickButtonDownload();
  void OnCurrentDownloadProgress(const std::string& total, uint64_t now, float part);
  static std::string ByteConversionGBMBKB(int64_t size);

 private:
  void ExecDownloadAndInstall(const std::string& url);
  void ShowDownload(bool runs);

  std::string downloadUrl;
  int64_t version_ = 0;  // which is signed with the package
};
