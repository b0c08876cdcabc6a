// The save-file service. Each manager keeps its progress in one small enciphered file of its own,
// written whole at every change. A damaged file is kept aside and reads as none, so that its
// manager starts with its defaults instead of overwriting what may still be rescued.
#pragma once
#include <optional>
#include <string>

#include "engine/content/Json.h"
#include "engine/object/Component.h"
#include "engine/platform/Log.h"

class WriteReadDJsonData : public Component {
 public:
  static inline Ref<WriteReadDJsonData> _instance;

  std::optional<std::string> LoadJsonFromFile(const std::string& filename);
  // On an error the old file stays. The last argument changes nothing; callers name it by habit.
  void ForceSaveJson(const std::string& JsonStr, const std::string& filename,
                     bool bNotUploadCloud = false);

  void SetAside(const std::string& filename);  // the text is sound, but no such record

  void Created() override;
  // Set by SdkFuc, the way to the outside services, which joins the save service on its object.
  static inline void (*whenCreated)(SceneObject* object) = nullptr;
};

// A manager's record from its file. False, and the record as it was: there is none, or a damaged
// one.
template <class T>
bool LoadRecord(const std::string& filename, T& record) {
  const auto text = WriteReadDJsonData::_instance->LoadJsonFromFile(filename);
  std::string error;
  if (!text || FromJson(*text, record, Nulls::Ignored, &error)) return text.has_value();
  Error(filename, "{}", error);
  WriteReadDJsonData::_instance->SetAside(filename);
  return false;
}

template <class T>
void SaveRecord(const std::string& filename, const T& record) {
  const std::string text = ToJson(record);
  WriteReadDJsonData::_instance->ForceSaveJson(text, filename);
  Debug(filename, "SAVE DATA:{}", text);
}
