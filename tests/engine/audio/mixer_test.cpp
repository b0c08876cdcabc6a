#include "engine/audio/Mixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

// A tone of whole waves, so that it loops.
std::shared_ptr<Take> Tone(float seconds, float level = 0.1f) {
  auto take = std::make_shared<Take>();
  std::vector<int16_t> samples(size_t(seconds * Samples::kRate));
  for (size_t i = 0; i < samples.size(); ++i)
    samples[i] = int16_t(32767 * level * std::sin(2 * std::numbers::pi * i / 100));
  take->clip = {1, std::move(samples)};
  take->ready = true;
  return take;
}

Sound Described(const char* name, int most, float gap) {
  Sound sound;
  sound.name = name;
  sound.most = most;
  sound.gap = gap;
  return sound;
}

struct MixerTest : testing::Test {
  Mixer mixer;
  std::vector<float> heard;

  // Lets time pass and answers the highest peak of its end (the last 20 ms).
  float Pass(float ms) {
    heard.assign(2 * Mixer::kBlock * size_t(std::ceil(ms / 1000 * Samples::kRate / Mixer::kBlock)),
                 0);
    mixer.Render(heard.data(), heard.size() / 2);
    const size_t end = std::min<size_t>(heard.size(), 2 * 882);
    return Peak(heard.size() - end);
  }
  float Peak(size_t from = 0) const {
    float peak = 0;
    for (size_t i = from; i < heard.size(); ++i) peak = std::max(peak, std::abs(heard[i]));
    return peak;
  }
};

}  // namespace

TEST_F(MixerTest, DropsWhatPlaysTooOften) {
  const Sound shot = Described("shot", 2, 35);
  const auto clip = Tone(0.2f);
  EXPECT_NE(mixer.Start(shot, clip, {}), kNoVoice);
  EXPECT_EQ(mixer.Start(shot, clip, {}), kNoVoice) << "too soon after the first";
  Pass(40);
  EXPECT_NE(mixer.Start(shot, clip, {}), kNoVoice);
  Pass(40);
  EXPECT_EQ(mixer.Start(shot, clip, {}), kNoVoice) << "two are heard already";
  Pass(200);
  EXPECT_NE(mixer.Start(shot, clip, {}), kNoVoice);
}

TEST_F(MixerTest, AShotRingsOnWhenTheNextOneOfItsGunIsDropped) {
  const Sound shot = Described("shot", 4, 80);
  const VoiceId first = mixer.Start(shot, Tone(0.4f), {});
  Pass(40);
  EXPECT_EQ(mixer.Start(shot, Tone(0.4f), {.instead = first}), first) << "too soon";
  EXPECT_NEAR(Pass(60), 0.1f, 0.01f);
  EXPECT_NE(mixer.Start(shot, Tone(0.4f, 0), {.instead = first}), first);
  EXPECT_LT(Pass(60), 0.01f);
}

TEST_F(MixerTest, TheLouderOfTwoShotsOfTheSameGunIsHeard) {
  const Sound shot = Described("shot", 1, 80);
  const auto clip = Tone(0.2f);
  for (const int ms : {10, 100}) {
    EXPECT_NE(mixer.Start(shot, clip, {.volume = 0.5f}), kNoVoice);
    Pass(ms);
    EXPECT_NE(mixer.Start(shot, clip, {}), kNoVoice) << "the captain, so many ms later: " << ms;
    Pass(ms);
    EXPECT_EQ(mixer.Start(shot, clip, {.volume = 0.5f}), kNoVoice);
    Pass(300);
  }
}

TEST_F(MixerTest, AFollowersGunThatNeverPausesIsHeardLessOftenButNotTheCaptains) {
  Sound shot = Described("shot", 9, 160);
  shot.crowd = true;
  const auto heardOf = [&](int shots, float volume) {
    Pass(15000);
    int heard = 0;
    for (int i = 0; i < shots; ++i, Pass(200))
      heard += mixer.Start(shot, Tone(0.1f, 0), {.volume = volume}) != kNoVoice;
    return heard;
  };
  EXPECT_EQ(heardOf(40, 1), 40);
  EXPECT_EQ(heardOf(2, 0.5f), 2);
  EXPECT_NEAR(heardOf(40, 0.5f), 10, 4);
}

