// The content check: everything under content/ is read, and whatever it names is there. The tables
// have their own in tables_test.cpp, the texts theirs in tools/tables/texts.py.
#include <gtest/gtest.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/audio/Audio.h"
#include "engine/content/Blueprint.h"
#include "engine/content/Reading.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/render/Effect.h"
#include "engine/render/Figure.h"
#include "engine/render/Ground.h"
#include "engine/render/Light.h"
#include "engine/render/Particles.h"
#include "engine/render/PostProcess.h"
#include "engine/render/Scenery.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Project.h"

namespace {

namespace fs = std::filesystem;
using recipe::Complain;
using Names = std::set<std::string>;

// Taken once at the start of the program, so it goes on naming the real folder while the last test
// uses another. ResourceOf counts on the slash at its end.
const std::string kContent = ContentPath().string() + "/";
// CheckComponent complains of a tag that is not listed here, so a new one has to be entered first.
const Names kTags = {"Untagged",     "Player", "Monster",    "MonsterBoss", "Mouse",    "Animal",
                     "DefenseTower", "MapUI",  "ClickTable", "MainCamera",  "MainLight"};

// Who hears clip events without standing in the file: the rules add him to the animator's object.
const std::map<std::string, std::string> kAddedListeners = {
    {"Animator/Beast", "EliteAnimatorController"},
    {"Animator/Elite", "EliteAnimatorController"},
    {"Animator/SkillBoss", "BossAnimatorController"}};

// What the rules put for the {names} of patterns.xml.
const std::map<std::string, std::string> kPatternValues = {
    {"rank", "1 2 3 4"},
    {"hero", "1 2 3 4 5 6 7 8 9 10 11 12 13 14"},
    {"level", "1 2 3 4 5 6 7 8 9 10"},
    {"folder", "ChangeModel"},
    {"equipment", "1001 1101 1201"},
    {"part", "1"},
    {"attack", ".2"},
    {"blow", "SphereHit"},
    {"start", "Enter"},
    {"fall", "bull_falls"},
    {"stat", "ValueAttack SpeedAttack Hp SpeedMove TimeContinue AttackNumber"}};

// Searches the folders below as well. The extension is given with its dot, or nothing would match.
std::vector<std::string> FilesOf(const std::string& folder, std::string_view extension) {
  std::vector<std::string> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.path().extension() == extension) files.push_back(entry.path());
  // The directory iterator promises no order; sorted, the files are checked in the same order on
  // each machine.
  std::ranges::sort(files);
  return files;
}

// The file has to begin with kContent, whose length is cut off without a look: kContent followed
// by "Animator/Beast.xml" becomes "Animator/Beast".
std::string ResourceOf(const std::string& file) {
  return fs::path(file.substr(kContent.size())).replace_extension();
}

bool HasText(const std::string& group, const std::string& key) {
  // The table is read at the first call and kept for the rest of the run. Group and key are joined
  // by a slash, so the key Close of the group UI is held as "UI/Close".
  static const Names all = [] {
    Names read;
    for (const pugi::xml_node text : recipe::ReadRoot(kContent + "Xml/文本表.xml").children())
      read.insert(
          fmt::format("{}/{}", text.attribute("Type").value(), text.attribute("KEY").value()));
    return read;
  }();
  return all.contains(group + "/" + key);
}

// ------------------------------------------------------------- what components name by a text
bool IsHeard(const Animator& animator, const std::string& operation) {
  // The graph is compared by its beginning, so "Animator/Elite" also covers a graph called
  // "Animator/Elite2". The listener has to be a registered class, as what FindClass returns is
  // used at once.
  for (const auto& [graph, listener] : kAddedListeners)
    if (animator.graph->path.starts_with(graph) && FindClass(listener)->FindOperation(operation))
      return true;
  // Otherwise the event needs a component on the animator's own object; one on an object above or
  // below does not count.
  return std::ranges::any_of(animator.object->Components(), [&](const Component* one) {
    return one->Class().FindOperation(operation) != nullptr;
  });
}

