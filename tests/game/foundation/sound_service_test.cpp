/*
 * Checks the sound service and the audio engine below it. The fixture's tests put the service into
 * a small World, call its static functions, step frames and look at what SoundRecorder heard and
 * which sources the service's object carries. The tests that need an output device run in a forked
 * child, because the environment, the threads and the open device belong to a process; the child
 * reports by its exit status. The last test loads a scene of the game twice to see that service
 * and music last.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/audio/Audio.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/ui/Button.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "tests/support/TestMachine.h"

using namespace std::chrono_literals;

namespace {

using Service = EffectSoundManager;
using enum EffectSoundType;

struct SoundService : testing::Test {
  SceneObject* home = World::New("Sounds");
  SceneObject* hero = World::New("Hero");
  AudioSource* own = hero->Add<AudioSource>();
  SoundRecorder recorder;

  SoundService() {
    home->Add<Service>();
    Step();
  }
  ~SoundService() override {
    Time::SetScale(1);
    World::Reset();
  }
  static void Step(float seconds = Time::kFrame) {
    // Counts fixed frames, not scaled time, so a test can let frames pass while the scale is 0.
    // The small margin keeps rounding of the sum from adding a frame.
    for (float t = 0; t < seconds - 0.001f; t += Time::kFrame) World::Step();
  }
  // Lists only the sources on the service's own object. The hero's source, which tests pass in as
  // a caller's, is never among them.
  std::vector<AudioSource*> Sources() const { return home->GetAll<AudioSource>(); }
};

}  // namespace

TEST_F(SoundService, EveryNumberHasItsSound) {
  const auto service = home->Get<Service>();
  ASSERT_EQ(service->effectAudioStuct.size(), 224u);
  for (const EffectAudioStuct& entry : service->effectAudioStuct) {
    ASSERT_TRUE(entry.audioClip);
    // Relies on the order of the enumeration: whatever stands between these two values must be
    // music, and nothing outside them may be.
    const bool music = entry.ClipType >= 关卡1 && entry.ClipType <= 大厅;
    EXPECT_EQ(entry.audioClip->music, music) << entry.audioClip->name;
  }
  Service::PlaySingleMusic(按钮_大);
  EXPECT_EQ(recorder.names, std::vector<std::string>{"按钮_大"});
}

TEST_F(SoundService, AButtonWithoutASoundOfItsOwnClicks) {
  auto* button = hero->Add<Button>();
  button->Click();
  Step();
  // The listener brings its own sound, so the small click is not added: two clicks leave exactly
  // two names.
  button->clicked.Add(own, [](SceneObject*) { PlayBigClick(); });
  button->Click();
  EXPECT_EQ(recorder.names, (std::vector<std::string>{"按钮_小", "按钮_大"}));
}

TEST_F(SoundService, ANumberWithoutASoundMakesNoSource) {
  const auto unknown = static_cast<EffectSoundType>(9000);
  Service::PlaySingleMusic(unknown);
  Service::PlaySingleSustainMusic(unknown);
  Service::PlayLoopMusic(unknown);
  Service::PlaySingleMusic3D(unknown, own);
  EXPECT_TRUE(Sources().empty() && recorder.names.empty());
}

TEST_F(SoundService, ASourceLastsAsLongAsItsSoundAlsoInAPause) {
  own->clip = Audio::Find("开始游戏");
  const float length = own->clip->length;
  Time::SetScale(0);
  own->mute = true;
  own->Play();
  // The scale is 0 and the source is muted, yet its length is used up: it still plays 0.1 s before
  // its end and has stopped 0.1 s after it.
  Step(length - 0.1f);
  EXPECT_TRUE(own->IsPlaying());
  Step(0.2f);
  EXPECT_FALSE(own->IsPlaying());
  own->loop = true;
  own->Play();
  Step(length + 1);
  EXPECT_TRUE(own->IsPlaying());
  own->Enable(false);
  EXPECT_TRUE(own->IsPlaying()) << "only hiding it makes it silent";
  own->Enable(true);
  hero->Show(false);
  EXPECT_FALSE(own->IsPlaying());
}

TEST_F(SoundService, SourcesPlayedOutAreClearedAwayEveryFiveSeconds) {
  Service::PlaySingleMusic(按钮_大);
  Step(4);
  EXPECT_EQ(Sources().size(), 1u);
  // Begins at about 4 s and ends at about 8.2 s. The clearing at 5 s takes the click, long over,
  // and leaves this one; the clearing at 10 s takes this one too.
  Service::PlaySingleMusic(解锁新章节bgm);  // 4.2 s
  Step(1.5f);
  ASSERT_EQ(Sources().size(), 1u);
  EXPECT_EQ(Sources()[0]->clip->name, "解锁新章节bgm");
  Step(5);
  EXPECT_EQ(Sources().size(), 0u);
}

TEST_F(SoundService, ASustainedSoundExistsOnceAndCanStartAgain) {
  Service::PlaySingleSustainMusic(重机枪);
  // While the sound lasts, a second start adds neither a source nor a play. A second stop finds
  // nothing and does no harm.
  Service::PlaySingleSustainMusic(重机枪);
  EXPECT_EQ(recorder.Count("重机枪"), 1);
  Service::StopSingleSustainMusic(重机枪);
  Service::StopSingleSustainMusic(重机枪);
  EXPECT_EQ(Sources().size(), 0u);
  Service::PlaySingleSustainMusic(重机枪);
  EXPECT_EQ(recorder.Count("重机枪"), 2);
  for (const char* withoutNumber : {"heart", "塔_闪电"}) SustainSoundNamed(withoutNumber, hero);
  StopSoundNamed("heart", hero);
  EXPECT_EQ(recorder.Count("heart") + recorder.Count("塔_闪电"), 2);
  // The heavy gun, started again above, and 塔_闪电 are left; stopping "heart" took its source away.
  EXPECT_EQ(Sources().size(), 2u);
}

TEST_F(SoundService, MusicFadesOutUnlessOtherMusicBegins) {
  Service::PlayLoopMusic(大厅);
  Service::SlowDownMusic();
  Step(1);
  AudioSource* lobby = Sources().at(0);
  // The volume is multiplied by 0.985 in each frame, which after about 51 frames gives 0.46. The
  // tolerance allows for nearly three frames more or less.
  EXPECT_NEAR(lobby->volume, std::pow(0.985f, 51), 0.02f);
  Service::PlayLoopMusic(关卡1);
  EXPECT_FALSE(lobby->IsPlaying());
  Step(1);
  // The fade asked for before must not go on with the new music: a second later it is still at
  // full volume.
  EXPECT_EQ(Sources().at(1)->volume, 1);
  Service::PlayLoopMusic(大厅);  // its own source again, loud again
  EXPECT_EQ(Sources().size(), 2u);
  EXPECT_TRUE(lobby->IsPlaying());
  EXPECT_EQ(lobby->volume, 1);
  Service::SlowDownMusic();
  Step(5);
  // Multiplying alone would leave about 0.02 after five seconds, so the fade has to end by setting
  // exactly 0.
  EXPECT_EQ(lobby->volume, 0);
  Service::ClearAllMusic();
  Service::PlayLoopMusic(大厅);
  EXPECT_EQ(Sources().size(), 1u);
}

TEST_F(SoundService, CallersSourcesAreRememberedOnceAndMayDie) {
  for (int i = 0; i < 3; ++i) Service::PlaySingleMusic3D(爆炸_小, own);
  EXPECT_EQ(recorder.Count("爆炸_小"), 3);
  SceneObject* mine = World::New("Mine");
  Service::PlaySingleMusic3D(地雷_安置, mine->Add<AudioSource>());
  Service::PlaySingleMusic(猴子叫, mine, mine->Get<AudioSource>());
  // The service has been given this object's source twice. Closing, opening and clearing
  // afterwards must get past a source that no longer exists.
  World::Destroy(mine);
  Service::Close3DAudio(false);
  EXPECT_EQ(own->volume, 0);
  Service::Open3DAudio();
  EXPECT_EQ(own->volume, 1);
  Service::StopSingleSustainMusic(mine);
  Service::ClearAllMusic();
  Step(6);
  auto* battle = World::New("Battle")->Add<StageDataManage>();
  // Once the battle is over no further 3D sound starts, so the count stays at 3.
  battle->_is_game_over = true;
  Service::PlaySingleMusic3D(爆炸_小, own);
  EXPECT_EQ(recorder.Count("爆炸_小"), 3);
}

TEST_F(SoundService, ThePlayersSwitchesMakeSoundsSilentNotMissing) {
  Service::SetSwitches(false, false);
  Service::PlaySingleMusic(解锁新章节bgm);
  Service::PlayLoopMusic(大厅);
  Service::PlaySingleMusic3D(爆炸_小, own);
  // Effect and music get their sources and run at volume 0, so they can become audible in the
  // middle. The 3D sound is not started at all on the caller's source.
  ASSERT_EQ(Sources().size(), 2u);
  EXPECT_TRUE(Sources()[0]->IsPlaying());
  EXPECT_EQ(Sources()[0]->volume + Sources()[1]->volume, 0);
  EXPECT_FALSE(own->IsPlaying());
  // Such a source starts when its object is shown, without a call to the service, and must obey
  // the switches all the same.
  own->playsWhenShown = true;
  hero->Show(false);
  hero->Show(true);
  EXPECT_TRUE(own->IsPlaying());
  EXPECT_EQ(own->volume, 0) << "what its template plays";
  Service::OpenAllEffectMusic();
  EXPECT_EQ(Sources()[0]->volume, 1);
  Service::ControllerMute(true);
  Service::ControllerMute(false);
  // Lifting the mute goes back to what the switches allow, not to full volume.
  EXPECT_EQ(Sources()[0]->volume + Sources()[1]->volume, 0) << "the switches still say no";
  Service::SetSwitches(true, true);
}

TEST_F(SoundService, ALoopEndsWhenItsObjectIsHiddenAlsoWhenItWasSwitchedOffBefore) {
  own->clip = home->Get<Service>()->effectAudioStuct[0].audioClip;
  own->loop = true;
  own->Play();
  // Switching the source off leaves it playing; hiding the object must still find it and end the
  // loop.
  own->Enable(false);
  EXPECT_TRUE(own->IsPlaying());
  hero->Show(false);
  EXPECT_FALSE(own->IsPlaying());
}

TEST_F(SoundService, WithoutAServiceEverythingIsSilent) {
  // Takes away the service that the fixture made, so each call below has to do without one, also
  // when the source is null.
  World::Reset();
  AudioSource* source = World::New("Hero")->Add<AudioSource>();
  Service::PlaySingleMusic(按钮_大);
  Service::PlaySingleMusic3D(爆炸_小, source);
  Service::PlayLoopMusic(大厅);
  Service::SlowDownMusic();
  Service::PlaySingleMusic3D(爆炸_小, nullptr);
  EXPECT_EQ(recorder.names.size(), 0u);
}

// What a program destroys in the end must not be read by threads that still make sounds.
TEST(Sounds, NobodyMakesAnyOnceTheyAreClosed) {
  UseThrowAwayFolder();
  const pid_t program = fork();
  if (program == 0) {
    // Linux lists each thread of the process as an entry in this folder. A forked child starts
    // with just the calling thread.
    const auto threads = [] {
      const std::filesystem::directory_iterator all("/proc/self/task");
      return std::distance(begin(all), end(all));
    };
    // SDL's disk driver writes the samples to a file, so no sound hardware is needed.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (PrivateFolder() / "heard").c_str(), 1);
    UseCacheFolder(PrivateFolder() / "cache");
    const auto waitFor = [](const auto& isTrue) {
      for (int i = 0; i < 1000 && !isTrue(); i++) usleep(10'000);
      return isTrue();
    };
    Audio::Open();
    const bool some = waitFor(Audio::IsOpen) && threads() > 2;  // besides the loudspeaker's
    Audio::Close();
    // Only the main thread may remain; the wait gives the others up to 10 s to end.
    _exit(some && waitFor([&] { return threads() == 1; }) ? 0 : 1);
  }
  int status = -1;
  waitpid(program, &status, 0);
  EXPECT_EQ(status, 0);
}

// Headphones are pulled out and others are found, or the first ones are plugged in during the game:
// it is heard, with the tune that plays already.
TEST(Sounds, ReturnWithAnotherLoudspeaker) {
  UseThrowAwayFolder();
  // The first run loses a device that was open. In the second no driver has the name, so there is
  // none at the start.
  for (const char* atFirst : {"disk", "nowhere"}) {
    const pid_t program = fork();
    if (program == 0) {
      const std::string heard = PrivateFolder() / atFirst;
      // Silence is written as zeros, so the file's existence is not enough: some sample must
      // differ from zero.
      const auto isHeard = [&] {
        std::ifstream samples(heard);
        return std::any_of(std::istreambuf_iterator(samples), {},
                           [](char byte) { return byte != 0; });
      };
      int cable[2];
      if (pipe(cable) != 0) _exit(1);
      // Writing to a pipe that nobody reads raises SIGPIPE, which would end the process; ignored,
      // it becomes an error of the write.
      signal(SIGPIPE, SIG_IGN);
      setenv("SDL_AUDIODRIVER", atFirst, 1);
      setenv("SDL_DISKAUDIOFILE", fmt::format("/dev/fd/{}", cable[1]).c_str(), 1);
      UseCacheFolder(PrivateFolder() / "cache");
      Audio::Open();
      close(cable[0]);  // pulled out: whoever writes to it fails
      auto* source = World::New("Tune")->Add<AudioSource>();
      source->clip = Audio::Find("heart");
      source->loop = true;
      source->Play();
      // Set only after the first opening, so these values count when Audio::Follow looks for
      // another device.
      setenv("SDL_AUDIODRIVER", "disk", 1);
      setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
      for (int i = 0; i < 3000 && !isHeard(); i++) Audio::Follow(), World::Step(), usleep(10'000);
      Audio::Close();
      _exit(isHeard() ? 0 : 1);
    }
    int status = -1;
    waitpid(program, &status, 0);
    EXPECT_EQ(status, 0) << atFirst;
  }
}

// It takes what it is told and says nothing, from the start or once the game runs. When it is gone
// at last, another loudspeaker is heard.
TEST(Sounds, AServerThatHangsHoldsNobodyUp) {
  UseThrowAwayFolder();
  const std::string place = PrivateFolder() / "server", heard = PrivateFolder() / "heard";
  for (const char* atFirst : {"pulseaudio", "nowhere"}) {
    const pid_t program = fork();
    if (program == 0) {
      sockaddr_un name{.sun_family = AF_UNIX, .sun_path = {}};
      place.copy(name.sun_path, sizeof name.sun_path - 1);
      // The first run leaves its socket file behind, and bind would fail on a name that exists.
      unlink(place.c_str());
      const int server = socket(AF_UNIX, SOCK_STREAM, 0);
      if (bind(server, reinterpret_cast<sockaddr*>(&name), sizeof name) != 0) _exit(1);
      // Nobody ever accepts. The system still completes connections up to the backlog, so a client
      // gets through and then waits for an answer that does not come.
      listen(server, 9);
      setenv("PULSE_SERVER", ("unix:" + place).c_str(), 1);
      setenv("SDL_AUDIODRIVER", atFirst, 1);
      setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
      UseCacheFolder(PrivateFolder() / "cache");
      const auto begun = std::chrono::steady_clock::now();
      Audio::Open();
      usleep(100'000);
      setenv("SDL_AUDIODRIVER", "pulseaudio", 1);
      for (int i = 0; i < 5; i++) Audio::Follow(), Audio::Pause(i % 2 == 0), usleep(10'000);
      if (Audio::IsOpen()) _exit(2);
      // In this run closing is tried while the server hangs, and it has to fit into the same 3 s.
      if (std::string_view(atFirst) == "nowhere") Audio::Close();
      if (std::chrono::steady_clock::now() - begun > 3s) _exit(3);  // it would be half a minute
      setenv("SDL_AUDIODRIVER", "disk", 1);
      // Ends the connections that are waiting, so that the next attempt can go to the disk driver
      // set above.
      shutdown(server, SHUT_RDWR);
      close(server);
      for (int i = 0; i < 1000 && !Audio::IsOpen(); i++) Audio::Follow(), usleep(10'000);
      _exit(Audio::IsOpen() ? 0 : 4);
    }
    int status = -1;
    waitpid(program, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), 0) << atFirst;
  }
}

struct GameStart : TestMachine {
  ~GameStart() override { World::Reset(); }
  static void Load() {
    World::LoadScene("Loding");
    for (int i = 0; i < 3; ++i) World::Step();
  }
};

TEST_F(GameStart, SoundWakesWithItAndOutlivesAnother) {
  Load();
  ASSERT_TRUE(Service::_Instance);
  const Ref<Service> first = Service::_Instance;
  Service::PlayLoopMusic(大厅);
  Load();
  // The second load brings the scene's objects again, but the first service stays the instance and
  // its music plays on.
  EXPECT_EQ(Service::_Instance, first);
  EXPECT_TRUE(first->Get<AudioSource>()->IsPlaying());
}
