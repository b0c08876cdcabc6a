// Every text that the game shows, in the language of the moment. Screens ask for a group and a key;
// after a change of language they ask again.
#pragma once
#include <unordered_map>

#include "engine/object/Component.h"

class ReadTextConfig : public Component {
 public:
  static inline Ref<ReadTextConfig> _instance;

  void Created() override;
  void Started() override;

  // A text that is not there reads 错误文本:group:key, so that it shows on the screen.
  std::string GetText(const std::string& _type, const std::string& _key) const;
  void ChangeLanguage(int type);  // by its place in the settings menu, 0 to 10
  void UseLanguage(int32_t code);
  int32_t language() const { return language_; }
  void ReadTextConfigFile(const std::string& filename);

 private:
  std::string path = "Xml/文本表";
  std::unordered_map<std::string, std::string> TextTableDic;  // by group and key
  int32_t language_ = 41;                                     // a system-language code
};

// The same for everybody who shows a text: GetText("UI", "LOADING").
inline std::string GetText(const std::string& group, const std::string& key) {
  return ReadTextConfig::_instance ? ReadTextConfig::_instance->GetText(group, key) : std::string();
}