// Holds one clip against the object that plays it: its events need a listener, its tracks an
// object to move, its keys their pictures and its body clips a figure that knows them. The same
// graph may pass on one object and fail on another.
void CheckClip(const Animator& animator, const AnimatorGraph::State& clip) {
  const std::string name = fmt::format("clip {} of {}", clip.name, animator.graph->path);
  for (const AnimatorGraph::Event& event : clip.events)
    if (!IsHeard(animator, event.call))
      Complain("{} calls '{}': expected an operation of a component here", name, event.call);
  for (const AnimatorGraph::Track& track : clip.tracks) {
    if (!animator.object->Child(track.of))
      Complain("{} moves '{}': expected an object below this one", name, track.of);
    // A key without a text names no picture and is passed over.
    for (const AnimatorGraph::Key& key : track.keys)
      if (!key.text.empty() && !Sprite::Read(key.text))
        Complain("{} shows '{}': expected a picture", name, key.text);
  }
  // Body clips matter only to a figure with more than one bone, the same limit as in the check of
  // Figure.
  if (const Figure* figure = animator.object->Below<Figure>(true))
    for (const std::string& body : clip.body)
      if (figure->Toy().skeleton.bones.size() > 1 && !figure->Toy().FindClip(body))
        Complain("{}: '{}' has no clip '{}'", name, figure->model, body);
}

void Check(const Animator& animator) {
  if (!animator.graph) return;
  for (const AnimatorGraph::Layer& layer : animator.graph->layers)
    for (const AnimatorGraph::State& clip : layer.states) CheckClip(animator, clip);
}

void Check(const Figure& figure) {
  const Model& toy = figure.Toy();
  if (toy.skeleton.bones.size() == 1) return;
  // A word may carry more after a colon, and only what stands before it is looked up: "walk:2"
  // asks for "walk". Without a colon find gives npos, and substr keeps the whole word.
  for (const std::string& word : recipe::Words(figure.clips))
    if (!toy.FindClip(word.substr(0, word.find(':'))))
      Complain("'{}' has no clip '{}'", figure.model, word);
}

// The model is fetched for the complaints alone, with the gunner as the body that tries the piece
// on.
void Check(const Dress& dress) { Model::Get("gunner", {}, dress.wear); }

void Check(const AtPoint& follower) {
  const Figure* figure = follower.object->Above<Figure>();
  // The model is asked for with "two" set to 1, so that a point it has only in that shape counts
  // as well.
  const recipe::Parameters withSecondGun = {{"two", "1"}};
  if (figure && !Model::Get(figure->model, withSecondGun).Point(follower.point))
    Complain("'{}' has no point '{}'", figure->model, follower.point);
}

void Check(const Text& text) {
  // Only a text that begins with @ is a key, sought in the group UI: "@Close" needs "UI/Close".
  // Other texts are not looked up.
  if (text.text.starts_with('@') && !HasText("UI", text.text.substr(1)))
    Complain("'{}': expected a key of the text table", text.text);
}

// For this and the next three the look-up itself complains of an unknown name, so its result is
// dropped. The last test expects such messages for 'bang', 'noon' and 'moon'.
void Check(const Particles& particles) { Effect::Find(particles.effect); }
void Check(const Light& light) { LightSet::Named(light.set); }
void Check(const Stage& stage) { LightSet::Named(stage.light); }
void Check(const Ground& ground) { Scenery::Layout(ground.scene); }
// Restart changes the player, which is why this check takes it without const, and CheckAsAnyOf its
// component too.
void Check(ClipPlayer& player) { player.Restart(player.clip); }

// Tries each kind in turn, and the overload of Check follows from the cast, which is allowed
// because IsA has just said yes. A new kind needs both its own Check and a place in the list in
// CheckComponent.
template <class... Kind>
void CheckAsAnyOf(Component& component) {
  ((component.Class().IsA(&kClassKey<Kind>) ? Check(static_cast<Kind&>(component)) : void()), ...);
}