TEST_F(MixerTest, ASteadyGunIsHeardEachTimeAmongFiveRarerSounds) {
  std::vector<Sound> sounds(6, Described("", 4, 80));
  for (Sound& sound : sounds) sound.crowd = true;
  VoiceId shot = kNoVoice;
  for (int i = 0; i < 20; ++i) {
    mixer.Start(sounds[1 + i % 5], Tone(9, 0), {});
    shot = mixer.Start(sounds[0], Tone(0.4f, 0.4f), {.instead = shot});
    mixer.Start(sounds[1 + (i + 2) % 5], Tone(9, 0), {});
    EXPECT_GT(Pass(60), 0.1f) << i;
    Pass(190);
  }
}

TEST_F(MixerTest, ALoopThatWasOneTooManyIsHeardWhenAnotherEnds) {
  const Sound hum = Described("hum", 1, 0);
  const VoiceId first = mixer.Start(hum, Tone(1), {.loop = true});
  const VoiceId second = mixer.Start(hum, Tone(1, 0.4f), {.loop = true});
  EXPECT_NEAR(Pass(1500), 0.1f, 0.01f);
  mixer.Stop(first);
  EXPECT_NEAR(Pass(300), 0.4f, 0.01f);
  mixer.Stop(second);
  EXPECT_EQ(Pass(300), 0);
}

TEST_F(MixerTest, MusicAndCrowdStepBackForWhatMattersAndReturnInHalfASecond) {
  for (const char* heard : {"music", "crowd", "button"}) {
    Sound other = Described(heard, 1, 0), jingle = Described("jingle", 1, 0);
    other.music = other.backdrop = other.name == "music";
    other.crowd = other.name == "crowd";
    jingle.hush = 8;
    jingle.duck = 7;
    const VoiceId voice = mixer.Start(other, Tone(1, 0.05f), {.loop = true});
    EXPECT_NEAR(Pass(200), 0.05f, 0.001f);
    mixer.Start(jingle, Tone(1, 0), {.volume = 0});
    EXPECT_NEAR(Pass(900), 0.05f, 0.001f) << "the player has switched it off";
    Pass(200);
    mixer.Start(jingle, Tone(1, 0), {});
    EXPECT_NEAR(20 * std::log10(Pass(650) / 0.05f),
                other.crowd   ? -8
                : other.music ? -7
                              : 0,
                1.3f)
        << heard;
    EXPECT_GT(20 * std::log10(Pass(350) / 0.05f), -5) << "under its end";
    EXPECT_GT(20 * std::log10(Pass(500) / 0.05f), -1);
    mixer.Stop(voice);
    Pass(1000);
  }
}

TEST_F(MixerTest, WhatMattersAllTheTimePushesTheCrowdLess) {
  Sound shot = Described("shot", 1, 0), giant = Described("giant", 1, 0);
  shot.crowd = true;
  giant.hush = 8;
  mixer.Start(shot, Tone(1, 0.05f), {.loop = true});
  mixer.Start(giant, Tone(1, 0), {.loop = true});
  EXPECT_LT(20 * std::log10(Pass(500) / 0.05f), -7);
  EXPECT_GT(20 * std::log10(Pass(15000) / 0.05f), -4);
}

TEST_F(MixerTest, TheTowersCrashIsHeardOverAGiantsFallAlsoWhereGiantsFallAllTheTime) {
  Sound giant = Described("giant", 9, 0), crash = Described("crash", 1, 0);
  giant.hush = 7;
  crash.hush = 18;
  for (const float seconds : {1.f, 15.f}) {
    const VoiceId falls = mixer.Start(giant, Tone(1, 0.5f), {.loop = true});
    EXPECT_NEAR(Pass(1000 * seconds), 0.5f, 0.01f);
    const VoiceId last = mixer.Start(crash, Tone(1, 0), {.loop = true});
    EXPECT_LT(20 * std::log10(Pass(400) / 0.5f), -6) << "after so many seconds: " << seconds;
    mixer.Stop(falls);
    mixer.Stop(last);
    Pass(20000);
  }
}

