#include "game/menus/heroes/GameSecondText.h"

#include "engine/platform/Device.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"

REGISTER(GameSecondText, Component)

namespace {
constexpr struct {
  int32_t language;
  float title, lift, levelUp, rankUp;
} kSizes[] = {{Chinese, 65, 8, 50, 50},
              {ChineseSimplified, 65, 8, 50, 50},
              {ChineseTraditional, 65, 8, 50, 50},
              {English, 70, 0, 50, 50},
              {Korean, 65, 8, 50, 50},
              {Japanese, 50, 2.5f, 35, 30}};
}  // namespace

void GameSecondText::Started() {
  ReadTextConfig::languageChanged.Add(this, &GameSecondText::InitText);
  InitText();
}

void GameSecondText::InitText() {
  for (const auto& sizes : kSizes) {
    if (sizes.language != ReadTextConfig::_instance->language()) continue;
    roleplane_text->fontSize = sizes.title;
    roleplane_text->object->Move({0, sizes.lift - titleLift_, 0});
    titleLift_ = sizes.lift;
    uplevel_button_text->fontSize = sizes.levelUp;
    advanced_button_text->fontSize = sizes.rankUp;
  }
}
