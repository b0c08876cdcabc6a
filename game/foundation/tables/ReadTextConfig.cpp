#include "game/foundation/tables/ReadTextConfig.h"

#include <algorithm>
#include <pugixml.hpp>
#include <regex>

#include "engine/content/Blueprint.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Letters.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/HelperParseString.h"

REGISTER(ReadTextConfig, Component)

namespace {

std::string PlaceOf(std::string_view group, std::string_view key) {
  std::string place(group);
  return place.append("\n").append(key);
}

}  // namespace

void ReadTextConfig::ReadLanguages() {
  if (!languages.empty()) return;
  DataStruct::ReadTable<MenuLanguage>(
      "Json/Languages", [](MenuLanguage& row) { languages.push_back(std::move(row)); });
}

void ReadTextConfig::Created() {
  _instance = this;
  ReadLanguages();
  Text::translate = [](const std::string& key) { return ::GetText("UI", key); };
}

void ReadTextConfig::Started() {
  if (TextTableDic.empty()) UseLanguage(Device().language);  // no profile has chosen
}

void ReadTextConfig::UseLanguage(int32_t code) {
  if (code == language_ && !TextTableDic.empty()) return;
  language_ = code;
  letters::SetLanguage(code);
  ReadTextConfigFile(path);
}

const ReadTextConfig::MenuLanguage* ReadTextConfig::Find(int32_t code) {
  if (code == Language::ChineseSimplified) code = Language::Chinese;
  const auto found = std::ranges::find(languages, code, &MenuLanguage::code);
  return found == languages.end() ? nullptr : &*found;
}

int ReadTextConfig::PlaceOfLanguage(int32_t code) {
  const MenuLanguage* found = Find(code);
  return found ? static_cast<int>(found - languages.data()) : 0;
}

void ReadTextConfig::ChangeLanguage(int type) {
  if (type < 0 || type >= static_cast<int>(languages.size())) return;
  UseLanguage(languages[type].code);
  languageChanged();
}

void ReadTextConfig::ReadTextConfigFile(const std::string& filename) {
  ReadLanguages();
  TextTableDic.clear();
  pugi::xml_document document;
  const auto read = document.load_file((ContentFolder() + "/" + filename + ".xml").c_str());
  if (!read) return Error(filename, "{} at character {}", read.description(), read.offset);

  const MenuLanguage* language = Find(language_);
  for (const pugi::xml_node& text : document.child("root").children()) {
    const char* words = language ? text.attribute(language->column.c_str()).value() : "";
    TextTableDic.emplace(  // of two equal keys the first counts
        PlaceOf(text.attribute("Type").value(), text.attribute("KEY").value()),
        *words ? words : text.attribute("Eng").value());
  }
}

std::string ReadTextConfig::GetText(const std::string& _type, const std::string& _key) const {
  const auto text = TextTableDic.find(PlaceOf(_type, _key));
  return text != TextTableDic.end() ? text->second : "错误文本:" + _type + ":" + _key;
}

bool ReadTextConfig::Has(const std::string& group, const std::string& key) const {
  return TextTableDic.contains(PlaceOf(group, key));
}

std::optional<std::string> TextIn(int32_t language, const std::string& key) {
  ReadTextConfig texts;
  texts.UseLanguage(language);
  return texts.Has("UI", key) ? std::optional(texts.GetText("UI", key)) : std::nullopt;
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

const ReadTextConfig::MenuLanguage& ReadTextConfig::Spoken() {
  static const MenuLanguage none;
  const MenuLanguage* language = _instance ? Find(_instance->language()) : nullptr;
  if (!language) language = Find(Language::English);
  return language ? *language : none;
}

int ReadTextConfig::FormFor(int64_t number) {
  const std::vector<std::string>& forms = Spoken().forms;
  const std::string digits = std::to_string(number);
  const auto form = std::ranges::find_if(forms, [&](const std::string& numbers) {
    return std::regex_search(digits, std::regex(numbers));
  });
  return static_cast<int>(form - forms.begin());
}

std::string WithPlural(std::string text, int64_t number) {
  size_t open;
  while ((open = text.find('[')) != text.npos) {
    const size_t close = text.find(']', open);
    if (close == text.npos) break;
    std::string forms = text.substr(open + 1, close - open - 1);
    for (int left = ReadTextConfig::FormFor(number); left > 0; left--)
      forms.erase(0, forms.find('/') + 1);
    text.replace(open, close - open + 1, forms.substr(0, forms.find('/')));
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