TEST_F(MixerTest, ShotsMakeWayForAKillAndCloseUpBehindIt) {
  Sound shot = Described("shot", 1, 0), kill = Described("kill", 1, 0);
  shot.crowd = kill.crowd = kill.noise = true;
  kill.hush = 4;
  mixer.Start(shot, Tone(1, 0.05f), {.loop = true});
  Pass(100);
  mixer.Start(kill, Tone(1, 0), {});
  EXPECT_NEAR(20 * std::log10(Pass(70) / 0.05f), -4, 0.3f);
  EXPECT_NEAR(Pass(200), 0.05f, 0.001f);
}

TEST_F(MixerTest, MusicDoesNotFlutterBetweenTheWordsOfASpeech) {
  Sound tune = Described("tune", 1, 0), word = Described("word", 2, 0);
  tune.backdrop = true;
  word.hush = word.duck = 6;
  mixer.Start(tune, Tone(1, 0.5f), {.loop = true});
  for (int i = 0; i < 9; ++i) {
    mixer.Start(word, Tone(0.3f, 0), {});
    EXPECT_NEAR(20 * std::log10(Pass(330) / 0.5f), -6, 0.5f);
  }
}

TEST_F(MixerTest, GiantsThatFallTogetherAreAsLoudAsOne) {
  Sound fall = Described("fall", 4, 0);
  fall.hush = 7;
  for (int i = 0; i < 4; ++i) mixer.Start(fall, Tone(1, 0.1f), {.loop = true});
  EXPECT_NEAR(Pass(400), 4 * 0.05f, 0.01f);  // in step they add up, and giants are never in step
}

// The higher its pitch, the sooner a clip is over.
TEST_F(MixerTest, CoinsOfAQuickRowClimbAndTheNextRowBeginsBelow) {
  Sound coin = Described("coin", 9, 10);
  coin.climb = {12, 24};
  const auto clip = Tone(0.2f);
  const auto length = [&] {
    mixer.Start(coin, clip, {});
    mixer.Start(coin, clip, {});  // dropped, and no step
    int ms = 0;
    do Pass(10), ms += 10;
    while (Peak() > 0.01f && ms < 300);
    return ms;
  };
  for (const int expected : {200, 100, 50, 50}) EXPECT_NEAR(length(), expected, 20);
  Pass(800);
  EXPECT_NEAR(length(), 200, 20);
}

TEST_F(MixerTest, FourTimesTheCrowdPlaysEachHalfAsLoud) {
  Sound shot = Described("shot", 12, 0);
  shot.crowd = true;
  const auto clip = Tone(1, 0.05f);
  std::vector<VoiceId> shots;
  for (int i = 0; i < 2; ++i) shots.push_back(mixer.Start(shot, clip, {.loop = true}));
  EXPECT_NEAR(Pass(300), 2 * 0.05f, 0.01f);
  for (const VoiceId voice : shots) mixer.Stop(voice);
  Pass(1000);
  for (int i = 0; i < 8; ++i) mixer.Start(shot, clip, {.loop = true});
  EXPECT_NEAR(Pass(300), 8 * 0.025f, 0.01f);
}

TEST_F(MixerTest, ARareSoundIsHeardAmongManyShots) {
  Sound shot = Described("shot", 12, 0), death = Described("death", 1, 0);
  shot.crowd = death.crowd = true;
  const auto silent = Tone(1, 0);
  for (int i = 0; i < 6; ++i) mixer.Start(shot, silent, {});
  mixer.Start(death, Tone(2, 0.2f), {});
  for (int i = 0; i < 6; ++i, Pass(100)) mixer.Start(shot, silent, {});
  EXPECT_GT(Pass(200), 0.1f);
}

TEST_F(MixerTest, AHordeSinksAfterHalfAMinuteAtFullLevelAndACrashStandsAboveIt) {
  Sound shot = Described("shot", 1, 0), crash = Described("crash", 1, 0);
  shot.crowd = true;
  const VoiceId horde = mixer.Start(shot, Tone(1, 0.2f), {.loop = true});
  const float first = Pass(150);
  EXPECT_LT(20 * std::log10(Pass(30000) / first), -2);
  mixer.Stop(horde);
  Pass(100);
  mixer.Start(crash, Tone(0.2f, 0.2f), {});
  EXPECT_NEAR(Pass(150), 0.2f, 0.01f);
  Pass(60000);
  mixer.Start(shot, Tone(1, 0.2f), {.loop = true});
  EXPECT_NEAR(Pass(150), first, 0.01f) << "after a pause";
}

