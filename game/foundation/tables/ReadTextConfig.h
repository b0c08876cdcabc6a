// Every text that the game shows, in the language of the moment. Words of content that read "@KEY"
// follow a change of language by themselves; screens that put texts together fill again:
//
//   ReadTextConfig::languageChanged.Add(this, &ThisScreen::SetData);
#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/object/Event.h"
#include "engine/platform/Device.h"

class ReadTextConfig : public Component {
 public:
  static inline Ref<ReadTextConfig> _instance;
  static inline Event<> languageChanged;

  struct MenuLanguage {
    std::string label;
    int32_t code = 0;    // a system-language code
    std::string column;  // of the table; what it lacks there reads English
    // Which of the forms in [chest/chests] goes with a number: the first whose pattern its digits
    // match, or else the last.
    std::vector<std::string> forms;
    std::string comma = ", ";   // between the things of a list
    std::string decimal = ".";  // 2.5
    std::string percent = "%";  // behind a number
    FIELDS(label, code, column, forms, comma, decimal, percent)
  };
  static inline std::vector<MenuLanguage> languages;  // in the order of the settings screen
  static void ReadLanguages();
  static int PlaceOfLanguage(int32_t code);  // among them; 0 for one that is not there
  static const MenuLanguage& Spoken();
  static int FormFor(int64_t number);

  void Created() override;
  void Started() override;

  // A text that is not there reads 错误文本:group:key, so that it shows on the screen.
  std::string GetText(const std::string& _type, const std::string& _key) const;
  void ChangeLanguage(int type);   // by its place in `languages`
  void UseLanguage(int32_t code);  // tells nobody
  int32_t language() const { return language_; }
  void ReadTextConfigFile(const std::string& filename);
  bool Has(const std::string& group, const std::string& key) const;

 private:
  static const MenuLanguage* Find(int32_t code);

  std::string path = "Xml/文本表";
  std::unordered_map<std::string, std::string> TextTableDic;  // by group and key
  int32_t language_ = 41;                                     // a system-language code
};

// The same for everybody who shows a text: GetText("UI", "LOADING").
inline std::string GetText(const std::string& group, const std::string& key) {
  return ReadTextConfig::_instance ? ReadTextConfig::_instance->GetText(group, key) : std::string();
}

// A text of the group "UI" before the tables are read, or after. None: it is missing.
std::optional<std::string> TextIn(int32_t language, const std::string& key);

// A text of the group "UI", which has an example of each number in double quotes.
std::string GetTextWith(const char* key, std::initializer_list<int> numbers);

// "{n} [chest/chests]": the form that goes with the number.
std::string WithPlural(std::string text, int64_t number);

// Words are longer in some languages than in others: screens ask before they size them.
bool Speaks(std::initializer_list<Language> languages);
bool SpeaksChinese();
// The letters' size for those that need another one: ByLanguage({{Japanese, 45}, {Korean, 53}},
// 50). Chinese stands for both its scripts.
float ByLanguage(std::initializer_list<std::pair<Language, float>> sizes, float otherwise);
