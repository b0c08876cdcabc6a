/*
 * Checks the way from recipe text to finished sound: notes read from text, recipes that borrow
 * from each other, sounds and pieces baked to samples, and the bank that keeps clips as files.
 * Tests write small recipes into a temporary folder or read the whole content folder, bake them,
 * and measure loudness, peak, pitch or brightness. Where a bank is used, its folder is declared
 * first, so the bank has ended before the files are removed.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <complex>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/audio/SoundBank.h"
#include "engine/audio/bake/Baker.h"
#include "engine/audio/bake/Notes.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"

namespace {

const std::filesystem::path kRecipes = ContentPath("sound");

// A folder that is gone after the test.
struct Folder {
  // The path is the same for each Folder, so two must not live at once: the first to go would take
  // the other's files with it.
  std::filesystem::path path = PrivateFolder() / "sound-test";
  Folder() { std::filesystem::create_directories(path); }
  ~Folder() { std::filesystem::remove_all(path); }
  std::string Write(const std::string& name, const std::string& text) const {
    // The stream lives only for this statement, so the file is written and closed before the path
    // is handed on.
    std::ofstream(path / name) << text;
    return path / name;
  }
};

// Reads the files of all subfolders into one book, so that recipes can refer to each other across
// files.
bake::Book AllRecipes() {
  std::vector<std::string> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(kRecipes))
    if (entry.is_regular_file()) files.push_back(entry.path());
  return bake::ReadRecipes(files);
}

// "48+52+55@0/0.25" is a chord at the start of the bar that lasts a quarter of it.
std::string Told(const std::vector<bake::Note>& notes) {
  std::string told;
  for (const bake::Note& note : notes) {
    // A strummed note joins the chord before it: its key goes in front of the last @, so 48@0/0.25
    // and a strummed 52 become 48+52@0/0.25. The first note of a list can't be strummed, as there
    // would be no @ to find and insert would throw.
    if (note.strum)
      told.insert(told.rfind('@'), "+" + std::to_string(note.key));
    else
      told +=
          fmt::format("{}{}@{:g}/{:g}", told.empty() ? "" : " ", note.key, note.at, note.length);
  }
  return told;
}

}  // namespace

TEST(NoteText, SplitsBarsEvenlyAndKnowsItsChords) {
  // In the first case each of the four places is a quarter of the bar. The brackets split the
  // third into eighths at 0.5 and 0.625, and the dash adds its quarter to the g: 0.125 + 0.25 =
  // 0.375. In the second case the bare c keeps the octave of b4 and is 60, though 72 would be
  // nearer. Digits count the steps of A minor, from 57 for 1 to 69 for 8, and the star is the
  // whole chord.
  const struct {
    const char *text, *notes;
  } cases[] = {{"c4 . [e g] -", "60@0/0.25 64@0.5/0.125 67@0.625/0.375"},
               {"c5+e5 b4 c", "72+76@0/0.333333 71@0.333333/0.333333 60@0.666667/0.333333"},
               {"1 3 5 8", "57@0/0.25 60@0.25/0.25 64@0.5/0.25 69@0.75/0.25"},
               {"* - x! .", "48+52+57@0/0.5 60@0.5/0.25"}};
  for (const auto& c : cases) {
    bake::NoteReader reader("Am", 48);
    reader.Read(c.text, 0, 1);
    EXPECT_EQ(Told(reader.notes), c.notes) << c.text;
    EXPECT_EQ(reader.trouble, "") << c.text;
  }
}

TEST(Recipes, BorrowAndChangeNamedPartsAndNameTheirFaults) {
  const Folder folder;
  const LogRecorder log;
  // The big duck borrows from duck in its own file and from swan in the next, so borrowing can't
  // be settled before both are read.
  const auto book =
      bake::ReadRecipes({folder.Write("a.xml", R"(<sounds>
    <sound name="duck" kind="prop"><voice name="beak" say="wak" level="-3"/><noise env="1 2 3"/></sound>
    <sound name="big duck" like="duck swan" speed="0.7"><voice name="beak" say="wok"/></sound>
    <sound name="odd" like="goose"><fiddle/></sound></sounds>)"),
                         folder.Write("b.xml", "<sounds><sound name='swan' room='-9'/></sounds>")});
  const bake::Recipe* duck = bake::Find(book, "sound", "big duck");
  ASSERT_TRUE(duck);
  // The beak is matched by its name and changed in place, and the nameless noise comes along, so
  // there are two parts and not three.
  ASSERT_EQ(duck->parts.size(), 2u);
  // Only what the new beak says itself is replaced: say becomes wok, the level of -3 stays.
  EXPECT_EQ(duck->parts[0].Word("say") + duck->parts[0].Word("level"), "wok-3");
  // The kind comes from duck, the room of -9 from swan and the speed of 0.7 is its own; written in
  // a row they read prop-90.7.
  EXPECT_EQ(duck->Word("kind") + duck->Word("room") + duck->Word("speed"), "prop-90.7");
  EXPECT_EQ(log.Count("nothing else is called goose"), 1);
  EXPECT_EQ(log.Count("what is a fiddle?"), 1);
  EXPECT_EQ(log.Lines().back().source, (folder.path / "a.xml:4").string());
}

// One sound of each kind: as loud as the kind wants or at its highest peak, the same every time,
// and over when the recipe says so.
TEST(Baker, KeepsLoudnessPeakAndLength) {
  const LogRecorder log;
  const auto book = AllRecipes();
  std::set<std::string> seen;
  for (const bake::Recipe& recipe : book) {
    // The insert stands last on purpose: a recipe that is skipped for having no id or for being
    // music must not use up its kind.
    if (!recipe.Has("id") || bake::IsMusic(recipe) || !seen.insert(recipe.Word("kind")).second)
      continue;
    const bake::Recipe* kind = bake::Find(book, "kind", recipe.Word("kind"));
    ASSERT_TRUE(kind) << recipe.place;
    const auto channels = bake::Bake(book, recipe, *kind, 1);
    // Takes off 0 dB for one channel and about 3 dB for two, so that sounds with one ear and with
    // two are held to the same mark.
    const double loud = bake::Loudness(channels, 200) - 10 * std::log10(channels.size()),
                 peak = 20 * std::log10(std::max(bake::PeakOf(channels.front()),
                                                 bake::PeakOf(channels.back())));
    const double loudWanted = kind->Number("loud", 0), peakWanted = kind->Number("peak", 0);
    EXPECT_LE(loud, loudWanted + 0.1) << recipe.Name();
    EXPECT_LE(peak, peakWanted + 0.1) << recipe.Name();
    // The two checks above only set upper bounds, and silence would pass them. This one demands
    // that at least one of the bounds is reached.
    EXPECT_TRUE(loud > loudWanted - 0.1 || peak > peakWanted - 0.1)
        << recipe.Name() << ' ' << loud << ' ' << peak;
    EXPECT_LE(bake::MsAt(channels[0].size()), bake::LengthOf(book, recipe) * 1000 + 1)
        << recipe.Name();
    // The same take baked twice must match sample for sample, so whatever is random in it has to
    // be repeatable.
    EXPECT_EQ(bake::Bake(book, recipe, *kind, 1), channels) << recipe.Name();
  }
  // Guards against a loop that skipped nearly everything and so proved nothing.
  EXPECT_GE(seen.size(), 13u);
  EXPECT_EQ(log.Lines().size(), 0u);
}

TEST(Baker, TheMenusTuneIsAsLoudInBothEars) {
  const auto book = AllRecipes();
  const auto ears = bake::PlayPiece(book, *bake::Find(book, "piece", "town-tune"), {});
  ASSERT_EQ(ears.size(), 2u);
  // The window is one sample longer than the tune, so each ear is measured as a whole and not in
  // short pieces.
  const double whole = bake::MsAt(ears[0].size() + 1);
  EXPECT_NEAR(bake::Loudness({ears[0]}, whole), bake::Loudness({ears[1]}, whole), 0.5);
}

TEST(Baker, ASectionIsAsLoudAsItSays) {
  const Folder folder;
  folder.Write("tune.xml", R"(<music><kind name="k" loud="-20" peak="-3"/>
    <sound name="beep"><tone env="5 note 5"/></sound>
    <piece name="tune" kind="k" tempo="120" order="A B"><player name="beep" like="beep" room="-60"/>
      <section name="A" chords="C | C"><line on="beep">c5 c c c</line></section>
      <section name="B" like="A" level="-12"/></piece></music>)");
  const auto book = bake::ReadRecipes({folder.path / "tune.xml"});
  const auto ears = bake::PlayPiece(book, *bake::Find(book, "piece", "tune"), {});
  // Both sections have two bars. At 120 beats a minute a bar of four beats takes 2 s, so the
  // second section opens at 4 s, in the middle of the samples.
  const auto half = ears[0].begin() + std::ssize(ears[0]) / 2;
  const bake::Samples loud(ears[0].begin(), half), soft(half, ears[0].end());
  // B takes its notes from A and changes nothing but the level, so the whole difference is the -12
  // dB it asks for.
  EXPECT_NEAR(bake::Loudness({soft}, 400) - bake::Loudness({loud}, 400), -12, 1);
  EXPECT_EQ(bake::OpeningsOf(*bake::Find(book, "piece", "tune")), (std::vector<float>{0, 4}));
}

TEST(Baker, AFillReplacesALinesLastBar) {
  const Folder folder;
  folder.Write("tune.xml", R"(<music><sound name="beep"><tone env="5 note 5"/></sound>
    <piece name="tune" tempo="240" order="A B C"><player name="beep" like="beep" room="-90"/>
      <section name="A" chords="C | C"><line on="beep" fill=".">c5</line></section>
      <section name="B" like="A"><line on="beep" fill="c5"/></section>
      <section name="C" like="A"><line on="beep">. | c5</line></section></piece></music>)");
  const auto book = bake::ReadRecipes({folder.path / "tune.xml"});
  const auto ear = bake::PlayPiece(book, *bake::Find(book, "piece", "tune"), {})[0];
  std::string heard;
  // At 240 beats a minute a bar lasts one second, so this listens once in each of the six bars,
  // 0.3 s after its start.
  for (double second = 0.3; second < 6; ++second) {
    const auto from = ear.begin() + std::ptrdiff_t(second * bake::kRate);
    heard += bake::PeakOf({from, from + 9999}) > 0.01 ? 'x' : '.';
  }
  // Two bars for each section. A repeats its c5 but its fill silences the second bar: "x.". B
  // keeps the line and fills with c5: "xx". C writes both bars itself and has no fill: ".x".
  EXPECT_EQ(heard, "x.xx.x");
}

// A hand stops the string with its note, and a harder stroke is brighter, not only louder.
TEST(Baker, APieceIsPlayedByHand) {
  const Folder folder;
  folder.Write("tune.xml", R"(<music><sound name="saw"><tone wave="saw" env="2 0 3000"/></sound>
    <piece name="tune" tempo="60" tune="5" order="A"><player name="free" like="saw" room="-90"/>
      <player name="held" like="saw" damp="30" room="-90"/>
      <section name="A" chords="C | C | C | C">
        <line on="free">c4 . . . | . | . | .</line><line on="held">. | c4! . . . | c4? . . . | .</line>
      </section></piece></music>)");
  const auto book = bake::ReadRecipes({folder.path / "tune.xml"});
  const auto ear = bake::PlayPiece(book, *bake::Find(book, "piece", "tune"), {})[0];
  // Cuts out half a second. At 60 beats a minute a beat is a second and a bar four, so the notes
  // begin at 0, 4 and 8.
  const auto at = [&](double seconds) {
    const auto from = ear.begin() + std::ptrdiff_t(seconds * bake::kRate);
    return bake::Samples(from, from + std::ptrdiff_t(bake::kRate / 2));
  };
  // Tells how many dB the part around and above 4000 Hz lies below the whole. Being a difference,
  // it doesn't change when the same sound is merely played louder.
  const auto highs = [](const bake::Samples& sound) {
    bake::Filter filter;
    filter.Tune(4000, 0.7);
    bake::Samples out;
    for (const float x : sound) filter.Push(x), out.push_back(float(filter.high));
    return bake::Loudness({out}, 400) - bake::Loudness({sound}, 400);
  };
  // Both notes are written one beat long. The free one still rings 0.2 s after its end, the damped
  // one has fallen below a hundredth by then.
  EXPECT_GT(bake::PeakOf(at(1.2)), 0.04 * bake::PeakOf(at(0)));
  EXPECT_LT(bake::PeakOf(at(5.2)), 0.01 * bake::PeakOf(at(4)));
  // The stroke marked ! falls at 4 s, the one marked ? at 8 s; 3 dB more of highs is a change of
  // tone, as volume cancels out.
  EXPECT_GT(highs(at(4)), highs(at(8)) + 3);
  // Counts upward passes through zero, one for each wave, and doubles them, since the piece lasts
  // half a second. A c4 of 261.6 Hz raised by five semitones is 349.2 Hz.
  const auto rises = [](const bake::Samples& sound) {
    int count = 0;
    for (size_t i = 1; i < sound.size(); ++i) count += sound[i - 1] < 0 && sound[i] >= 0;
    return 2 * count;
  };
  EXPECT_NEAR(rises(at(0.2)), 349, 4) << "c4, moved by five semitones";
}

// A kazoo that leads 20 cents too low sours the whole band.
TEST(Baker, InstrumentsAreInTune) {
  const auto book = AllRecipes();
  // Measures how much of one pitch is in a sound: each sample is turned back by the angle that
  // pitch has reached, so only what swings with it adds up. The first 4000 samples, with the
  // attack, are left out, and the sound must have at least 17000.
  const auto strength = [](const bake::Samples& sound, double hertz) {
    std::complex<double> sum, turn(1);
    for (size_t i = 4000; i < 17000;
         ++i, turn *= std::polar(1., -bake::kTurn * hertz / bake::kRate))
      sum += turn * double(sound[i]);
    return std::abs(sum);
  };
  for (const char* name : {"musicbox", "toypiano", "marimba", "uke", "banjo", "bass", "kazoo",
                           "whistle", "squeezebox", "tuba"}) {
    const bake::Recipe& instrument = *bake::Find(book, "sound", name);
    double off = 0;
    for (const int key : {52, 60, 67})
      for (const int take : {1, 2, 3}) {
        const auto sound = bake::PlaySound(book, instrument, key, 600, take);
        double best = 0, at = 0;
        // Tries 21 pitches, 5 cents apart, around the wanted one and keeps the strongest. Key 69
        // is 440 Hz, so key 60 is looked for around 261.6 Hz.
        for (double cents = -50; cents <= 50; cents += 5) {
          const double now = strength(sound, 440 * std::exp2((key - 69) / 12. + cents / 1200));
          if (now > best) best = now, at = cents;
        }
        // Three keys with three takes each make nine sounds, so a ninth of each adds up to the
        // mean.
        off += at / 9;
      }
    EXPECT_NEAR(off, 0, 9) << name;
  }
}

TEST(Baker, GreatMomentsAreHeardWithTwoEars) {
  const auto book = AllRecipes();
  for (const char* name : {"title", "结算_胜利", "解锁新章节bgm"}) {
    const bake::Recipe& recipe = *bake::Find(book, "sound", name);
    const auto ears = bake::Bake(book, recipe, *bake::Find(book, "kind", recipe.Word("kind")), 0);
    ASSERT_EQ(ears.size(), 2u) << name;
    bake::Samples middle, side;
    for (size_t i = 0; i < ears[0].size(); ++i) {
      // The sum holds what both ears share, the difference what sets them apart. Two equal ears
      // would leave the side silent, and the check below allows it to be at most 14 dB softer than
      // the middle.
      middle.push_back(ears[0][i] + ears[1][i]);
      side.push_back(ears[0][i] - ears[1][i]);
    }
    EXPECT_GT(bake::Loudness({side}, 400), bake::Loudness({middle}, 400) - 14) << name;
  }
}

TEST(SoundBank, NamesTheLineOfAMistakeInTheTableOfKinds) {
  const struct {
    const char *table, *text;
  } cases[] = {{R"(<kind name="k" rnak="3"/>)", "what is rnak?"},
               {R"(<kind name="k" rank="3 dB"/>)", "rank is not a number: 3 dB"},
               {R"(<kind name="k" crowd="on"/>)", "crowd is neither yes nor no: on"},
               {R"(<kind name="k" rank=3/>)", "Error parsing element attribute"},
               {R"(<sound id="1" name="beep" kind="j"/>)", "no such kind"}};
  for (const auto& c : cases) {
    const Folder folder;
    const LogRecorder log;
    // The faulty element always lands on the third line, behind the opening tag and a good kind,
    // and that is the line the log has to name.
    folder.Write("kinds.xml", fmt::format("<kinds>\n<kind name='first'/>\n{}\n</kinds>", c.table));
    const SoundBank bank(folder.path, folder.path / "cache");
    ASSERT_FALSE(log.Lines().empty()) << c.table;
    // Only the first entry is compared, so a mistake may cause further ones.
    EXPECT_EQ(log.Lines()[0].source, (folder.path / "kinds.xml:3").string());
    EXPECT_EQ(log.Lines()[0].text, c.text);
  }
}

TEST(SoundBank, NoMeansNo) {
  const Folder folder;
  folder.Write("beeps.xml", R"(<sounds><kind name="many" crowd="yes"/><kind name="one" crowd="no"/>
    <sound id="-1" name="shot" kind="many"/><sound id="-1" name="shout" kind="one"/></sounds>)");
  const SoundBank bank(folder.path, folder.path / "cache");
  EXPECT_TRUE(bank.Find("shot")->crowd);
  // It isn't enough that the attribute is there; its word has to be read.
  EXPECT_FALSE(bank.Find("shout")->crowd);
}

TEST(SoundBank, KeepsClipsAndRepairsBrokenOnes) {
  const Folder folder;
  folder.Write("beep.xml", R"(<sounds><kind name="k" loud="-20" peak="-3"/>
    <sound id="5" name="beep" kind="k"><tone pitch="440" env="5 200 100"/></sound></sounds>)");
  // Opens a new bank on each call, so a clip made by an earlier call can come back only by way of
  // the cache folder. The samples are copied out because the bank and the take end with the call.
  const auto frames = [&] {
    SoundBank bank(folder.path, folder.path / "cache");
    const auto take = bank.Get(*bank.Find("beep"), 0);
    bank.WaitUntilPrepared();
    EXPECT_TRUE(take->ready);
    return std::vector(take->clip.samples.begin(), take->clip.samples.end());
  };
  const auto baked = frames();
  std::filesystem::path kept;
  // A folder is visited before what it holds, so with a single clip in the cache the last path is
  // the clip's file.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path / "cache"))
    kept = entry.path();
  // Opened for reading and writing the file isn't emptied; just its last two bytes change, which
  // are the last 16-bit sample.
  std::fstream(kept, std::ios::in | std::ios::out | std::ios::binary).seekp(-2, std::ios::end)
      << "ab";
  auto read = frames();
  ASSERT_EQ(read.size(), baked.size());
  EXPECT_NE(read.back(), baked.back()) << "it did not come from the file";
  // With that one sample put back all the others must be equal, so nothing else was touched.
  read.back() = baked.back();
  EXPECT_EQ(read, baked);

  // Half a file can't give the whole clip, so the bank has to bake it again and arrive at the same
  // samples.
  std::filesystem::resize_file(kept, std::filesystem::file_size(kept) / 2);
  EXPECT_EQ(frames(), baked);
}

TEST(SoundBank, EndsWithoutMakingAllThatIsAskedFor) {
  const Folder folder;
  std::vector<std::shared_ptr<const Take>> takes;
  {
    // The bank ends right after the last request, while the takes live on outside the block and
    // can still tell whether their baking had begun.
    SoundBank bank(kRecipes, folder.path / "cache");
    for (const Sound* sound : bank.All()) takes.push_back(bank.Get(*sound, 0));
  }
  const auto begun = std::count_if(takes.begin(), takes.end(), [](auto& t) { return t->begun; });
  // An ending bank that first worked off its queue would have begun them all.
  EXPECT_LT(begun, std::ssize(takes) / 2);
}

// At the first start everything is missing, and the first battle wants its shots now.
TEST(SoundBank, MakesWhatIsWantedBesideWhatNobodyWaitsFor) {
  const Folder folder;
  std::string recipes = R"(<sounds><kind name="k" loud="-20" peak="-3"/>
    <sound id="1" name="shot" kind="k"><tone pitch="440" env="5 20 5"/></sound>)";
  // Forty sounds of a minute or more keep the bank busy far longer than the test waits.
  for (int i = 0; i < 40; ++i)
    recipes += fmt::format(R"(<sound id="-1" name="long{}" kind="k">
      <noise band="900>500" tremolo="3 9" env="5 60000 5" times="5" every="9"/></sound>)",
                           i);
  folder.Write("many.xml", recipes + "</sounds>");
  SoundBank bank(folder.path, folder.path / "cache");
  // This asks for the shot as well, so the later Get has to bring forward something that may
  // already be waiting.
  bank.PrepareAll();
  std::this_thread::sleep_for(std::chrono::milliseconds(100));  // all are at work
  const auto shot = bank.Get(*bank.Find("shot"), 0);
  while (!shot->ready) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  // The cache is searched as soon as the shot is ready; had it waited for its turn, a long one
  // could have been finished before.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path / "cache"))
    EXPECT_FALSE(entry.path().filename().string().starts_with("long")) << "it came first";
}

// Whatever is asked for by name alone shares the number -1.
TEST(SoundBank, KeepsSoundsWithoutANumberApart) {
  const Folder folder;
  folder.Write("two.xml", R"(<sounds><kind name="k" loud="-20" peak="-3"/>
    <sound id="-1" name="short" kind="k"><tone pitch="440" env="5 100 50"/></sound>
    <sound id="-1" name="long" kind="k"><tone pitch="880" env="5 600 50"/></sound></sounds>)");
  const auto length = [&](const std::string& name) {
    SoundBank bank(folder.path, folder.path / "cache");
    const auto take = bank.Get(*bank.Find(name), 0);
    bank.WaitUntilPrepared();
    return take->clip.samples.size();
  };
  // The order matters: the short clip is in the cache when the long one is asked for. A file named
  // by the number alone would now be taken for it, and the lengths, about 155 and 655 ms, would
  // come out the same.
  const size_t first = length("short");
  EXPECT_GT(length("long"), 2 * first);
  EXPECT_EQ(length("short"), first);
}