TEST_F(MixerTest, AllSwellsWithTheFightAndFewShotsAreLeftInPeace) {
  Sound groan = Described("groan", 1, 0), shot = Described("shot", 1, 0);
  groan.crowd = groan.noise = shot.crowd = true;
  const auto loudness = [&](const Sound& of, float fight) {
    mixer.SetFight(fight);
    const VoiceId groans = mixer.Start(groan, Tone(1, &of == &groan ? 0.05f : 0), {.loop = true});
    const VoiceId shots = mixer.Start(shot, Tone(1, &of == &shot ? 0.05f : 0), {.loop = true});
    const float level = 20 * std::log10(Pass(8000) / 0.05f);
    mixer.Stop(groans);
    mixer.Stop(shots);
    Pass(100);
    return level;
  };
  EXPECT_NEAR(loudness(shot, 1), 0, 0.3f);
  EXPECT_NEAR(loudness(groan, 1), 0, 0.3f);
  const float shots = loudness(shot, 0);
  EXPECT_LT(shots, -3);
  EXPECT_LT(loudness(groan, 0), shots - 2);
}

TEST_F(MixerTest, UnderFireATuneLeavesItsHighsToTheShotsAndComesForwardAgain) {
  Sound tune = Described("tune", 1, 0), shot = Described("shot", 1, 0);
  tune.backdrop = shot.crowd = true;
  const auto underFire = [&](float pitch) {
    const VoiceId music = mixer.Start(tune, Tone(1, 0.5f), {.loop = true, .pitch = pitch});
    const float alone = Pass(1000);
    const VoiceId shots = mixer.Start(shot, Tone(1, 0), {.loop = true});
    const float level = 20 * std::log10(Pass(5000) / alone);
    mixer.Stop(shots);
    EXPECT_NEAR(Pass(9000), alone, 0.02f);
    mixer.Stop(music);
    Pass(1000);
    return level;
  };
  const float bass = underFire(0.25f);
  EXPECT_GT(bass, -3) << "the tune is still there";
  EXPECT_GT(underFire(2), bass - 2) << "and so is its melody";
  EXPECT_LT(underFire(8), bass - 5);
}

TEST_F(MixerTest, ATuneKeepsUpWithALoudFight) {
  Sound tune = Described("tune", 1, 0), shot = Described("shot", 1, 0);
  tune.backdrop = shot.crowd = true;
  const auto under = [&](float shots, float pitch) {
    const VoiceId music = mixer.Start(tune, Tone(1), {.loop = true});
    const VoiceId fire = mixer.Start(shot, Tone(1, shots), {.loop = true, .pitch = pitch});
    Pass(5000);
    mixer.Stop(fire);
    const float level = Pass(60);  // it returns slowly
    mixer.Stop(music);
    Pass(9000);
    return level;
  };
  const float calm = under(0.05f, 1);
  EXPECT_GT(20 * std::log10(under(0.5f, 1) / calm), 4);
  EXPECT_NEAR(under(0.5f, 0.1f), calm, 0.1f * calm) << "a rumble, which a phone does not play";
}

TEST_F(MixerTest, ALoudTuneAfterASoftOneBeginsAtItsOwnLevel) {
  const auto piece = [](float level) {
    const auto take = std::make_shared<Take>();
    std::vector<float> wave(9 * Samples::kRate);
    for (size_t i = 0; i < wave.size(); ++i) wave[i] = level * std::sin(float(i) * 0.1f);
    take->piece = Encode({wave, wave});
    take->ready = true;
    return take;
  };
  Sound tune = Described("tune", 1, 0), boss = Described("boss", 1, 0), shot = tune;
  tune.music = boss.music = tune.backdrop = boss.backdrop = shot.crowd = true;
  shot.name = "shot";
  mixer.Start(shot, Tone(1, 0.05f), {.loop = true, .pitch = 2});
  const VoiceId soft = mixer.Start(tune, piece(0.02f), {.loop = true});
  Pass(5000);
  mixer.Stop(soft);
  mixer.Start(boss, piece(0.3f), {.loop = true});
  Pass(800);
  EXPECT_LT(Peak(), 0.45f);
}

