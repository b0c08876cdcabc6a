/*
 * Turns records into JSON text and back, and reads loose text through JsonNode. Saved brings
 * together numbers, an enum, text, an optional, a list and a map of lists, all listed in FIELDS,
 * which sets their order in the text. The tests fix the exact output, the message for each kind of
 * wrong input, and that a failed read leaves the record as it was.
 */
#include "engine/content/Json.h"

#include <gtest/gtest.h>

namespace {

enum class Colour { Red = 1, Blue = 4 };

struct Piece {
  int id = 0;
  float size = 1.5f;
  FIELDS(id, size)
};

struct Saved {
  int _level = 1;
  int64_t _gold = 0;
  Colour _colour = Colour::Red;
  std::string _name;
  std::optional<std::string> _mail;
  bool _done = false;
  List<Piece> _pieces;
  Map<int, List<int>> _counts;
  FIELDS(_level, _gold, _colour, _name, _mail, _done, _pieces, _counts)
};

TEST(Json, RecordsKeepTheirFieldOrderAndComeBackAsTheyWere) {
  Saved saved;
  // This is 2^53 + 1, which a double cannot hold: a detour through one would change the last
  // digit.
  saved._gold = 9007199254740993;
  saved._colour = Colour::Blue;
  saved._name = "Zoë \"Z\" 王";
  saved._pieces.Add({7, 0.1f});
  saved._counts[30].Add(1);
  // Naming a key is enough to create its empty list, written as "4":[]. 30 stays ahead of 4, so
  // keys are not sorted by number.
  saved._counts[4];
  const std::string text = ToJson(saved);
  EXPECT_EQ(
      text,
      R"({"_level":1,"_gold":9007199254740993,"_colour":4,"_name":"Zoë \"Z\" 王","_mail":null,"_done":false,)"
      R"("_pieces":[{"id":7,"size":0.1}],"_counts":{"30":[1],"4":[]}})");
  Saved back;
  ASSERT_TRUE(FromJson(text, back));
  // Writing the record again compares all listed fields at once.
  EXPECT_EQ(ToJson(back), text);
}

TEST(Json, WrongTextLeavesTheRecordAndNamesThePlace) {
  // Several numbers would look valid after wrapping: 4294967297 is 2^32 + 1 and would become 1 in
  // an int, 18446744073709551615 is 2^64 - 1 and would become -1 in an int64_t. The range
  // therefore has to be checked before narrowing, for map keys too.
  const struct {
    const char* text;
    Nulls nulls;
    const char* error;
  } cases[] = {
      {R"({"_level":)", Nulls::Ignored, "parse error"},
      {R"([1])", Nulls::Ignored, "another kind"},
      {R"({"_pieces":[{"id":1},{"id":"x"}]})", Nulls::Ignored,
       "_pieces[1].id: expected a whole number"},
      {R"({"_level":5000000000})", Nulls::Ignored, "_level"},
      {R"({"_level":4294967297.0})", Nulls::Ignored, "_level: expected a smaller number"},
      {R"({"_gold":18446744073709551615})", Nulls::Ignored, "_gold"},
      {R"({"_counts":{"4294967297":[1]}})", Nulls::Ignored, "_counts: expected a number as key"},
      {R"({"_level":null})", Nulls::NoNumbers, "_level"},
  };
  for (const auto& c : cases) {
    Saved saved;
    // Differs from the default 1, so both a reset and a half-finished read would show.
    saved._level = 9;
    std::string error;
    EXPECT_FALSE(FromJson(c.text, saved, c.nulls, &error)) << c.text;
    EXPECT_NE(error.find(c.error), error.npos) << error;
    EXPECT_EQ(saved._level, 9);
  }
  Saved saved;
  // Without a third argument null leaves the field alone, an unknown key is skipped, and 5.0
  // counts as whole.
  EXPECT_TRUE(FromJson(R"({"_level":null,"unknown":{"a":1},"_gold":5.0})", saved));
  EXPECT_EQ(saved._level, 1);
  EXPECT_EQ(saved._gold, 5);
}

TEST(Json, TextThatWouldOverflowTheStackIsRefused) {
  // The brackets and the escaped quote inside the string are plain text and must not disturb the
  // counting of depth.
  const auto nested = [](int depth) {
    return R"({"quoted":"\"[[[","_level":)" + std::string(size_t(depth), '[') +
           std::string(size_t(depth), ']') + "}";
  };
  Saved saved;
  std::string error;
  EXPECT_FALSE(FromJson(nested(1'000'000), saved, Nulls::Ignored, &error));
  EXPECT_EQ(error, "nested too deeply");
  EXPECT_FALSE(JsonNode::Parse(nested(1'000'000)));
  EXPECT_TRUE(JsonNode::Parse(nested(90)));
}

TEST(Json, NodesReadWhatIsThereAndForgiveTheRest) {
  const JsonNode node = JsonNode::Parse(R"({"b":"12","a":{"list":[1,2.5]}})");
  EXPECT_EQ(node.KeyAt(0), "b");
  EXPECT_EQ(node["b"].Integer(), 12);
  EXPECT_EQ(node["a"]["list"][1].Number(), 2.5);
  // A missing key or index gives an empty node that can be asked further, so a chain needs no
  // check at each link.
  EXPECT_FALSE(node["a"]["nothing"][3]["x"]);
  EXPECT_FALSE(JsonNode::Parse("{oops"));
}

}  // namespace
