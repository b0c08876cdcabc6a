// What is announced and for sale today. It changes often, so here is no word of what that is: all
// of it has to be understood, in both editions.
#include "engine/platform/ParseJson.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/start/LoadingScene.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/LocalPeer.h"
#include "tests/support/Menu.h"

namespace {

struct ServiceContent : MenuTest, testing::WithParamInterface<const char*> {
  ~ServiceContent() override { answersOfTests = kept_; }

  static size_t Written(const std::string& name) {
    return ParseJson(ReadFile(ContentPath("Service/" + name + ".json")).value()).size();
  }

 private:
  const std::filesystem::path kept_ = std::exchange(answersOfTests, {});
};

TEST_P(ServiceContent, IsUnderstood) {
  if (GetParam() == std::string("Chinese")) UseChineseEdition();
  UseLocalPeer();
  for (const int stage : {1001, 1002, 1003}) Player().AddPastStage(stage);
  const LogRecorder log;
  LoadingScene().GetHttpReuest();
  drive::Seconds(1);
  OpenMenu();
  for (const LogLine& line : log.Lines())
    if (line.level >= LogLevel::Warn) ADD_FAILURE() << line.text;
  EXPECT_EQ(Player().activitiesRes.listKestromActivity.size(), Written("GetActivitiesWithChannel"));
  const auto& news = Player().anoncementRps.listAnoncement;
  EXPECT_EQ(news.size(), Written("GameAnoncementsWithChannel"));
  for (const Anoncement& one : news)
    for (const std::string& words : {one.title.value_or(""), one.anoncementinfo.value_or("")})
      EXPECT_FALSE(words.empty() ||
                   (words[0] == '@' && GetText("UI", words.substr(1)).starts_with("错误文本")))
          << one.anoncementid.value_or("") << ": " << words;
}
INSTANTIATE_TEST_SUITE_P(, ServiceContent, testing::Values("Chinese", "Overseas"),
                         [](const auto& edition) { return edition.param; });

}  // namespace