TEST_F(MixerTest, ABattlesTuneBeginsAsSoftlyAsItGoesOn) {
  Sound tune = Described("tune", 1, 0);
  tune.backdrop = true;
  Pass(100);
  mixer.BeginFight();
  mixer.Start(tune, Tone(1, 0.5f), {.loop = true});
  const float first = Pass(100);
  EXPECT_LT(first, 0.45f);
  EXPECT_NEAR(Pass(5000), first, 0.01f);
}

TEST_F(MixerTest, WhoCriesAgainAndAgainGetsSofterUntilHeHasRestedAsDoOthersOfHisKind) {
  Sound cry = Described("cry", 1, 0), other = Described("other", 1, 0);
  cry.tires = 2;
  other.tires = 6;
  cry.kind = other.kind = "elite";
  const auto next = [&] {
    mixer.Start(cry, Tone(0.2f, 0.5f), {});
    Pass(400);
    return Peak();
  };
  const float first = next();
  EXPECT_NEAR(first, 0.5f, 0.05f);
  EXPECT_LT(next(), 0.9f * first);
  for (int i = 0; i < 9; ++i) next();
  EXPECT_NEAR(20 * std::log10(next() / first), -6, 1.5f);
  mixer.Start(other, Tone(0.2f, 0.5f), {});
  Pass(100);
  EXPECT_LT(20 * std::log10(Peak() / first), -6) << "an elite that falls beside him";
  Pass(9000);
  EXPECT_GT(next(), 0.9f * first);
}

// Two shots at once are a blur, and what is out of earshot would take a voice from what is near.
TEST_F(MixerTest, AFollowersShotRightBehindTheCaptainsIsDropped) {
  Sound captain = Described("captain", 9, 0), follower = Described("follower", 9, 0);
  captain.crowd = follower.crowd = true;
  const auto clip = Tone(0.3f);
  EXPECT_NE(mixer.Start(follower, clip, {.volume = 0.5f}), kNoVoice);
  EXPECT_NE(mixer.Start(captain, clip, {}), kNoVoice);
  EXPECT_EQ(mixer.Start(follower, clip, {.volume = 0.5f}), kNoVoice);
  Pass(120);
  EXPECT_NE(mixer.Start(follower, clip, {.volume = 0.5f}), kNoVoice);
  EXPECT_EQ(mixer.Start(captain, clip, {.volume = 0.01f}), kNoVoice) << "too far away";

  Sound cannon = Described("cannon", 9, 0);
  cannon.crowd = true;
  for (int i = 0; i < 12; ++i, Pass(110)) mixer.Start(captain, clip, {});
  mixer.Start(captain, clip, {});
  EXPECT_NE(mixer.Start(cannon, clip, {.volume = 0.5f}), kNoVoice) << "which is rare";
}

TEST_F(MixerTest, AFollowersGunStandsApartFromTheOthers) {
  Sound shot = Described("shot", 9, 0);
  shot.crowd = true;
  const auto change = [&](float volume) {  // dB
    const auto next = [&](float apart) {
      Pass(20000);
      shot.apart = apart;
      mixer.Start(shot, Tone(0.2f), {.volume = volume});
      return Pass(150);
    };
    const float plain = next(0);
    return 20 * std::log10(next(4) / plain);
  };
  EXPECT_NEAR(change(0.5f), 4, 0.5f);
  EXPECT_NEAR(change(1), 0, 0.5f) << "the captain's";
}

TEST_F(MixerTest, AShortShotRingsOnBetweenTheHousesButNotInAHorde) {
  Sound shot = Described("shot", 1, 0);
  shot.crowd = true;
  const auto clip = Tone(0.05f, 0.5f);
  const auto tail = [&](float room, float fight) {
    shot.room = room;
    mixer.SetFight(fight);
    Pass(8000);
    mixer.Start(shot, clip, {});
    return Pass(120);
  };
  EXPECT_LT(tail(0, 0), 1e-5f);
  const float alone = tail(0.3f, 0);
  EXPECT_GT(alone, 0.002f);
  EXPECT_GT(mixer.Start(shot, clip, {}), kNoVoice) << "the echo takes up no voice";
  EXPECT_LT(tail(0.3f, 1), alone / 3);
  EXPECT_LT(Pass(3000), 1e-5f);
}

