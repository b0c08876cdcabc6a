#include "game/foundation/tables/ReadTextConfig.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/content/Blueprint.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Letters.h"
#include "engine/ui/Text.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(ReadTextConfig, Component)

namespace {

const char* ColumnOf(int32_t language) {
  switch (language) {
    case Language::Chinese:
    case Language::ChineseSimplified:
      return "Chiese";
    case Language::ChineseTraditional:
      return "Che";
    case Language::French:
      return "Fre";
    case Language::German:
      return "Ger";
    case Language::Italian:
      return "Ita";
    case Language::Japanese:
      return "Jap";
    case Language::Korean:
      return "Kor";
    case Language::Portuguese:
      return "Por";
    case Language::Russian:
      return "Rus";
    default:
      return "Eng";
  }
}

std::string PlaceOf(std::string_view group, std::string_view key) {
  std::string place(group);
  return place.append("\n").append(key);
}

}  // namespace

const std::array<ReadTextConfig::MenuLanguage, 11> ReadTextConfig::languages = {
    {{"繁體中文", Language::ChineseTraditional},
     {"English", Language::English},
     {"한국어", Language::Korean},
     {"日本語", Language::Japanese},
     {"简体中文", Language::Chinese},
     {"Russian", Language::Russian},
     {"Italiano", Language::Italian},
     {"Deutsch", Language::German},
     {"Français", Language::French},
     {"Português", Language::Portuguese},
     {"Español", Language::Spanish}}};

void ReadTextConfig::Created() {
  _instance = this;
  Text::translate = [](const std::string& key) { return ::GetText("UI", key); };
}

void ReadTextConfig::UseProfile() {
  PlayerDataManage* player = PlayerDataManage::_instance;
  UseLanguage(player && player->SysTemLanguageChange() != 0 ? player->SysTemLanguageChange()
                                                            : Device().language);
}

void ReadTextConfig::UseLanguage(int32_t code) {
  if (code == language_ && !TextTableDic.empty()) return;
  language_ = code;
  letters::SetLanguage(code);
  ReadTextConfigFile(path);
}

int ReadTextConfig::PlaceOfLanguage(int32_t code) {
  if (code == Language::ChineseSimplified) code = Language::Chinese;
  const auto found = std::find_if(languages.begin(), languages.end(),
                                  [code](const MenuLanguage& one) { return one.code == code; });
  return found == languages.end() ? 0 : static_cast<int>(found - languages.begin());
}

void ReadTextConfig::ChangeLanguage(int type) {
  if (type < 0 || type >= static_cast<int>(languages.size())) return;
  UseLanguage(languages[type].code);
  if (PlayerDataManage* player = PlayerDataManage::_instance)
    player->SetSysTemLanguageChange(languages[type].code);
  languageChanged();
}

void ReadTextConfig::ReadTextConfigFile(const std::string& filename) {
  TextTableDic.clear();
  pugi::xml_document document;
  const auto read = document.load_file((ContentFolder() + "/" + filename + ".xml").c_str());
  if (!read) return Error(filename, "{} at character {}", read.description(), read.offset);

  const char* column = ColumnOf(language_);
  for (const pugi::xml_node& text :
       document.child("root").children())  // of two equal keys the first counts
    TextTableDic.emplace(PlaceOf(text.attribute("Type").value(), text.attribute("KEY").value()),
                         text.attribute(column).value());
}

std::string ReadTextConfig::GetText(const std::string& _type, const std::string& _key) const {
  const auto text = TextTableDic.find(PlaceOf(_type, _key));
  return text != TextTableDic.end() ? text->second : "错误文本:" + _type + ":" + _key;
}

std::string GetTextWith(const char* key, std::initializer_list<int> numbers) {
  std::string text = GetText("UI", key);
  size_t from = 0;
  for (int number : numbers) {
    const size_t open = text.find('"', from), close = text.find('"', open + 1);
    if (close == std::string::npos) break;
    const std::string digits = std::to_string(number);
    text.replace(open, close - open + 1, digits);
    from = open + digits.size();
  }
  return text;
}

bool Speaks(std::initializer_list<Language> languages) {
  const ReadTextConfig* texts = ReadTextConfig::_instance;
  return texts && std::ranges::count(languages, texts->language()) > 0;
}

bool SpeaksChinese() { return Speaks({Chinese, ChineseSimplified, ChineseTraditional}); }

float ByLanguage(std::initializer_list<std::pair<Language, float>> sizes, float otherwise) {
  for (const auto& [language, size] : sizes)
    if (language == Chinese ? SpeaksChinese() : Speaks({language})) return size;
  return otherwise;
}
