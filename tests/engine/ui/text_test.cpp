#include "engine/ui/Text.h"

#include <gtest/gtest.h>

#include "engine/ui/TextLayout.h"

using namespace std::string_literals;

namespace {

std::vector<std::string> Lines(const TextLayout& layout) {
  std::vector<std::string> lines;
  float pen = -1;
  for (size_t i = 0; i < layout.letters.size(); i++) {
    const auto& letter = layout.letters[i];
    if (letter.pen.y > pen + 1) lines.emplace_back(), pen = letter.pen.y;
    const size_t to =
        i + 1 < layout.letters.size() ? layout.letters[i + 1].glyph.from : layout.plain.size();
    lines.back() += layout.plain.substr(letter.glyph.from, to - letter.glyph.from);
  }
  return lines;
}

TEST(TextLayout, LinesBreakWhereEachScriptAllowsIt) {
  const struct {
    const char* text;
    float width;
    std::vector<std::string> lines;
  } cases[] = {
      {"Zombies come at night", 170, {"Zombies ", "come at ", "night"}},
      {"僵尸来了，快跑！", 125, {"僵尸来", "了，快", "跑！"}},  // no line begins with such a mark
      {"Un gros boum !", 170, {"Un gros ", "boum !"}},
      {"Zombies come at night again", 400, {"Zombies come ", "at night again"}},  // no lonely word
      {"小心脚下，打开所有宝箱！", 340, {"小心脚下，", "打开所有宝箱！"}},  // rather after a comma
      {"좀비가 온다", 100, {"좀비가 ", "온다"}},
      {"one\ntwo", 500, {"one\n", "two"}},
      {"Donaudampfschiff", 160, {"Donauda", "mpfschiff"}},  // a word longer than the line
  };
  TextLook look;
  look.wrap = true, look.fit = false;
  for (const auto& c : cases)
    EXPECT_EQ(Lines(LayOut(c.text, look, {c.width, 400})), c.lines) << c.text;
}

TEST(TextLayout, AWideTextShrinksToSixtyPercentAndThenBreaks) {
  TextLook look;
  const float whole = PreferredSize("Rocket launcher", look).x;
  EXPECT_FLOAT_EQ(LayOut("Rocket launcher", look, {whole + 1, 40}).size, 30);
  const TextLayout smaller = LayOut("Rocket launcher", look, {whole * 0.8f, 40});
  EXPECT_NEAR(smaller.size, 24, 0.1f);
  EXPECT_EQ(smaller.lines, 1);
  const TextLayout broken = LayOut("Rocket launcher", look, {whole * 0.4f, 40});
  EXPECT_FLOAT_EQ(broken.size, 18);
  EXPECT_EQ(broken.lines, 2);
  EXPECT_EQ(LayOut("Achievements", look, {PreferredSize("Achievements", look).x * 0.5f, 40}).lines,
            1);  // no word is torn
}

TEST(TextLayout, WhatHasNoPictureDrawsNoBox) {
  const struct {
    std::string text, shown;
    int lines = 1;
  } cases[] = {
      {"one\r\ntwo\rthree\u2028four", "one\ntwo\nthree\nfour", 4},
      {"a\tb", "a b"},
      {"a\0\x1b\x7f\u0085\u200b\ufeff\u202eb"s, "ab"},
      {"Añ僵\u3000보", "Añ僵\u3000보"},
      {"Hi \U0001F600, \u0633\u0644\u0627\u0645!", "Hi , !"},  // no font of ours has these
  };
  for (const auto& c : cases)
    for (const bool rich : {true, false}) {
      TextLook look;
      look.rich = rich;
      const TextLayout layout = LayOut(c.text, look, vec2(0));
      EXPECT_EQ(layout.plain, c.shown);
      EXPECT_EQ(layout.lines, c.lines) << c.shown;
      for (const auto& letter : layout.letters)
        EXPECT_NE(letter.glyph.id, 0u) << "a box in " << c.shown;
    }
}

TEST(CountingText, RunsThroughAmountsThatAreWrittenDifferently) {
  const struct {
    const char *from, *to, *halfWay;
  } cases[] = {{"610", "735", "672"},
               {"9", "10", "10"},
               {"6K", "5680", "5840"},
               {"990", "1.2K", "1.1K"},
               {"1.5M/2M", "1.7M/2M", "1.6M/2M"},
               {"20 <color=#00f037>[110%]</color>", "30 <color=#00f037>[110%]</color>",
                "25 <color=#00f037>[110%]</color>"},
               {"MAX", "12", "12"},
               {"12", "12 left", "12 left"},
               {"", "7", "7"}};
  for (const auto& c : cases) EXPECT_EQ(Text::Between(c.from, c.to, 0.5), c.halfWay) << c.from;
}

TEST(TextLayout, ColourMarksNestAndTakeNoRoom) {
  TextLook look;
  const std::string marked = "[<color=#FF312D>4<color=green>5</color></color>/50]";
  EXPECT_FLOAT_EQ(PreferredSize(marked, look).x, PreferredSize("[45/50]", look).x);
  const TextLayout layout = LayOut(marked, look, {400, 40});
  EXPECT_EQ(layout.plain, "[45/50]");
  std::vector<int> colors;
  for (const auto& letter : layout.letters) colors.push_back(letter.color);
  EXPECT_EQ(colors, (std::vector<int>{-1, 0, 1, -1, -1, -1, -1}));
  EXPECT_EQ(layout.colors.at(0), ColorFrom("#FF312D"));
}

}  // namespace
