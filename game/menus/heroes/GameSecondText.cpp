#include "game/menus/heroes/GameSecondText.h"

#include "engine/platform/Device.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"

REGISTER(GameSecondText, Component)

void GameSecondText::Started() {
  ReadTextConfig::languageChanged.Add(this, &GameSecondText::InitText);
  InitText();
}

void GameSecondText::InitText() {
  const auto fit = [](Text& text, std::initializer_list<std::pair<Language, float>> sizes) {
    text.fontSize = ByLanguage(sizes, text.fontSize);
  };
  fit(*roleplane_text, {{Chinese, 65}, {English, 70}, {Korean, 65}, {Japanese, 50}});
  fit(*uplevel_button_text, {{Chinese, 50}, {English, 50}, {Korean, 50}, {Japanese, 35}});
  fit(*advanced_button_text, {{Chinese, 50}, {English, 50}, {Korean, 50}, {Japanese, 30}});
  const float lift =
      ByLanguage({{Chinese, 8}, {English, 0}, {Korean, 8}, {Japanese, 2.5f}}, titleLift_);
  roleplane_text->object->Move({0, lift - titleLift_, 0});
  titleLift_ = lift;
}
