/*
 * Checks how a mixer chooses, blends and limits its voices, by listening to what it renders. Tests
 * build tones in memory, describe sounds by their limits, start them and let time pass by
 * rendering blocks. The level of each tone is known, so the peak of the rendered samples tells
 * which voices are heard and how far they were turned down. What a Start or Stop does to the sound
 * therefore shows only after the next Pass.
 */
#include "engine/audio/Mixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

// A tone of whole waves, so that it loops.
std::shared_ptr<Take> Tone(float seconds, float level = 0.1f) {
  auto take = std::make_shared<Take>();
  // A wave takes 100 samples, so a tone loops smoothly only if its length is a multiple of that.
  // One second, which the loops in these tests use, has 441 waves.
  std::vector<int16_t> samples(size_t(seconds * Samples::kRate));
  for (size_t i = 0; i < samples.size(); ++i)
    samples[i] = int16_t(32767 * level * std::sin(2 * std::numbers::pi * i / 100));
  take->clip = {1, std::move(samples)};
  take->ready = true;
  return take;
}

// At most so many voices of the sound are heard at once, and two starts must lie at least gap
// milliseconds apart.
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
    // Two floats for each frame, left and right. The time is rounded up to whole blocks, so
    // slightly more than asked may pass.
    heard.assign(2 * Mixer::kBlock * size_t(std::ceil(ms / 1000 * Samples::kRate / Mixer::kBlock)),
                 0);
    mixer.Render(heard.data(), heard.size() / 2);
    const size_t end = std::min<size_t>(heard.size(), 2 * 882);
    return Peak(heard.size() - end);
  }
  // Looks at the last Pass only, and from counts floats, not frames.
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
  // 80 ms after the first start both clips of 200 ms still play; another 200 ms later both are
  // over and there is room again.
  EXPECT_EQ(mixer.Start(shot, clip, {}), kNoVoice) << "two are heard already";
  Pass(200);
  EXPECT_NE(mixer.Start(shot, clip, {}), kNoVoice);
}

TEST_F(MixerTest, AShotRingsOnWhenTheNextOneOfItsGunIsDropped) {
  const Sound shot = Described("shot", 4, 80);
  const VoiceId first = mixer.Start(shot, Tone(0.4f), {});
  Pass(40);
  // A dropped start answers the voice it would have replaced, so the caller can go on using that
  // id.
  EXPECT_EQ(mixer.Start(shot, Tone(0.4f), {.instead = first}), first) << "too soon";
  EXPECT_NEAR(Pass(60), 0.1f, 0.01f);
  // Now 100 ms have passed, more than the gap of 80, so the silent tone takes over and the old one
  // is no longer heard.
  EXPECT_NE(mixer.Start(shot, Tone(0.4f, 0), {.instead = first}), first);
  EXPECT_LT(Pass(60), 0.01f);
}

TEST_F(MixerTest, TheLouderOfTwoShotsOfTheSameGunIsHeard) {
  const Sound shot = Described("shot", 1, 80);
  const auto clip = Tone(0.2f);
  // 10 ms lie within the gap of 80 and 100 ms beyond it, where only the limit of one voice is
  // left. The louder shot has to win in both cases.
  for (const int ms : {10, 100}) {
    EXPECT_NE(mixer.Start(shot, clip, {.volume = 0.5f}), kNoVoice);
    Pass(ms);
    EXPECT_NE(mixer.Start(shot, clip, {}), kNoVoice) << "the captain, so many ms later: " << ms;
    Pass(ms);
    EXPECT_EQ(mixer.Start(shot, clip, {.volume = 0.5f}), kNoVoice);
    Pass(300);
  }
}

