// Progress on disk: what was saved comes back, damage costs one file, a killed process costs
// nothing.
#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/wait.h>

#include <random>
#include <thread>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/platform/SaveFiles.h"
#include "game/foundation/saves/RSAEncryption.h"
#include "game/foundation/saves/WriteReadDJsonData.h"
#include "tests/support/ExpectError.h"
#include "tests/support/TestMachine.h"

namespace {
class Saves : public TestMachine {
 protected:
  Saves() : service_(World::New("LoadJsonData")->Add<WriteReadDJsonData>()) {
    DropAnswers();  // the login it asked for: there is no profile here
  }
  ~Saves() override { World::Reset(); }
  WriteReadDJsonData* service_;
};

TEST_F(Saves, MissingAndEmptyFilesReadAsNoneAndDamagedOnesAsTheirCopy) {
  const auto path = PrivateFolder() / "ScoreManager.json";
  EXPECT_EQ(service_->LoadJsonFromFile("ScoreManager.json"), std::nullopt);
  WriteFile(path, "");
  LogRecorder log;
  EXPECT_EQ(service_->LoadJsonFromFile("ScoreManager.json"), std::nullopt);
  EXPECT_EQ(log.Count("ScoreManager.json文件内无数据"), 1);

  service_->ForceSaveJson("{\"_score\":7}", "ScoreManager.json");
  const std::string good = *ReadFile(path);
  // Four kinds of damage: the beginning is missing, something is appended, the text is encrypted
  // with another key, or it is not encrypted at all. All must be refused, although the last one is
  // readable JSON.
  const std::string damaged[] = {good.substr(4), good + "x",
                                 RSAEncryption::Encrypt("{}", std::string(32, 'k')),
                                 "{\"_score\":7}"};
  // Runs on through all rounds, because each round sets two files aside: the first bad text leaves
  // .damaged-1 and .damaged-2, the fourth .damaged-7 and .damaged-8.
  int number = 0;
  for (const std::string& bad : damaged) {
    WriteFile(path, bad);
    EXPECT_EQ(service_->LoadJsonFromFile("ScoreManager.json"), R"({"_score":7})") << bad;
    EXPECT_EQ(ReadFile(path), good) << "it is back from its copy";
    // With the copy gone there is nothing to restore, so the same damage now reads as no file, and
    // the bad one leaves its place.
    std::filesystem::remove(CopyOfSaved("ScoreManager.json"));
    WriteFile(path, bad);
    EXPECT_EQ(service_->LoadJsonFromFile("ScoreManager.json"), std::nullopt) << bad;
    EXPECT_FALSE(std::filesystem::exists(path));
    for (int time = 0; time < 2; time++)
      EXPECT_EQ(ReadFile(path.native() + ".damaged-" + std::to_string(++number)), bad);
    // Brings back the file and its copy, which the next round needs for its first reading.
    SaveFile("ScoreManager.json", good);
  }
}

struct Purse {
  int64_t _gold = 5;
  std::optional<std::string> _owner;
  FIELDS(_gold, _owner)
};

TEST_F(Saves, ARecordComesBackAndATextOfAnotherKindIsKeptAside) {
  ExpectError("Purse.json: [json");
  Purse purse;
  EXPECT_FALSE(LoadRecord("Purse.json", purse));
  EXPECT_EQ(purse._gold, 5);
  // Too large for 32 bits, so a narrower number anywhere on the way to the disk and back would
  // show.
  SaveRecord("Purse.json", Purse{9'000'000'000'000'000, std::nullopt});
  EXPECT_EQ(service_->LoadJsonFromFile("Purse.json"),
            R"({"_gold":9000000000000000,"_owner":null})");
  EXPECT_TRUE(LoadRecord("Purse.json", purse));
  EXPECT_EQ(purse._gold, 9'000'000'000'000'000);
  // This text is stored undamaged but is no Purse. Loading must fail, leave the values already in
  // the record alone and put the file aside.
  service_->ForceSaveJson("[1,2", "Purse.json");
  EXPECT_FALSE(LoadRecord("Purse.json", purse));
  EXPECT_EQ(purse._gold, 9'000'000'000'000'000);
  EXPECT_TRUE(std::filesystem::exists(PrivateFolder() / "Purse.json.damaged-1"));
}

TEST_F(Saves, GoodsThatCannotBeWrittenKeepAllOldFilesAndTheirOrderUntilTheNextSave) {
  const auto onDisk = [](const char* name) { return ReadFile(PrivateFolder() / name).value(); };
  SaveFile("gold", "5");
  Services().Buy({"7"}, [](int, const std::string&) {
    SaveFile("gold", "6");
    SaveFile("tools", "shovel");
    EXPECT_EQ(ReadSaved("gold"), "6");
    return true;
  });
  const std::string paid = onDisk("orders.json");
  // A directory with the journal's name keeps the journal from being written, so nothing of the
  // group may reach its own file: neither the goods nor the change to the orders.
  const auto inTheWay = PrivateFolder() / "saving";
  std::filesystem::create_directory(inTheWay);
  for (int frame = 0; frame < 60; frame++) World::Step();
  ExpectError("cannot write", 1);
  EXPECT_EQ(onDisk("gold"), "5");
  EXPECT_EQ(onDisk("orders.json"), paid);

  std::filesystem::remove(inTheWay);
  // Saving gold alone also carries what failed before: the tools and the emptied orders arrive
  // with it, and gold is the newest "7", not the "6" of the failed save.
  SaveFile("gold", "7");
  EXPECT_EQ(onDisk("gold"), "7");
  EXPECT_EQ(onDisk("tools"), "shovel");
  EXPECT_EQ(onDisk("orders.json"), "{}");
}

// The disk is as slow as can be: it does nothing before the player's process has ended.
TEST_F(Saves, AFrameWaitsForNoDiskAndWhatItSavedComesBackWholeOrNotAtAll) {
  SaveFile("gold", "5");
  // The player saves two groups, "6" and then "7". Whole, the journal gives "7"; with 1 or 20
  // bytes cut from its end the second group is incomplete and is dropped altogether, so gold and
  // tools both say "6".
  for (const int cutOff : {0, 1, 20}) {  // bytes, by a power failure
    const int disk = open(PrivateFolder().c_str(), O_RDONLY | O_DIRECTORY);
    // The lock belongs to the open file, which the child shares after fork, so it lasts until the
    // child has ended and the parent closes its descriptor too.
    ASSERT_EQ(flock(disk, LOCK_EX), 0);
    const pid_t player = fork();
    if (player == 0) {
      alarm(20);
      savesWait = false;
      for (const std::string gold : {"6", "7"}) {
        const SavesTogether frame;
        SaveFile("gold", gold);
        SaveFile("tools", "shovel " + gold);
      }
      // The process must read its own newest text while the disk still stands still. If it does
      // not, it ends by SIGABRT and the parent's check of the status fails.
      raise(ReadSaved("gold") == "7" ? SIGKILL : SIGABRT);
    }
    int status = 0;
    waitpid(player, &status, 0);
    EXPECT_EQ(status, SIGKILL);
    close(disk);
    const auto journal = PrivateFolder() / "saving";
    std::filesystem::resize_file(journal, std::filesystem::file_size(journal) - cutOff);
    const std::string expected = cutOff == 0 ? "7" : "6";
    // Reading is what finishes the move: afterwards the journal is gone and the plain file holds
    // the text.
    EXPECT_EQ(ReadSaved("gold"), expected);
    EXPECT_EQ(ReadSaved("tools"), "shovel " + expected);
    EXPECT_FALSE(std::filesystem::exists(journal));
    EXPECT_EQ(ReadFile(PrivateFolder() / "gold"), expected);
  }
}

TEST_F(Saves, WhatAnEarlierVersionHalfMovedIsMovedOn) {
  SaveFile("gold", "5");
  for (const char* name : {"gold", "tools"})
    WriteFile(PrivateFolder() / (name + std::string(".next")), "6");
  // Here the journal holds only names, one on each line, and the new texts lie beside it as
  // gold.next and tools.next. Tools has no older file, and must still get its text.
  WriteFile(PrivateFolder() / "saving", "gold\ntools\n");
  EXPECT_EQ(ReadSaved("gold"), "6");
  EXPECT_EQ(ReadSaved("tools"), "6");
}

// Saves texts "a...a", "b...b" of very different lengths until it is killed. Tells when it has
// begun.
[[noreturn]] void SaveForever(WriteReadDJsonData& service, int tell, int first) {
  SetLogLevel(LogLevel::Off);
  for (int round = first;; ++round) {
    const std::string text(1 + round * 7919 % 200'000, static_cast<char>('a' + round % 26));
    service.ForceSaveJson(text, "RolesDataManage.json");
    // Told only after the first save has returned, so the kill can hit a later save only, and
    // there is always one whole text to find.
    if (round == first && write(tell, "!", 1) != 1) _exit(1);
  }
}

TEST_F(Saves, AProcessKilledWhileItSavesLeavesTheOldOrTheNewText) {
  std::mt19937 chance(7);
  for (int round = 0; round < 200; ++round) {
    int begun[2];
    ASSERT_EQ(pipe(begun), 0);
    const pid_t child = fork();
    if (child == 0) SaveForever(*service_, begun[1], round);
    char byte;
    ASSERT_EQ(read(begun[0], &byte, 1), 1);
    std::this_thread::sleep_for(std::chrono::microseconds(chance() % 2000));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    close(begun[0]), close(begun[1]);
    const auto text = service_->LoadJsonFromFile("RolesDataManage.json");
    ASSERT_TRUE(text) << "round " << round;
    // Each text repeats a single letter, and the next round uses the next letter, so any second
    // letter means that parts of two saves were joined.
    ASSERT_EQ(text->find_first_not_of(text->front()), text->npos)
        << "two texts in one, round " << round;
  }
}
}  // namespace