// Whatever links of a component its scene file leaves unset, and the rules do not reckon with it.
void FindUnsetLinks(const void* record, const std::vector<Field>& fields, const std::string& of,
                    std::vector<std::string>& found) {
  for (const Field& field : fields) {
    // The offsets count from the start of the record, so the caller has to pass the very address
    // they were measured from.
    const void* value = static_cast<const char*>(record) + field.offset;
    const TypeInfo& type = *field.type;
    const std::string name = of + field.name;
    // An optional field is skipped with all that lies in it, whether record or list.
    if (field.optional) continue;
    if (type.kind == Kind::Link && !type.get(value)) found.push_back(name);
    // The name grows on the way down: an unset link icon in a record card is reported as
    // "card.icon".
    if (type.kind == Kind::Record) FindUnsetLinks(value, *type.fields(), name + ".", found);
    if (type.kind != Kind::List) continue;
    // A list of links that is empty counts as unset, whereas an empty list of records is accepted.
    if (type.element->kind == Kind::Link && type.count(value) == 0) found.push_back(name);
    if (type.element->kind == Kind::Record)
      for (size_t i = 0; i < type.count(value); i++)
        FindUnsetLinks(type.at(value, i), *type.element->fields(), name + ".", found);
  }
}

void CheckComponent(Component& component) {
  // All unset links of a component are gathered first and go into a single message.
  std::vector<std::string> unset;
  FindUnsetLinks(&component, component.Class().fields, "", unset);
  if (!unset.empty())
    Complain("leaves unset {}: expected a link, or Optional() around it in FIELDS",
             fmt::join(unset, ", "));
  // The tag belongs to the object but is checked for each component, so an object with two of them
  // is reported once for either.
  if (!kTags.contains(component.object->tag()))
    Complain("stands on an object with the unknown tag '{}'", component.object->tag());
  CheckAsAnyOf<Animator, Figure, Dress, AtPoint, Text, Particles, Light, Stage, Ground, ClipPlayer>(
      component);
}

// ------------------------------------------------------------------------------ which files
void CheckResource(const std::string& path) {
  recipe::Parameters unused;
  // The name of the recipe's element decides: an animator is read as a graph, anything else goes
  // to Inspect, which hands its components to CheckComponent and returns false if there is nothing
  // under that path.
  if (std::string_view(FindRecipe(path, unused).name()) == "animator")
    AnimatorGraph::Read(path);
  else if (!Inspect(path, CheckComponent))
    Error(path, "there is no such scene or template");
}

// Puts each value in place of the first {name} and calls itself for the text behind it, so several
// names give all combinations. "A{rank}B{part}" becomes A1B1, A2B1, A3B1 and A4B1, and a pattern
// without braces comes back as it is.
std::vector<std::string> PathsOf(const std::string& pattern) {
  const size_t open = pattern.find('{'), close = pattern.find('}');
  if (open == pattern.npos) return {pattern};
  const auto values = kPatternValues.find(pattern.substr(open + 1, close - open - 1));
  if (values == kPatternValues.end()) {
    Error(pattern, "kPatternValues of the content check does not know this name");
    return {};
  }
  std::vector<std::string> paths;
  for (const std::string& value : recipe::Words(values->second))
    for (const std::string& rest : PathsOf(pattern.substr(close + 1)))
      paths.push_back(pattern.substr(0, open) + value + rest);
  return paths;
}

// Those that others are made of may be incomplete alone: they are checked where they are used.
void CollectIngredients(pugi::xml_node element, Names& found) {
  // An element may itself be named after a template in parts/, so <Card> counts as a use of
  // "parts/Card".
  found.insert(fmt::format("parts/{}", element.name()));
  // A missing attribute yields an empty text, which does no harm in the set because no resource
  // has an empty path.
  for (const char* attribute : {"use", "like", "file"})
    found.insert(element.attribute(attribute).value());
  for (const pugi::xml_node child : element.children()) CollectIngredients(child, found);
}

// Records the log while a test runs and turns the warnings left in it into failures at the end.
// Checks therefore only have to complain, and one run shows all mistakes instead of the first.
class ContentCheck : public testing::Test {
 protected:
  ~ContentCheck() override {
    // Comes before the log is read, so that warnings given while the world is cleared still count.
    World::Reset();
    for (const std::string& mistake : TakeMistakes()) ADD_FAILURE() << mistake;
  }
  Names TakeMistakes() {
    // A set, so a mistake that is met on several ways is reported once.
    Names mistakes;
    for (const LogLine& line : log_.Lines())
      if (line.level == LogLevel::Warn) mistakes.insert(line.source + ": " + line.text);
    // Whoever takes the mistakes also removes them, and the destructor then finds only later ones.
    log_.Clear();
    return mistakes;
  }

