// What would cost players their progress, or the way to the next update, is never packed.
#include <gmock/gmock.h>

#include "tests/support/ReleaseKeys.h"
#include "tests/support/TestMachine.h"

using testing::HasSubstr;

namespace {
class Release : public TestMachine {
 protected:
  const std::string folder = PrivateFolder() / "release", kKey = "0123456789abcdef0123456789abcdef";

  // Runs inside the folder because the script gets a bare file name. Joining stderr to stdout puts
  // a refusal into text as well. Empty settings pass no file name, which asks for a trial package.
  Output Pack(const std::string& settings = "release.json") {
    return OutputOf("cd " + Quoted(folder) + " && python3 " +
                    Quoted(ProjectPath("packaging/settings.py")) + " content " + settings +
                    " 2>&1");
  }
  // The value goes in as it stands, so the caller adds the quotes of a text; without them 2 would
  // be a number. With saveKey the name stands twice, and the cases below count on the later one
  // being judged.
  std::string With(const std::string& name, const std::string& value) const {
    return R"({"saveKey": ")" + kKey + R"(", ")" + name + "\": " + value + "}";
  }
};

TEST_F(Release, TakesTheKeysThatTheDocsMake) {
  MakeReleaseKeys(folder);
  EXPECT_EQ(Pack().text, Build::Text("version"));
  EXPECT_EQ(ReadFile(folder + "/content/release.json"), ReadFile(folder + "/release.json"));
}

// A copy of the project from before the first release has no updateKey, but may have been given
// the keys.
TEST_F(Release, NeverMakesNewKeysInPlaceOfOthers) {
  MakeReleaseKeys(folder);
  const auto settings = ReadFile(folder + "/release.json"),
             key = ReadFile(folder + "/update-key.pem");
  EXPECT_EQ(MakeReleaseKeys(folder), "");
  EXPECT_EQ(ReadFile(folder + "/release.json"), settings);
  EXPECT_EQ(ReadFile(folder + "/update-key.pem"), key);
  EXPECT_THAT(Pack().text, HasSubstr("\"updateKey\" is not the public half"));
}

// A game out there takes no update whose number is not above its own.
TEST_F(Release, CountsOnFromTheLastOne) {
  MakeReleaseKeys(folder);
  // The commands come out of the docs themselves, so the test fails as soon as the documented
  // steps stop leading to version 1.0.1 and a versionCode one higher.
  Shell("cd " + Quoted(folder) + "\n" + ExampleAfter("**1. The numbers.**", "docs/release.md"));
  const JsonNode made = JsonNode::Parse(*ReadFile(folder + "/content/build.json"));
  EXPECT_EQ(made["versionCode"].Integer(), Build::Int("versionCode") + 1);
  EXPECT_EQ(Pack().text, "1.0.1");
}

TEST_F(Release, IsRefusedWithWhatIsWrong) {
  MakeReleaseKeys(folder);
  // Each pair holds the whole release.json and a part of the expected message. kKey has 32
  // characters and substr(1) leaves 31; with a blank added it is 32 again, so the length alone
  // would not give it away. In the earlierSaveKeys case the blank parts two keys, and the second,
  // "old", has 3.
  const std::pair<std::string, std::string> cases[] = {
      {"", "release.json cannot be read"},
      {"{\n\"saveKey\": \"" + kKey + "\",\n}", "line "},
      {"{}", "\"saveKey\" has to be one of its own"},
      {With("savekey", "\"\""), "\"savekey\" is no setting of the game: write \"saveKey\""},
      {With("versionCode", "\"2\""), "\"versionCode\" has to be a number without quotes"},
      {With("version", "\"v2\""), "\"version\" is \"v2\""},
      {With("saveKey", "\"" + kKey.substr(1) + "\""), "\"saveKey\" has 31 characters"},
      {With("saveKey", "\"" + kKey.substr(1) + " \""), "\"saveKey\" has a blank"},
      {With("earlierSaveKeys", "\"" + kKey + " old\""), "\"earlierSaveKeys\" has 3 characters"},
      {With("updateKey", "\"\""), "\"updateKey\" is not the public half"}};
  for (const auto& [settings, said] : cases) {
    WriteFile(folder + "/release.json", settings);
    const Output refused = Pack();
    EXPECT_NE(refused.status, 0) << settings;
    EXPECT_THAT(refused.text, HasSubstr(said));
    // Without its first character the key is found in a message that quotes the whole key as well
    // as in one that quotes the shortened key.
    EXPECT_THAT(refused.text, Not(HasSubstr(kKey.substr(1)))) << "keys are secrets";
  }
  EXPECT_FALSE(std::filesystem::exists(folder + "/content/release.json"));
}

// content/build.json is packed too.
TEST_F(Release, IsRefusedWithABuildThatTheGameWouldNotUnderstand) {
  MakeReleaseKeys(folder);
  const std::string file = folder + "/content/build.json", good = *ReadFile(file);
  // Text to replace, replacement, message. The first case puts a quoted versionCode before the old
  // number, which becomes the value of ageState, so the file still parses.
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"\"versionCode\": ", "\"versionCode\": \"2\", \"ageState\": ",
       "\"versionCode\" has to be a number"},
      {"\"online\": false", "\"online\": \"true\"", "\"online\" has to be true or false"},
      {"\"online\"", "\"onlin\"", "\"onlin\" is no setting of the game: write \"online\""}};
  for (const auto& [from, to, said] : cases) {
    std::string bad = good;
    // Starts from the good text each time, so the mistakes don't add up. If build.json no longer
    // has the text, replace throws at npos instead of letting the case check nothing.
    WriteFile(file, bad.replace(bad.find(from), from.size(), to));
    for (const char* settings : {"release.json", ""}) {
      const Output refused = Pack(settings);
      EXPECT_NE(refused.status, 0) << to;
      EXPECT_THAT(refused.text, HasSubstr(said));
    }
  }
}

// A fresh clone has none. New ones would refuse what players have saved, and sign no update for
// them.
TEST_F(Release, IsNeverPackedWithoutItsKeys) {
  MakeReleaseKeys(folder);
  Shell("cd " + Quoted(folder) + " && mkdir away && mv release.json update-key.pem away");
  EXPECT_THAT(Pack().text, HasSubstr("release.json cannot be read"));
  Shell("cd " + Quoted(folder) + " && cp away/release.json .");
  EXPECT_THAT(Pack().text, HasSubstr("update-key.pem is missing"));
  // A new key of the right kind is not enough: updateKey still belongs to the one that was moved
  // away.
  Shell("cd " + Quoted(folder) +
        " && openssl ecparam -name prime256v1 -genkey -noout -out update-key.pem");
  EXPECT_THAT(Pack().text, HasSubstr("\"updateKey\" is not the public half"));
  EXPECT_EQ(Pack("").text, Build::Text("version")) << "a trial package";
}
}  // namespace
