/*
 * Reads all clips of the content folder once, at the first Clip::Find, and samples their keys.
 * Clips collects the XML nodes, then builds each clip after the one that it is like. Its maps do
 * not change after that, so the pointers that Find hands out hold for the rest of the run. Tracks
 * know their bones by the numbers that BoneNumber gives out.
 */
#include "engine/animation/Clip.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/platform/Files.h"
#include "engine/platform/ParseNumber.h"

namespace {

// A transparent order: the maps can be searched with a string_view without making a string.
struct TextOrder : std::less<> {};
std::map<std::string, int, TextOrder> boneNumbers;

// Finds inherited tracks too, so a clip changes its base's row instead of adding a second one. The
// reference holds only until the next track is added.
ClipTrack& TrackOf(Clip& clip, const std::string& bone) {
  const int number = BoneNumber(bone);
  for (ClipTrack& track : clip.tracks)
    if (track.bone == number) return track;
  return clip.tracks.emplace_back(ClipTrack{number, {}, {}, {}});
}

void ReadTrack(Clip& clip, const std::string& bone, const pugi::xml_node& node, float shift,
               bool mirrored) {
  // Mirrored across the plane between left and right: a move changes sign in x, a turn about y and
  // z. A turn of 10 5 3 becomes 10 -5 -3.
  const glm::vec3 same(1), turned = mirrored ? glm::vec3(1, -1, -1) : same,
                           moved = mirrored ? glm::vec3(-1, 1, 1) : same;
  ClipTrack& track = TrackOf(clip, bone);
  // Only rows that are written are replaced; the others keep what the clip inherited.
  if (const auto turn = node.attribute("turn")) track.turn = ReadKeys(turn.value(), shift, turned);
  if (const auto move = node.attribute("move")) track.move = ReadKeys(move.value(), shift, moved);
  if (const auto size = node.attribute("size")) track.size = ReadKeys(size.value(), shift, same);
}

class Clips {
 public:
  // All nodes are gathered before the first clip is built, because "like" may name one that is
  // read later. Of two clips with one name the later node stays.
  Clips() {
    recipe::ReadFolder(ContentPath("world/clips"), [&](pugi::xml_node node) {
      if (std::string_view(node.name()) == "clip") nodes_[node.attribute("name").value()] = node;
    });
    for (const auto& [name, node] : nodes_) Build(name);
  }
  const Clip* Find(std::string_view name) const {
    const auto found = clips_.find(name);
    return found == clips_.end() ? nullptr : &found->second;
  }
  // Names are sorted, so the first one not below "walk." is the only candidate to check. Of
  // walk.spring and walk.zombie it takes walk.spring.
  const Clip* FindOfAnyStyle(std::string_view name) const {
    const std::string start = std::string(name) + ".";
    const auto next = clips_.lower_bound(start);
    return next != clips_.end() && next->first.starts_with(start) ? &next->second : nullptr;
  }

 private:
  // Builds the base first by calling itself; a clip that is already there is returned as it is, so
  // the order of the calls does not matter.
  const Clip& Build(const std::string& name) {
    if (const auto found = clips_.find(name); found != clips_.end()) return found->second;
    const pugi::xml_node node = nodes_[name];
    if (!node) recipe::Complain("there is no clip '{}'", name);
    const recipe::Reading here(node, {"name like length loop stride", "bone mark"});
    // Without this entry a circle of "like" would never end.
    clips_[name];  // a clip that inherits itself finds this empty one
    Clip clip;
    // A full copy of the base; everything below changes or extends the copy, with the inherited
    // values as defaults.
    if (const auto like = node.attribute("like")) clip = Build(like.value());
    clip.name = name;
    clip.length = recipe::Number(node, "length", {}, clip.length);
    clip.loop = node.attribute("loop").as_bool(clip.loop);
    clip.stride = recipe::Number(node, "stride", {}, clip.stride);
    for (const pugi::xml_node bone : node.children("bone")) {
      const recipe::Reading there(bone, {"name turn move size twin"});
      const std::string boneName = bone.attribute("name").value();
      ReadTrack(clip, boneName, bone, 0, false);
      // The other side gets the same keys mirrored and later by this many percent. With twin="50"
      // a key at 60 lands at 110, which ValueAt brings round in a loop.
      if (const auto twin = bone.attribute("twin"))
        ReadTrack(clip, OtherSide(boneName), bone, LeadingNumber<float>(twin.value()), true);
    }
    for (const pugi::xml_node mark : node.children("mark"))
      clip.marks.push_back(
          {LeadingNumber<float>(mark.attribute("at").value()), mark.attribute("name").value()});
    // Inherited marks and new ones stand in one list, so they are sorted together.
    std::stable_sort(clip.marks.begin(), clip.marks.end(),
                     [](const ClipMark& a, const ClipMark& b) { return a.percent < b.percent; });
    return clips_[name] = std::move(clip);
  }