 private:
  LogRecorder log_;
};

TEST_F(ContentCheck, EverySceneTemplateAndAnimatorHasAllThatItNames) {
  // Two passes are needed: whether a file is an ingredient of another is known only when all have
  // been read.
  Names resources, ingredients;
  for (const std::string& file : FilesOf(kContent, ".xml")) {
    const std::string path = ResourceOf(file), folder = path.substr(0, path.find('/'));
    // A file directly in content/ has no slash in its path, so its folder is the whole name: that
    // is how "materials" leaves out materials.xml.
    if (Names{"world", "effects", "sound", "ui", "Xml", "materials"}.contains(folder)) continue;
    CollectIngredients(recipe::ReadRoot(file), ingredients);
    // The patterns are searched for ingredients like the rest, but are no resource themselves;
    // their paths are spelled out below.
    if (path != "patterns") resources.insert(path);
  }
  // A scene is checked even if another file uses it.
  for (const std::string& path : resources)
    if (!ingredients.contains(path) || path.starts_with("Scene/")) CheckResource(path);
  for (const pugi::xml_node pattern : recipe::ReadRoot(kContent + "patterns.xml").children())
    for (const std::string& path : PathsOf(pattern.attribute("path").value())) CheckResource(path);
}

// Mostly just reads: a faulty recipe complains while it is read, and the fixture makes a failure
// of it. The expectations add that nothing came back empty.
TEST_F(ContentCheck, EveryRecipeOfModelsClipsPlacesEffectsPicturesAndSoundsIsSound) {
  for (const std::string& name : Model::Names())
    EXPECT_FALSE(Model::Get(name).parts.empty()) << name;
  for (const std::string& piece : Model::WearNames()) Model::Get("gunner", {}, piece);
  EXPECT_NE(Clip::Find("idle"), nullptr);  // reads them all
  EXPECT_FALSE(Effect::Names().empty());
  EXPECT_FALSE(Audio::All().empty());
  Sprite::CheckAll();
  recipe::ReadFolder(kContent + "world/scenes", [](pugi::xml_node place) {
    const recipe::Reading here(place);
    if (const pugi::xml_attribute light = place.attribute("light")) LightSet::Named(light.value());
    if (place.attribute("ground")) Scenery::Layout(place.attribute("name").value());
  });
  for (const pugi::xml_node entry : recipe::ReadRoot(kContent + "materials.xml").children()) {
    Material::Read(entry.attribute("path").value());
    PostProcessProfile::Read(entry.attribute("path").value());
  }
}

TEST_F(ContentCheck, EveryClipMovesBonesThatExist) {
  // The bones of all skeletons go into one set before the first clip is read. A clip is not tied
  // to a model, so it is enough that one skeleton has the bone.
  Names bones;
  recipe::ReadFolder(kContent + "world/models", [&](pugi::xml_node skeleton) {
    for (const pugi::xml_node bone : skeleton.children("bone"))
      bones.insert(bone.attribute("name").value());
  });
  recipe::ReadFolder(kContent + "world/clips", [&](pugi::xml_node clip) {
    for (const pugi::xml_node bone : clip.children("bone")) {
      // Complain is not told a place; this object stands for the element being read.
      const recipe::Reading here(bone);
      if (const char* name = bone.attribute("name").value(); !bones.contains(name))
        Complain("no skeleton has a bone '{}'", name);
    }
  });
}

TEST_F(ContentCheck, EveryJsonFileCanBeRead) {
  // The try block is the body of the loop, so a broken file is reported and the next one still
  // gets its turn.
  for (const std::string& file : FilesOf(kContent, ".json")) try {
      // The top has to be an object or an array; a bare number or text would parse but fail here.
      EXPECT_TRUE(nlohmann::json::parse(*ReadFile(file)).is_structured()) << file;
    } catch (const nlohmann::json::exception& mistake) {
      Error(file, "{}", mistake.what());
    }
}