TEST_F(MixerTest, ALoopThatWasOneTooManyIsHeardWhenAnotherEnds) {
  const Sound hum = Described("hum", 1, 0);
  const VoiceId first = mixer.Start(hum, Tone(1), {.loop = true});
  // Unlike a shot, a loop beyond the limit gets a voice and waits. Its level of 0.4 against 0.1
  // shows which of the two is heard.
  const VoiceId second = mixer.Start(hum, Tone(1, 0.4f), {.loop = true});
  EXPECT_NEAR(Pass(1500), 0.1f, 0.01f);
  mixer.Stop(first);
  EXPECT_NEAR(Pass(300), 0.4f, 0.01f);
  mixer.Stop(second);
  EXPECT_EQ(Pass(300), 0);
}

// The captain's gun is raised above its kind.
TEST_F(MixerTest, WhateverHasALowerRankStepsBackByTheDifferenceAndReturns) {
  struct Case {
    std::optional<float> rank;
    float raised, softer;  // dB
  };
  // The step is rank plus raise minus the giant's 8, and never above 0: 3 gives -5, 0 raised by 4
  // gives -4, 12 gives 0. A sound without a rank doesn't step back at all.
  for (const auto& [rank, raised, softer] :
       {Case{0, 0, -8}, {3, 0, -5}, {0, 4, -4}, {12, 0, 0}, {{}, 0, 0}}) {
    Sound other = Described("other", 1, 0), giant = Described("giant", 1, 0);
    other.rank = rank;
    giant.rank = 8;
    // Compares with the level of the tone alone, 0.05; half of it would be -6 dB. The giant's clip
    // is silent, so the peak belongs to the other sound only.
    const auto change = [&, alone = 0.05f](float ms) { return 20 * std::log10(Pass(ms) / alone); };
    const VoiceId voice = mixer.Start(other, Tone(1, 0.05f), {.loop = true, .raised = raised});
    EXPECT_NEAR(change(200), 0, 0.1f);
    mixer.Start(giant, Tone(1, 0), {.volume = 0});
    EXPECT_NEAR(change(1200), 0, 0.1f) << "the player has switched it off";
    mixer.Start(giant, Tone(1, 0), {});
    EXPECT_NEAR(change(650), softer, 0.3f);
    // The giant's clip lasts one second, so by now it has been over for about another and the
    // level is back.
    EXPECT_NEAR(change(1400), 0, 0.5f);
    mixer.Stop(voice);
    // The rows share one mixer, so the stopped loop must have faded before the next begins.
    Pass(300);
  }
}

TEST_F(MixerTest, MusicDoesNotFlutterBetweenTheWordsOfASpeech) {
  Sound tune = Described("tune", 1, 0), word = Described("word", 2, 0);
  tune.rank = 0;
  word.rank = 6;
  mixer.Start(tune, Tone(1, 0.5f), {.loop = true});
  // The words last 300 ms and follow each other every 330 ms. In the 30 ms between them the tune
  // may creep up from -6 dB, but not above -3.5.
  for (int i = 0; i < 9; ++i) {
    mixer.Start(word, Tone(0.3f, 0), {});
    EXPECT_LT(20 * std::log10(Pass(150) / 0.5f), -5);
    EXPECT_LT(20 * std::log10(Pass(180) / 0.5f), -3.5f);
  }
}

TEST_F(MixerTest, ACalmStreetsShotsAreSofterAndSwellSlowlyWithTheFight) {
  Sound shot = Described("shot", 1, 0);
  shot.crowd = true;
  // With true the -6 dB hold at once and halve the level to 0.05. Without it the way back to 0 dB
  // takes seconds.
  mixer.SetCrowd(-6, true);
  mixer.Start(shot, Tone(1, 0.1f), {.loop = true});
  EXPECT_NEAR(Pass(100), 0.05f, 0.001f);
  mixer.SetCrowd(0);
  EXPECT_LT(Pass(300), 0.075f);
  EXPECT_NEAR(Pass(6000), 0.1f, 0.002f);
}

