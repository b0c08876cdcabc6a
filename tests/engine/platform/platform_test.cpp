// The layer between the game and the machine: files, ciphers, clock, settings, answers from
// outside.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <set>

#include "engine/platform/Answers.h"
#include "engine/platform/Build.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/OutsideServices.h"
#include "engine/platform/SaveCipher.h"
#include "engine/platform/Settings.h"
#include "engine/platform/WallClock.h"
#include "engine/platform/Web.h"
#include "tests/support/ExpectError.h"
#include "tests/support/TestMachine.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {
using Platform = TestMachine;

TEST(Ciphers, AgreeWithPublishedVectors) {
  const std::string aesKey =
      "\x60\x3d\xeb\x10\x15\xca\x71\xbe\x2b\x73\xae\xf0\x85\x7d\x77\x81"
      "\x1f\x35\x2c\x07\x3b\x61\x08\xd7\x2d\x98\x10\xa3\x09\x14\xdf\xf4";
  const std::string block = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  // Only the first 16 bytes, 32 hex digits, are compared: a full block of text is followed by
  // another of padding.
  EXPECT_THAT(ToHex(*EncryptAes(block, aesKey)),
              testing::StartsWith("f3eed1bdb5d2a03c064b5a7e3db181f8"));
  EXPECT_EQ(ToHex(*EncryptDes("Now is t", "\x01\x23\x45\x67\x89\xab\xcd\xef",
                              "\x12\x34\x56\x78\x90\xab\xcd\xef"))
                .substr(0, 16),
            "e5c7cdde872bf27c");
  EXPECT_EQ(ToHex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(ToHex(Sha256("abc")),
            "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  // The text comes first and the key second; swapped, the call would still compile.
  EXPECT_EQ(ToHex(HmacSha256("what do ya want for nothing?", "Jefe")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  EXPECT_EQ(ToBase64("foobar"), "Zm9vYmFy");
  EXPECT_EQ(ToBase64("foob"), "Zm9vYg==");
}

// Whatever was saved comes back byte for byte, while a wrong key, a lost character or text that is
// not UTF-8 gives nothing at all instead of garbage.
TEST_F(Platform, SavedTextComesBackWholeAndDamageIsNoticed) {
  // The last text fills one cipher block exactly, the case where padding adds a whole block more.
  // The empty one consists of padding alone.
  for (const std::string text : {"", "{\"_gold\":12}", "每日 ß 🎈", "exactly sixteen!"}) {
    const std::string saved = *EncipherSave(text);
    EXPECT_EQ(saved.find('\n'), saved.npos);
    EXPECT_EQ(FromBase64(saved)->size() % 16, 0u);
    EXPECT_EQ(DecipherSave(saved), text);
    EXPECT_EQ(DecipherSave(saved.substr(1)), std::nullopt);
    EXPECT_EQ(DecipherSave(saved, std::string(32, 'x')), std::nullopt);
  }
  const std::string latin1 = "caf\xe9 with padding";
  // The right key and sound padding, but a lone \xe9 before a space is not valid UTF-8, so the
  // text is refused after it was deciphered.
  EXPECT_EQ(DecipherSave(ToBase64(*EncryptAes(latin1, Build::Text("saveKey")))), std::nullopt);
  for (const char* bad : {"no base64!", "====", "QUJD=QUJ", "\n"})
    EXPECT_EQ(DecipherSave(bad), std::nullopt) << bad;
}

TEST_F(Platform, AFailedWriteLeavesTheOldFileAndSaysSo) {
  const auto path = PrivateFolder() / "a.json";
  ASSERT_TRUE(WriteFile(path, "old"));
  // New contents go first to a file with this ending. A directory of that name makes the write
  // fail before the old file is touched.
  std::filesystem::create_directory(path.native() + ".new");  // in the way of the file beside
  EXPECT_FALSE(WriteFile(path, "new"));
  ExpectError("a.json", 1);
  EXPECT_EQ(ReadFile(path), "old");
}

TEST_F(Platform, ANameWithoutAFolderIsWrittenWhereTheProgramWasStarted) {
  const auto before = std::filesystem::current_path();
  // The working directory belongs to the whole process, so it is put back before anything else is
  // checked.
  std::filesystem::current_path(PrivateFolder());
  EXPECT_TRUE(WriteFile("a.ogg", "sound"));
  std::filesystem::current_path(before);
  EXPECT_EQ(ReadFile(PrivateFolder() / "a.ogg"), "sound");
}

TEST_F(Platform, SettingsAreOnDiskAtOnceAndSurviveDamage) {
  Settings::Set("music", 1);
  Settings::Set("name", "零");
  EXPECT_THAT(*ReadFile(PrivateFolder() / "settings.json"), HasSubstr("零"));
  EXPECT_EQ(Settings::Int("music"), 1);
  // The value is there but is text, so the caller's default is returned.
  EXPECT_EQ(Settings::Int("name", 7), 7);
  const auto here = PrivateFolder(), elsewhere = here / "other";
  // Changing the folder and coming back makes the settings be read from disk again; without it the
  // spoilt file would go unnoticed.
  UsePrivateFolder(elsewhere);
  EXPECT_FALSE(Settings::Has("music"));
  WriteFile(here / "settings.json", "{\"music\":");
  UsePrivateFolder(here);
  EXPECT_FALSE(Settings::Has("music"));
  // The damaged file is kept under another name and not overwritten by the next Set.
  EXPECT_TRUE(std::filesystem::exists(here / "settings.json.damaged-1"));
}

TEST_F(Platform, FilesThatNestTooDeeplyAreSetAside) {
  // Correct JSON, but a million arrays deep: a parser that calls itself for each level would run
  // out of stack.
  const std::string deep =
      "{\"a\":" + std::string(1'000'000, '[') + std::string(1'000'000, ']') + "}";
  const auto here = PrivateFolder();
  for (const char* file : {"settings.json", "leaderboards.json"}) WriteFile(here / file, deep);
  UsePrivateFolder(here / "other");
  Settings::Has("music");
  UsePrivateFolder(here);
  EXPECT_FALSE(Settings::Has("a"));
  Settings::Set("music", 1);
  // The leaderboard starts empty after its file was set aside, and works again at once.
  Services().SubmitScore("guard", 5);
  EXPECT_THAT(Services().Scores("guard"), ElementsAre(5));
  for (const char* file : {"settings.json", "leaderboards.json"})
    EXPECT_TRUE(std::filesystem::exists(here / (file + std::string(".damaged-1")))) << file;
}

TEST_F(Platform, ASecondCopyOfTheGameDoesNotGetThePlayersFolder) {
  setenv("XDG_DATA_HOME", PrivateFolder().c_str(), 1);
  // Tries the start in a forked copy and reads the outcome from its exit code. The copy leaves by
  // _exit, so it runs none of the test program's own clean-up.
  const auto mayStart = [] {
    const pid_t copy = fork();
    if (copy == 0) try {
        UsePlayersFolder();
        _exit(0);
      } catch (const std::exception&) {
        _exit(1);
      }
    int status = -1;
    waitpid(copy, &status, 0);
    return status == 0;
  };
  EXPECT_TRUE(mayStart());
  int begun[2];
  ASSERT_EQ(pipe(begun), 0);
  const pid_t leaving = fork();
  if (leaving == 0) {
    UsePlayersFolder();
    // Closing the pipe is the signal that this copy now has the folder. It keeps it for another
    // 100 ms and then ends.
    close(begun[0]), close(begun[1]);
    usleep(100'000);
    _exit(0);
  }
  // The parent's own writing end must go first, or the read below would never see the end of the
  // pipe.
  close(begun[1]);
  char none;
  EXPECT_EQ(read(begun[0], &none, 1), 0);
  close(begun[0]);
  UsePlayersFolder();  // who starts the game again at once waits until it has ended
  waitpid(leaving, nullptr, 0);
  // Now this process holds the folder, so a further copy is turned away.
  EXPECT_FALSE(mayStart());
  EXPECT_TRUE(WriteFile(PrivateFolder() / "a.json", "ours"));
  unsetenv("XDG_DATA_HOME");
}

TEST_F(Platform, ThePlayersFolderIsTheSameWhereverTheGameIsStarted) {
  // Copied into a string, because the pointer from getenv need not survive the setenv below.
  const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
  setenv("HOME", "/home/ann", 1);
  // Empty, relative or with a tilde that no shell has expanded: none is an absolute path, so the
  // default under HOME is used.
  for (const char* told : {"", "data", "~/data"}) {
    setenv("XDG_DATA_HOME", told, 1);
    EXPECT_EQ(PlayersFolder(), "/home/ann/.local/share/box-squad") << told;
  }
  unsetenv("XDG_DATA_HOME");
  setenv("HOME", home.c_str(), 1);
}

TEST_F(Platform, OtherUsersReachNoSave) {
  const auto rights = [](const std::filesystem::path& path) {
    return static_cast<int>(std::filesystem::status(path).permissions());
  };
  EXPECT_EQ(rights(PrivateFolder()), 0700);
  setenv("XDG_DATA_HOME", PrivateFolder().c_str(), 1);
  std::filesystem::create_directory(PlayersFolder());
  // The folder exists already and is open to everyone; taking it over must narrow its rights and
  // not only set them on new ones.
  std::filesystem::permissions(PlayersFolder(), std::filesystem::perms{0777});  // an older game's
  UsePlayersFolder();
  EXPECT_EQ(rights(PlayersFolder()), 0700);
  WriteCached(PrivateFolder() / "copy", "settings");
  EXPECT_EQ(rights(PrivateFolder() / "copy"), 0600);
  unsetenv("XDG_DATA_HOME");
}

TEST_F(Platform, DatesHaveOneForm) {
  // Local time runs 120 minutes ahead of UTC, so half past midnight on 1 March is still 22:30 on
  // 28 February there.
  StopClock(DateOf(2026, 3, 1, 0, 30), 120);
  EXPECT_EQ(UtcSeconds(), 1772317800);  // 2026-02-28 22:30 UTC
  EXPECT_EQ(DateText(LocalNow()), "2026-03-01 00:30:00");
  EXPECT_EQ(ToLocal(UtcMilliseconds()), LocalNow());
  MoveClock(24h);
  EXPECT_EQ(Midnight(LocalNow()), DateOf(2026, 3, 2));
  // 2024 is a leap year; the same day in 2025 stands among the refused ones below, beside an hour
  // of 24, missing zeros and slashes.
  EXPECT_EQ(ParseDate("2024-02-29 23:59:59"), DateOf(2024, 2, 29, 23, 59, 59));
  for (const char* bad : {"", "2025-02-29 00:00:00", "2025-01-01 24:00:00", "2025-1-1 00:00:00",
                          "2025/01/01 00:00:00"})
    EXPECT_EQ(ParseDate(bad), std::nullopt) << bad;
}

TEST_F(Platform, AWaitIsAsLongWhenTheClocksChangeAndADayIsNot) {
  // Clocks go forward on the last Sunday of March and back on the last Sunday of October. tzset
  // makes the C library take up the new rule.
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  const struct {
    UtcTime evening;
    std::chrono::hours day;
  } nights[] = {{std::chrono::sys_days(2026y / 3 / 28) + 22h, 23h},
                {std::chrono::sys_days(2026y / 10 / 24) + 21h, 25h}};
  // Both evenings are 23:00 local time, 22:00 UTC in winter time and 21:00 in summer time. The
  // next day begins an hour later and lasts 23 or 25 hours.
  for (const auto& [evening, day] : nights) {
    for (auto later = 0min; later < 5h; later += 10min) {
      StopClock(evening + later);
      // Going from 23:00 through the change in steps of ten minutes. In October the hour from 2 to
      // 3 comes twice, so one text fits two moments, and the one an hour ahead must be meant.
      EXPECT_EQ(ParseMoment(DateText(UtcNow() + 1h)), UtcNow() + 1h) << DateText(LocalNow());
    }
    EXPECT_EQ(EndOfToday() - (evening + 1h), day);
  }
  unsetenv("TZ");
  tzset();
}

TEST_F(Platform, OnlyWebAddressesAreOpened) {
  EXPECT_TRUE(OpenWebAddress("https://example.com/a?b=$(c)"));
  for (const char* bad : {"", "file:///etc/passwd", "javascript:alert(1)", "--help", "https://a b",
                          "ftp://example.com"})
    EXPECT_FALSE(OpenWebAddress(bad)) << bad;
  // The address arrives unchanged, with its shell characters, and none of the refused ones was
  // passed on.
  EXPECT_THAT(Requests().addresses, ElementsAre("https://example.com/a?b=$(c)"));
}

// Answers never run inside the call that asks for them. One that is added during delivery waits
// for the next, and one that throws does not hold up those behind it.
TEST_F(Platform, AnswersComeOnALaterFrameInTheirOrder) {
  ExpectError("broken");
  std::string heard;
  AnswerLater([&] {
    heard += "a";
    AnswerLater([&] { heard += "d"; });
  });
  AnswerLater([&] { heard += "c"; }, 0.5f);
  AnswerLater([]() { throw std::runtime_error("broken"); });
  AnswerLater([&] { heard += "b"; });
  EXPECT_EQ(heard, "");
  DeliverAnswers(0.1f);
  EXPECT_EQ(heard, "ab");
  DeliverAnswers(0.1f);
  EXPECT_EQ(heard, "abd");
  DeliverAnswers(0.4f);
  // 0.1 + 0.1 + 0.4 seconds have passed, more than the 0.5 that this answer had to wait.
  EXPECT_EQ(heard, "abdc");
}

class OutsideTest : public TestMachine {
 protected:
  // Delivers ten seconds' worth of answers and hands over what was heard, leaving the list empty,
  // so each check sees only what came since the last.
  std::vector<std::pair<std::string, std::string>> Heard() {
    DeliverAnswers(10);
    return std::exchange(heard_, {});
  }
  void SetUp() override {
    Services().listener = [this](const std::string& message, const std::string& text) {
      heard_.emplace_back(message, text);
    };
  }

 private:
  std::vector<std::pair<std::string, std::string>> heard_;
};

TEST_F(OutsideTest, CloudSlotKeepsTextsEncipheredInsideTheFolder) {
  const CloudSlot slot{.name = "../GameSave_1"};
  Services().LoadSlot(slot);
  EXPECT_THAT(Heard(), ElementsAre(Pair("loadGame", R"({"Code":200,"Data":"No Save Files"})")));
  Services().SaveSlot(slot, "gold&12");
  Services().LoadSlot(slot);
  EXPECT_THAT(Heard(), ElementsAre(Pair("saveGame", R"({"Code":200})"),
                                   Pair("loadGame", R"({"Code":200,"Data":"gold&12"})")));
  // The two dots and the slash became underscores, so the name cannot lead out of the folder.
  EXPECT_THAT(*ReadFile(PrivateFolder() / "cloud-___GameSave_1"), testing::Not(HasSubstr("gold")));
}

// Also on a disk that does not tell "Ann" from "ann".
TEST_F(OutsideTest, AccountsNeverShareACloudSlot) {
  // Chosen to collide: names of equal length in Chinese, signs that a simple replacement would
  // make equal, a name that looks like an escaped one, upper and lower case, none at all, and
  // names too long for a file that differ only at the end.
  const std::vector<std::string> accounts = {"张三",
                                             "李四",
                                             "ann.li",
                                             "ann_li",
                                             "ann~2eli",
                                             "Ann",
                                             "ann",
                                             "../ann",
                                             "",
                                             std::string(300, 'a'),
                                             std::string(301, 'a'),
                                             std::string(300, '.')};
  const auto slotOf = [](const std::string& account) { return CloudSlot{"Game", account}; };
  // All are saved before the first is loaded, so an account that overwrote another's slot would be
  // found out.
  for (const std::string& account : accounts) Services().SaveSlot(slotOf(account), account + "!");
  Heard();
  for (const std::string& account : accounts) {
    Services().LoadSlot(slotOf(account));
    EXPECT_THAT(Heard(), ElementsAre(Pair("loadGame", HasSubstr("\"" + account + "!\""))));
  }
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(PrivateFolder())) {
    std::string name = file.path().filename();
    // Folds the case as such a disk would; two names that differ only in case would then fall
    // together and the count be too small.
    for (char& c : name) c = static_cast<char>(std::tolower(c));
    if (name.starts_with("cloud-")) names.insert(name);
  }
  EXPECT_EQ(names.size(), accounts.size());
}

TEST_F(OutsideTest, AnOlderCloudSlotIsFoundByTheAccountWhoseItIs) {
  // Each Chinese character takes three bytes in UTF-8, so both accounts end up as six underscores
  // in this older kind of name. Only isOwn can tell whose copy it is.
  WriteFile(PrivateFolder() / "cloud-Game-______", EncipherSave("李四's").value());
  for (const std::string account : {"张三", "李四"}) {
    Services().LoadSlot({.name = "Game", .account = account, .isOwn = [&](const std::string& copy) {
                           return copy == account + "'s";
                         }});
    const std::string found = account == "李四" ? "李四's" : "No Save Files";
    EXPECT_THAT(Heard(), ElementsAre(Pair("loadGame", HasSubstr(found))));
  }
}

TEST_F(OutsideTest, AnAdRewardsOnlyThoseWhoWatchIt) {
  Services().ShowAd();
  EXPECT_THAT(Heard(), ElementsAre(Pair("rewardedVideoAdShouldReward", ""),
                                   Pair("onRewardedVideoClosed", "")));
  Services().adWatched = false;
  Services().ShowAd();
  EXPECT_THAT(Heard(), ElementsAre(Pair("onRewardedVideoClosed", "")));
  // An empty reply means that no answer comes at all, not even that the ad was closed.
  Services().replies["onRewardedVideoClosed"] = std::nullopt;
  Services().ShowAd();
  EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(OutsideTest, APaidOrderIsKeptWithAllThatWasAskedUntilItsGoodsArrive) {
  ExpectError("the game fell over");
  std::string offered;
  // Offers the open orders once and returns all their fields joined, so a lost field shows up. The
  // answer given decides whether an order is done with or kept.
  const auto offer = [&](bool arrives) {
    offered.clear();
    Services().FinishOrders([&](const StoreOrder& order) {
      offered += order.goods + order.activity + order.account + order.brings + ";";
      return arrives;
    });
    return offered;
  };
  const StoreOrder order{"1001", "-weekly", "-ann", "-5 gems"};
  Services().Buy(order, [&](int code, const std::string&) -> bool {
    EXPECT_EQ(code, 1);
    // The player has paid, but the callback fails before it can say so; the order must stay open.
    throw std::runtime_error("the game fell over before the player had it");
  });
  EXPECT_EQ(offer(true), "") << "it is still to be answered";
  DeliverAnswers(1);
  // Refused the first time, it is offered again; accepted the second time, it is gone.
  for (const bool arrives : {false, true}) EXPECT_EQ(offer(arrives), "1001-weekly-ann-5 gems;");
  EXPECT_EQ(offer(true), "");
  Services().buys = false;
  int code = 0;
  Services().Buy({"22"}, [&](int c, const std::string&) { return code = c, true; });
  DeliverAnswers(1);
  EXPECT_EQ(code, 2);
  // A purchase that did not go through, code 2, leaves nothing owed.
  EXPECT_EQ(offer(true), "");
}

TEST_F(OutsideTest, APaidOrderIsKeptWhenItsFileIsSpoiltBeforeTheNextPurchase) {
  for (const std::string goods : {"1001", "22"}) {
    // Returning false says that the goods have not arrived, so the order remains owed.
    Services().Buy({goods}, [](int, const std::string&) { return false; });
    DeliverAnswers(1);
    // Spoilt after each purchase, and so also before the orders are finished; neither order may be
    // lost.
    WriteFile(PrivateFolder() / "orders.json", "spoilt");
  }
  std::vector<std::string> owed;
  Services().FinishOrders(
      [&](const StoreOrder& order) { return owed.push_back(order.goods), true; });
  EXPECT_THAT(owed, ElementsAre("1001", "22"));
}

TEST_F(OutsideTest, ALeaderboardKeepsThePlayersBest) {
  // The best score does not fit 32 bits, and the lower one sent after it must not replace it.
  for (const int64_t score : {5ll, -3ll, 9'000'000'000ll, 5ll})
    Services().SubmitScore("guard", score);
  EXPECT_THAT(Services().Scores("guard"), ElementsAre(9'000'000'000ll));
}

TEST_F(Platform, WebRequestsGoToThePeerAndNeverToOtherSchemes) {
  UseWebPeer([](const WebRequest& request) { return WebReply{200, "", request.body + "!"}; });
  std::string heard;
  Send({.address = "https://example.com", .post = true, .body = "hi"},
       [&](const WebReply& reply) { heard = reply.body; });
  EXPECT_EQ(heard, "");
  DeliverAnswers(0);
  EXPECT_EQ(heard, "hi!");
  // Begins as true, so the check also fails if the refused request is never answered.
  bool good = true;
  Send({.address = "file:///etc/passwd"}, [&](const WebReply& reply) { good = reply.IsGood(); });
  DeliverAnswers(0);
  EXPECT_FALSE(good);
}
}  // namespace