// Without one of these the player would wait for ever.
TEST_F(ContentCheck, ClipsThatOthersWaitForCloseWithTheirEvent) {
  // Each row names a graph, a clip in it and the call that has to be the last of that clip's
  // events.
  const struct {
    const char *graph, *clip, *event;
  } cases[] = {{"Title", "StartLoading", "OpenMainScence"},
               {"Title", "CloseLoadData", "Leave"},
               {"Waiting", "ADLoading_Close", "CloseADLoading"},
               {"BattleSpeech", "321", "Challege321Over"},
               {"MonsterCard", "Close", "CloseEvent"},
               {"PublicSettlement", "OpenPublicSettlementPlane", "SettlementEndAnimal"},
               {"Burst", "GetGoldDimonds", "UnitMove"},
               {"BeginPanel", "OpenBeginGamePlane", "OpenBeginGamePlane_An"},
               {"HeroLevels", "Advanced_LevelPlane", "AdvancedLevelAnCenter_An"},
               {"SquadSlot", "OpenSelected", "OpenSelectedEnd"},
               {"SquadSlot", "CancelSelected", "DestroyThis"},
               {"SquadCell", "CancelUnSelect", "CancelSelectedEnd"}};
  for (const auto& c : cases) {
    const AnimatorGraph* graph = Load<AnimatorGraph>(fmt::format("Animator/{}", c.graph));
    ASSERT_NE(graph, nullptr) << c.graph;
    // The clip may stand in any layer. Events are tested for emptiness first, because back() needs
    // at least one.
    const bool closes = std::ranges::any_of(graph->layers, [&](const AnimatorGraph::Layer& layer) {
      const AnimatorGraph::State* clip = layer.Find(c.clip);
      return clip && !clip->events.empty() && clip->events.back().call == c.event;
    });
    if (!closes) Error(graph->path, "clip {}: expected {} as its last event", c.clip, c.event);
  }
}

// A monster that reports the beginning of a deed stands still until its end (-1) is reported.
TEST_F(ContentCheck, EveryAttackAndSkillClipReportsItsEnd) {
  // Gives the argument of the last AnimationResponseState in the clip, or the value passed in if
  // there is no clip or it reports nothing.
  const auto report = [](const AnimatorGraph::State* clip, double otherwise) {
    for (size_t i = 0; clip && i < clip->events.size(); i++)
      if (clip->events[i].call == "AnimationResponseState")
        otherwise = clip->events[i].argument.number;
    return otherwise;
  };
  for (const std::string& file : FilesOf(kContent + "Animator", ".xml")) {
    const auto graph = AnimatorGraph::Read(ResourceOf(file));
    if (!graph) continue;
    for (const AnimatorGraph::Layer& layer : graph->layers)
      for (const AnimatorGraph::State& clip : layer.states) {
        // Starting from -1, a clip that reports nothing counts as ended.
        double last = report(&clip, -1);
        const AnimatorGraph::State* at = &clip;
        // Follows up to three further clips while the end is missing. If a clip reports 2 and
        // leads without condition to one that reports -1, last goes from 2 to -1 and all is well;
        // if the second reports nothing, last stays 2 and the third is asked.
        for (int further = 0; last != -1 && at && further < 3; further++) {
          const auto next = std::ranges::find_if(layer.ways, [&](const AnimatorGraph::Way& way) {
            // A way with a condition is followed only out of a looping clip, which does not come
            // to an end by itself.
            return way.from == at->name && (way.when.empty() || at->loop);
          });
          at = next == layer.ways.end() ? nullptr : layer.Find(next->to);
          last = report(at, last);
        }
        if (last != -1)
          Error(file, "clip {}: expected AnimationResponseState -1 in it or those that follow",
                clip.name);
      }
  }
}