TEST_F(MixerTest, AShortShotRingsOnBetweenTheHouses) {
  Sound shot = Described("shot", 1, 0);
  // The clip lasts 50 ms and Pass measures the end of 120 ms, so whatever is left is the room's
  // echo.
  const auto tail = [&](float room) {
    shot.room = room;
    mixer.Start(shot, Tone(0.05f, 0.5f), {});
    return Pass(120);
  };
  EXPECT_LT(tail(0), 1e-5f);
  EXPECT_GT(tail(0.3f), 0.001f);
  EXPECT_GT(mixer.Start(shot, Tone(0.05f), {}), kNoVoice) << "the echo takes up no voice";
  EXPECT_LT(Pass(3000), 1e-5f);
}

// The higher its pitch, the sooner a clip is over.
TEST_F(MixerTest, CoinsOfAQuickRowClimbAndTheNextRowBeginsBelow) {
  Sound coin = Described("coin", 9, 10);
  // Semitones for the second coin and the third: 12 doubles the speed and cuts 200 ms to 100, 24
  // makes it 50. Further coins stay on the last step.
  coin.climb = {12, 24};
  const auto clip = Tone(0.2f);
  const auto length = [&] {
    mixer.Start(coin, clip, {});
    mixer.Start(coin, clip, {});  // dropped, and no step
    int ms = 0;
    // Listens in steps of 10 ms until the coin is gone; the limit of 300 keeps an endless one from
    // hanging the test.
    do Pass(10), ms += 10;
    while (Peak() > 0.01f && ms < 300);
    return ms;
  };
  for (const int expected : {200, 100, 50, 50}) EXPECT_NEAR(length(), expected, 20);
  Pass(800);
  EXPECT_NEAR(length(), 200, 20);
}

TEST_F(MixerTest, FiftyBlastsStayBelowFullScaleAndOneIsLeftAlone) {
  const Sound blast = Described("blast", 50, 0);
  const auto clip = Tone(0.3f, 0.6f);
  mixer.Start(blast, clip, {});
  Pass(100);
  EXPECT_NEAR(Peak(), 0.6f, 0.05f);
  // Fifty times 0.6 would be 30 times full scale. The sum must stay within 1, yet above 0.9, so
  // that it isn't turned down more than needed.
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
  // The clip is ready now, but the moment of the shot has passed, so it stays silent.
  late->ready = true;
  EXPECT_EQ(Pass(300), 0);
  late->ready = false;
  Sound jingle = Described("jingle", 1, 0);
  // Its length of 2 is what sets the jingle apart from the shot, which is given up when its clip
  // is late.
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
  // The whole-number division in the loop steps the level from 0.1 to 0.2 and 0.3 each second, so
  // the peak tells at which opening the tune began.
  std::vector<float> wave(3 * Samples::kRate);  // sections of a second, each louder than the last
  for (size_t i = 0; i < wave.size(); ++i)
    wave[i] = 0.1f * float(1 + i / Samples::kRate) * std::sin(float(i) * 0.06f);
  take->piece = Encode({wave, wave});
  take->ready = true;
  Sound tune = Described("tune", 1, 0);
  tune.music = true;
  tune.openings = {0, 1, 2};
  // The fourth start wraps round to the first opening.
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
  // The check in the body stops a stream that never ends. Together with the next one it demands
  // exactly 50001 frames, with nothing added or cut by the encoding.
  for (; !once.IsOver(); frames.push_back(once.Next()))
    ASSERT_LT(frames.size(), channels[0].size());
  ASSERT_EQ(frames.size(), channels[0].size());
  // Frames are on the scale of 16-bit samples, hence the division.
  EXPECT_NEAR(frames[30'000].left / 32768, channels[0][30'000], 0.02f);
  EXPECT_NEAR(frames[30'000].right / 32768, channels[1][30'000], 0.02f);
  // Three rounds are compared with the single pass and not with the source, so the loss of
  // encoding doesn't count and a difference of one step is enough to find a seam.
  for (size_t i = 0; i < 3 * frames.size(); i++) {
    const Stream::Frame heard = looped.Next(), &known = frames[i % frames.size()];
    ASSERT_NEAR(heard.left, known.left, 1) << i;
    ASSERT_NEAR(heard.right, known.right, 1) << i;
  }
}
