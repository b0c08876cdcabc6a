#include "game/foundation/ReadTextConfig.h"

#include <pugixml.hpp>

#include "engine/content/Blueprint.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/ui/Text.h"
#include "game/profile/PlayerDataManage.h"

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

void ReadTextConfig::Created() {
  _instance = this;
  Text::translate = [](const std::string& key) { return ::GetText("UI", key); };
}

// The profile's language; a new profile takes the machine's.
void ReadTextConfig::Started() {
  PlayerDataManage* player = PlayerDataManage::_instance;
  UseLanguage(player && player->SysTemLanguageChange() != 0 ? player->SysTemLanguageChange() : Device().language);
}

void ReadTextConfig::UseLanguage(int32_t code) {
  language_ = code;
  ReadTextConfigFile(path);
}

void ReadTextConfig::ChangeLanguage(int type) {
  static const Language menu[] = {Language::ChineseTraditional, Language::English, Language::Korean, Language::Japanese,
                                  Language::Chinese, Language::Russian, Language::Italian, Language::German,
                                  Language::French, Language::Portuguese, Language::Spanish};
  if (type < 0 || type >= static_cast<int>(std::size(menu))) return;
  UseLanguage(menu[type]);
  if (PlayerDataManage* player = PlayerDataManage::_instance) player->SetSysTemLanguageChange(menu[type]);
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