  std::map<std::string, pugi::xml_node, TextOrder> nodes_;
  std::map<std::string, Clip, TextOrder> clips_;
};

}  // namespace

const Clip* Clip::Find(std::string_view name, std::span<const std::string> styles) {
  static const Clips clips;
  for (const std::string& style : styles)
    if (const Clip* own = clips.Find(std::string(name) + "." + style)) return own;
  if (const Clip* common = clips.Find(name)) return common;
  // A body with styles gets null here rather than a clip made for another kind.
  return styles.empty() ? clips.FindOfAnyStyle(name) : nullptr;
}

std::vector<ClipKey> ReadKeys(std::string_view text, float shift, glm::vec3 sign) {
  std::vector<ClipKey> keys;
  while (!text.empty()) {
    const size_t end = std::min(text.find(';'), text.size());
    ClipKey key;
    std::vector<float> numbers;
    for (const std::string& word : recipe::Words(text.substr(0, end)))
      if (!std::isalpha(static_cast<unsigned char>(word[0])))
        numbers.push_back(recipe::Parameters().Number(word));
      else if (const auto ease = EaseNamed(word))
        key.ease = *ease;
      else
        recipe::Complain("no ease called '{}' in \"{}\"", word, text);
    // The last key has no semicolon behind it; min keeps the cut within the text.
    text.remove_prefix(std::min(end + 1, text.size()));
    if (numbers.empty()) continue;
    // A key with a wrong count is kept: with one or three numbers its value is 0, with more than
    // four the surplus is ignored.
    if (numbers.size() != 2 && numbers.size() != 4)
      recipe::Complain("a key has {} numbers: expected a percent and one or three", numbers.size());
    key.percent = numbers[0] + shift;
    if (numbers.size() == 2) key.value = glm::vec3(numbers[1]);
    if (numbers.size() > 3) key.value = {numbers[1], numbers[2], numbers[3]};
    key.value *= sign;
    keys.push_back(key);
  }
  return keys;
}

// Needs at least one key, in rising order of percent.
glm::vec3 ValueAt(const std::vector<ClipKey>& keys, float percent, bool loop) {
  const ClipKey &first = keys.front(), &last = keys.back();
  if (keys.size() == 1) return first.value;
  if (loop) {
    // Brings the percent into the 100 that begin at the first key. With keys from 50 to 110,
    // percent 10 is -40 from the first, becomes 60 and is looked up at 110.
    const float round = std::fmod(percent - first.percent, 100.f);
    percent = first.percent + (round < 0 ? round + 100 : round);
  }
  if (percent <= first.percent) return first.value;
  for (size_t i = 1; i < keys.size(); i++) {
    const ClipKey &from = keys[i - 1], &to = keys[i];
    // The percent is not below "from" here, so the two keys differ and the division is never by 0.
    if (percent < to.percent)
      return glm::mix(from.value, to.value,
                      Eased(to.ease, (percent - from.percent) / (to.percent - from.percent)));
  }
  // The way from the last key to the first of the next round: with keys at 0 and 80 it is 20 long,
  // and percent 90 is half of it. Keys that fill the whole round leave no gap.
  const float gap = first.percent + 100 - last.percent;
  if (!loop || gap <= 0) return last.value;
  return glm::mix(last.value, first.value, Eased(first.ease, (percent - last.percent) / gap));
}

// Numbers count up from 0 in the order in which names are first asked for, so they hold for this
// run only.
int BoneNumber(std::string_view name) {
  const auto found = boneNumbers.find(name);
  if (found != boneNumbers.end()) return found->second;
  return boneNumbers.emplace(name, int(boneNumbers.size())).first->second;
}

std::string OtherSide(std::string bone) {
  if (bone.size() > 2 && bone[bone.size() - 2] == '.') {
    char& side = bone.back();
    side = side == 'L' ? 'R' : side == 'R' ? 'L' : side;
  }
  return bone;
}