TEST_F(MixerTest, FiftyBlastsStayBelowFullScaleAndOneIsLeftAlone) {
  const Sound blast = Described("blast", 50, 0);
  const auto clip = Tone(0.3f, 0.6f);
  mixer.Start(blast, clip, {});
  Pass(100);
  EXPECT_NEAR(Peak(), 0.6f, 0.05f);
  for (int i = 0; i < 49; ++i) mixer.Start(blast, clip, {.pitch = 1 + i / 100.f});
  Pass(100);
  EXPECT_LE(Peak(), 1);
  EXPECT_GT(Peak(), 0.9f);
}

TEST_F(MixerTest, ALateClipIsHeardAsLoopOrJingleButNotAsShot) {
  const Sound shot = Described("shot", 1, 0), hum = Described("hum", 1, 0);
  const auto late = Tone(1);
  late->ready = false;
  mixer.Start(shot, late, {});
  EXPECT_EQ(Pass(300), 0);
  late->ready = true;
  EXPECT_EQ(Pass(300), 0);
  late->ready = false;
  Sound jingle = Described("jingle", 1, 0);
  jingle.length = 2;
  mixer.Start(jingle, late, {});
  EXPECT_EQ(Pass(300), 0);
  late->ready = true;
  EXPECT_NEAR(Pass(300), 0.1f, 0.01f);
  Pass(1000);
  late->ready = false;
  mixer.Start(hum, late, {.loop = true});
  EXPECT_EQ(Pass(300), 0);
  late->ready = true;
  EXPECT_NEAR(Pass(300), 0.1f, 0.01f);
}

TEST_F(MixerTest, ATuneTakesItsOpeningsInTurn) {
  const auto take = std::make_shared<Take>();
  std::vector<float> wave(3 * Samples::kRate);  // sections of a second, each louder than the last
  for (size_t i = 0; i < wave.size(); ++i)
    wave[i] = 0.1f * float(1 + i / Samples::kRate) * std::sin(float(i) * 0.06f);
  take->piece = Encode({wave, wave});
  take->ready = true;
  Sound tune = Described("tune", 1, 0);
  tune.music = true;
  tune.openings = {0, 1, 2};
  for (const float level : {0.1f, 0.2f, 0.3f, 0.1f}) {
    const VoiceId voice = mixer.Start(tune, take, {.loop = true});
    EXPECT_NEAR(Pass(300), level, 0.02f);
    mixer.Stop(voice);
  }
  tune.openings.clear();
  mixer.Start(tune, take, {.loop = true});
  EXPECT_NEAR(Pass(300), 0.1f, 0.02f) << "a tune that always begins anew";
}

TEST(Stream, RepeatsAPieceWithoutASeam) {
  std::vector<std::vector<float>> channels(2, std::vector<float>(50'001));
  for (size_t i = 0; i < channels[0].size(); i++) {
    channels[0][i] = 0.5f * std::sin(float(i) * 0.05f);
    channels[1][i] = 0.3f * std::sin(float(i) * 0.11f);
  }
  const std::string file = Encode(channels);
  Stream once(file, false), looped(file, true);
  std::vector<Stream::Frame> frames;
  for (; !once.IsOver(); frames.push_back(once.Next()))
    ASSERT_LT(frames.size(), channels[0].size());
  ASSERT_EQ(frames.size(), channels[0].size());
  EXPECT_NEAR(frames[30'000].left / 32768, channels[0][30'000], 0.02f);
  EXPECT_NEAR(frames[30'000].right / 32768, channels[1][30'000], 0.02f);
  for (size_t i = 0; i < 3 * frames.size(); i++) {
    const Stream::Frame heard = looped.Next(), &known = frames[i % frames.size()];
    ASSERT_NEAR(heard.left, known.left, 1) << i;
    ASSERT_NEAR(heard.right, known.right, 1) << i;
  }
}