TEST_F(ContentCheck, WhatTheRulesAskForByAFixedNameIsThere) {
  // Group 1 is the kind in Load<Kind>, group 2 its path, group 3 the path of SetSprite. The
  // bracket must close right after the quoted path, so a path put together from pieces is not
  // matched.
  const std::regex resource(
      R"re(Load(?:Template|Own|<(\w+)>)\("([^"]+)"\)|SetSprite\("([^"]+)"\))re");
  const std::regex text(R"re(GetText\("([^"]+)", "([^"]+)"\))re");
  const auto exists = [](const std::string& kind, const std::string& path) -> bool {
    if (kind == "Sprite") return Sprite::Read(path) != nullptr;
    if (kind == "Material") return Material::Read(path) != nullptr;
    if (kind == "Sound") return Sound::Read(path) != nullptr;
    // LoadTemplate and LoadOwn leave the kind empty and arrive here, as does a kind not named
    // above.
    return HasTemplate(path);
  };
  for (const std::string& file : FilesOf(ProjectPath("game"), ".cpp")) {
    const std::string code = *ReadFile(file);
    const auto line = [&](const std::smatch& at) {
      return fmt::format("{}:{}", file, 1 + std::count(code.cbegin(), at[0].first, '\n'));
    };
    for (std::sregex_iterator at(code.begin(), code.end(), resource), end; at != end; ++at) {
      // Only one side of the pattern can match, so one of the two groups is empty and joining them
      // gives the path.
      const std::string path = at->str(2) + at->str(3);
      if (!exists((*at)[3].matched ? "Sprite" : at->str(1), path))
        Error(line(*at), "content/ has no '{}'", path);
    }
    for (std::sregex_iterator at(code.begin(), code.end(), text), end; at != end; ++at)
      if (!HasText(at->str(1), at->str(2))) Error(line(*at), "no text for {}", at->str());
  }
}

TEST_F(ContentCheck, TheCheckNamesFileLineElementAndWhatWasExpected) {
  const std::string real = ContentFolder();
  UseContentFolder(FixtureContent());
  CheckResource("Prefab/Faulty");
  // Put back before the messages are compared, since later tests read the real content.
  UseContentFolder(real);
  // These mistakes are wanted; left in the recorder, they would fail the test in the destructor.
  TakeMistakes();
  // Each entry holds file, line and element, so a line added to a fixture file shifts the numbers
  // here.
  for (const char* expected :
       {"Prefab/Faulty.xml:3: <Figure> there is no model 'gunnre'",
        "Prefab/Faulty.xml:6: <Figure> 'gunner' has no clip 'wink'",
        "Prefab/Faulty.xml:9: <Particles> there is no effect 'bang'",
        "Prefab/Faulty.xml:12: <Text> '@Nothing': expected a key",
        "Prefab/Faulty.xml:12: <Text> '#12345' is no colour",
        "Prefab/Faulty.xml:12: <Text> across=\"centre\": expected one of left middle right",
        "Prefab/Faulty.xml:14: <object> active=\"off\": expected yes or no",
        "Prefab/Faulty.xml:15: <Animator> clip Open of Animator/faulty calls 'Opened'",
        "Prefab/Faulty.xml:15: <Animator> clip Open of Animator/faulty moves 'Wing'",
        "Prefab/Faulty.xml:18: <Ground> there is no place 'moon'",
        "Prefab/Faulty.xml:19: <Light> the palette has no light 'noon'",
        "Prefab/Faulty.xml:24: <AtPoint> 'gunner' has no point 'tail'",
        "Prefab/Faulty.xml:28: <Image> sprite=\"ui/unknown\" is missing",
        "Prefab/Faulty.xml:28: <Image> stands on an object with the unknown tag 'Monstre'",
        "Prefab/Faulty.xml:29: <Text> there is no icon 'clsoe'",
        "Prefab/Faulty.xml:32: <UIBase> leaves unset thisLayer:",
        "Prefab/Faulty.xml:36: <ICloudPop> leaves unset des:",
        "Prefab/Faulty.xml:29: <Text> stands on an object with the unknown tag 'Monstre'",
        "Animator/faulty.xml:2: <layer> layer 0 has no clip 'Idel'",
        "Animator/faulty.xml:3: <clip> has no attribute 'lenght': expected one of name",
        "Animator/faulty.xml:3: <clip> figures have no clip 'wobble'",
        "Animator/faulty.xml:4: <track> clips change no property 'glow'",
        "Animator/faulty.xml:5: <event> comes at 9 s",
        "Animator/faulty.xml:6: <evnet> does not belong here: expected one of track event",
        "Animator/faulty.xml:8: <go> layer 0 has no clip 'Shut', used at "
        "content/Prefab/Faulty.xml:15"})
    ExpectError(fmt::format("content/{}", expected));
}

}  // namespace
