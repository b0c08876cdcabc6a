#include "game/foundation/ReadTextConfig.h"

#include <pugixml.hpp>

#include "engine/content/Blueprint.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"

REGISTER(ReadTextConfig, Component)

namespace {

const char* ColumnOf(int32_t language) {
  switch (language) {
    case Language::Chinese: case Language::ChineseSimplified: return "Chiese";
    case Language::ChineseTraditional: return "Che";
    case Language::French: return "Fre";
    case Language::German: return "Ger";
    case Language::Italian: return "Ita";
    case Language::Japanese: return "Jap";
    case Language::Korean: return "Kor";
    case Language::Portuguese: return "Por";
    case Language::Russian: return "Rus";
    default: return "Eng";
  }
}

std::string PlaceOf(std::string_view group, std::string_view key) {
  std::string place(group);
  return place.append("\n").append(key);
}

}  // namespace

void ReadTextConfig::Started() { UseLanguage(Device().language); }

void ReadTextConfig::UseLanguage(int32_t code) {
  language_ = code;
  ReadTextConfigFile(path);
}

void ReadTextConfig::ChangeLanguage(int type) {
  static const Language menu[] = {Language::ChineseTraditional, Language::English, Language::Korean, Language::Japanese,
                                  Language::Chinese, Language::Russian, Language::Italian, Language::German,
                                  Language::French, Language::Portuguese, Language::Spanish};
  UseLanguage(type >= 0 && type < static_cast<int>(std::size(menu)) ? menu[type] : language_);
}

void ReadTextConfig::ReadTextConfigFile(const std::string& filename) {
  TextTableDic.clear();
  pugi::xml_document document;
  const auto read = document.load_file((ContentFolder() + "/" + filename + ".xml").c_str());
  if (!read) return Error(filename, "{} at character {}", read.description(), read.offset);

  const char* column = ColumnOf(language_);
  for (const pugi::xml_node& text : document.child("root").children())  // of two equal keys the first counts
    TextTableDic.emplace(PlaceOf(text.attribute("Type").value(), text.attribute("KEY").value()), text.attribute(column).value());
}

std::string ReadTextConfig::GetText(const std::string& _type, const std::string& _key) const {
  const auto text = TextTableDic.find(PlaceOf(_type, _key));
  return text != TextTableDic.end() ? text->second : "错误文本:" + _type + ":" + _key;
}
