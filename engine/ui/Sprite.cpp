#include "engine/ui/Sprite.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <functional>
#include <sstream>
#include <unordered_map>
#include <utility>

#include "engine/content/Load.h"
#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/platform/Files.h"
#include "engine/platform/ParseNumber.h"
#include "engine/platform/Workers.h"
#include "engine/render/Gpu.h"
#include "engine/render/Pixels.h"
#include "engine/ui/Photograph.h"

namespace {

using recipe::ColorOf, recipe::Complain, recipe::Parameters, recipe::Reading;

// ---------------------------------------------------------------- the table of pictures
struct Entry {
  pugi::xml_node node;
  Parameters words;
};

class Table {
 public:
  static Table& Get() {
    static Table table;
    return table;
  }
  const Entry* Find(const std::string& path) const {
    auto found = entries_.find(path);
    return found == entries_.end() ? nullptr : &found->second;
  }
  std::vector<std::string> Paths() const {
    std::vector<std::string> paths;
    for (const auto& [path, entry] : entries_) paths.push_back(path);
    return paths;
  }

 private:
  Table() {
    const pugi::xml_node root = recipe::ReadRoot(ContentPath("ui/pictures.xml"));
    const Reading file(root, {.elements = "list picture"});
    for (pugi::xml_node node : root.children("picture")) {
      const Reading here(node, {"path each size file model cut letters outline outlineSize",
                                "with box image letters"});
      const char* each = node.attribute("each").value();
      pugi::xml_node list = root.find_child_by_attribute("list", "name", each);
      if (*each && !list) Complain("there is no list '{}'", each);
      if (const auto models = list.attribute("models"))
        list = recipe::ReadRoot(ContentPath(models.value()));
      AddAll(node, {node, list}, {});
    }
  }
  // One picture for every combination of their rows.
  void AddAll(pugi::xml_node node, std::vector<pugi::xml_node> lists, const Parameters& words) {
    if (lists.empty()) return Add(node, words);
    const pugi::xml_node list = lists.back();
    lists.pop_back();
    const char* rows = list.child("model") ? "model" : "with";
    if (!list.child(rows)) AddAll(node, lists, words);
    for (pugi::xml_node row : list.children(rows))
      AddRow(node, lists, row.first_attribute(), words);
  }
  // id="01..10" counts, keeping its zeros.
  void AddRow(pugi::xml_node node, const std::vector<pugi::xml_node>& lists,
              pugi::xml_attribute word, Parameters words) {
    if (!word) return AddAll(node, lists, words);
    for (const std::string& value : recipe::Counted(word.value())) {
      words.Set(word.name(), value);
      AddRow(node, lists, word.next_attribute(), words);
    }
  }
  void Add(pugi::xml_node node, const Parameters& words) {
    const bool mayHaveExceptions = !node.attribute("each").empty();  // further up
    std::istringstream paths(words.Word(node.attribute("path").value()));
    for (std::string path; std::getline(paths, path, '|');)
      if (!entries_.emplace(path, Entry{node, words}).second && !mayHaveExceptions)
        Complain("'{}' stands twice", path);
  }
  std::unordered_map<std::string, Entry> entries_;
};

class Reader {  // attributes of one element with its words filled in
 public:
  Reader(pugi::xml_node node, const Parameters& words) : node_(node), words_(words) {}
  bool Has(const char* name) const { return !node_.attribute(name).empty(); }
  std::string Text(const char* name) const { return words_.Word(node_.attribute(name).value()); }
  float Number(const char* name, float otherwise = 0) const {
    const std::string text = Text(name);
    return text.empty() ? otherwise : words_.Number(text);
  }
  vec2 Pair(const char* name, vec2 otherwise) const {
    const std::string text = Text(name);
    std::string_view rest = text;
    const auto x = TakeNumber<float>(rest);
    return x ? vec2(*x, TakeNumber<float>(rest).value_or(*x)) : otherwise;
  }
  Color Paint(const char* name, Color otherwise = {0, 0, 0, 0}) const {
    return Has(name) ? ColorOf(Text(name)) : otherwise;
  }

 private:
  pugi::xml_node node_;
  const Parameters& words_;
};

void ReadInset(const std::string& text, Sprite::Layer& layer) {
  std::istringstream in(text);
  std::string word;
  int count = 0;
  for (; count < 4 && in >> word; count++)
    (word.back() == '%' ? layer.insetParts : layer.inset)[count] =
        LeadingNumber<float>(word) * (word.back() == '%' ? 0.01f : 1);
  for (vec4* side : {&layer.inset, &layer.insetParts}) {
    if (count == 1) *side = vec4((*side)[0]);
    if (count == 2) (*side)[2] = (*side)[0], (*side)[3] = (*side)[1];
  }
}

// "2.5 4 #FFFFFF80": numbers first, the colour last
std::vector<float> ReadBand(const std::string& text, Color& color) {
  std::istringstream in(text);
  std::vector<float> numbers;
  for (std::string word; in >> word;)
    if (std::isalpha(uint8_t(word[0])) || word[0] == '#')
      color = ColorOf(word);
    else
      numbers.push_back(LeadingNumber<float>(word));
  return numbers;
}

LetterColors ReadLetters(const Reader& in) {
  LetterColors result;
  result.fill = in.Paint("letters", result.fill);
  result.line = in.Paint("outline", result.line);
  result.outline = in.Number("outlineSize", in.Has("outline") ? 0.075f : 0);
  return result;
}

BoxLook ReadBox(const Reader& in) {
  BoxLook box;
  box.radius = in.Number("radius");
  box.border = in.Number("border");
  box.line = in.Paint("line", box.border > 0 ? ColorOf("#13202C") : Color{0, 0, 0, 0});
  std::istringstream fill(in.Text("fill"));
  std::string top, bottom;
  if (fill >> top) box.top = box.bottom = ColorOf(top);
  if (fill >> bottom) box.bottom = ColorOf(bottom);
  if (const auto band = ReadBand(in.Text("light"), box.light); !band.empty())
    box.lightBand = band.size() > 1 ? vec2(band[0], band[1]) : vec2(0, band[0]);
  if (const auto shade = ReadBand(in.Text("shadow"), box.shadow);
      !shade.empty()) {  // down, blur, grow
    box.shadowOffset.y = shade[0];
    if (shade.size() > 1) box.shadowBlur = shade[1];
    if (shade.size() > 2) box.shadowGrow = shade[2];
  }
  return box;
}

Sprite::Layer ReadLayer(pugi::xml_node node, const Parameters& words) {
  const Reading here(
      node, {"inset turn from below sinks repeat path icon text letters outline outlineSize "
             "radius border line fill light shadow"});
  const Reader in(node, words);
  Sprite::Layer layer;
  const std::string kind = node.name();
  layer.kind = kind == "box"       ? Sprite::Layer::Box
               : kind == "letters" ? Sprite::Layer::Letters
                                   : Sprite::Layer::Picture;
  ReadInset(in.Text("inset"), layer);
  layer.turn = in.Number("turn");
  layer.fromHeight = in.Number("from", 0);
  layer.belowHeight = in.Number("below", 1e6f);
  layer.sinks = in.Has("sinks");
  layer.repeat = in.Number("repeat");
  layer.text = letters::Icon(in.Text("icon")) + in.Text(kind == "letters" ? "text" : "path");
  layer.colors = ReadLetters(in);
  if (layer.kind == Sprite::Layer::Box) layer.box = ReadBox(in);
  if (in.Text("shadow").find('%') != std::string::npos)
    layer.blurPart = std::exchange(layer.box.shadowBlur, 0.f) / 100;
  return layer;
}

// ---------------------------------------------------------------- textures
Pixels Multiplied(
    Pixels pixels) {  // the painter wants alpha in the colours, so that edges stay clean
  for (size_t i = 0; i < pixels.rgba.size(); i += 4)
    for (int c = 0; c < 3; c++)
      pixels.rgba[i + c] = uint8_t((pixels.rgba[i + c] * pixels.rgba[i + 3] + 127) / 255);
  return pixels;
}

// Pictures in memory. All of them would take 270 MB: those that were not on the screen for longest
// shrink to a draft, which is seen for the few frames until they are read again.
struct Print {
  std::unique_ptr<gpu::Texture> whole, draft;
  bool tried = false;
  int asked = 0;  // in which drawing
};
struct Album {
  std::unordered_map<const Sprite*, Print> prints;
  size_t bytes = 0;
  int drawing = 0;
};

size_t MemoryOf(const std::unique_ptr<gpu::Texture>& texture) {
  return texture ? size_t(texture->Width()) * texture->Height() * 4 * 4 / 3 : 0;
}

Color Times(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

BoxLook Tinted(BoxLook box, Color tint) {
  for (Color* color : {&box.line, &box.top, &box.bottom, &box.light}) *color = Times(*color, tint);
  box.shadow.a *= tint.a;
  return box;
}

}  // namespace

Sprite::Sprite() = default;
Sprite::~Sprite() { Forget(); }

std::unique_ptr<Sprite> Sprite::Read(const std::string& path) {
  auto sprite = std::make_unique<Sprite>();
  sprite->path = path;
  const Entry* entry = Table::Get().Find(path);
  if (!entry) {
    sprite->file = ContentPath(path + ".png");
    if (!std::filesystem::exists(sprite->file)) return nullptr;
    return sprite;
  }
  const Reading here(entry->node);
  const Reader in(entry->node, entry->words);
  sprite->size = in.Pair("size", sprite->size);
  if (in.Has("file")) sprite->file = ContentPath(in.Text("file"));
  sprite->model = in.Text("model");
  sprite->cut = in.Text("cut");
  if (in.Has("letters")) sprite->letters = std::make_shared<LetterColors>(ReadLetters(in));
  for (pugi::xml_node child : entry->node.children())
    if (std::string(child.name()) != "with")
      sprite->layers.push_back(ReadLayer(child, entry->words));
  return sprite;
}

std::vector<std::string> Sprite::Paths() { return Table::Get().Paths(); }

void Sprite::CheckAll() {
  for (const std::string& path : Paths()) {
    const std::unique_ptr<Sprite> sprite = Read(path);
    const Reading here(Table::Get().Find(path)->node);
    if (!sprite->file.empty() && Pixels::Load(sprite->file).rgba.empty())
      Complain("'{}' cannot be read", sprite->file);
    if (!sprite->model.empty()) CheckSubject(sprite->model);
    for (const Layer& layer : sprite->layers)
      if (layer.kind == Layer::Picture && !Read(layer.text))
        Complain("there is no picture '{}'", layer.text);
  }
}

vec2 Sprite::NativeSize() const {
  if (size != vec2(0) || file.empty()) return size == vec2(0) ? vec2(100) : size;
  const Pixels pixels = Pixels::Load(file);
  return vec2(pixels.width, pixels.height) * 0.5f;  // stored at twice their size
}

vec2 Sprite::Shape() const {
  const gpu::Texture* photograph = layers.empty() && gpu::Context::Current() ? Seen() : nullptr;
  return photograph ? vec2(photograph->Width(), photograph->Height()) : NativeSize();
}

float Sprite::Border() const {
  for (const Layer& layer : layers)
    if (layer.box.border > 0 && layer.inset == vec4(0)) return layer.box.border;
  return 0;
}

const Sprite* Sprite::WhenOff() const {
  return path.starts_with("ui/button/") ? ::Load<Sprite>("ui/button/grey") : this;
}

const gpu::Texture* Sprite::Photograph() const {
  auto& album = gpu::Own<Album>();
  Print& print = album.prints[this];
  print.asked = album.drawing;
  if (print.tried) return print.whole.get();
  if (workers::patience && *workers::patience <= 0) return nullptr;
  const workers::Spending spending;
  std::optional<Pixels> pixels = model.empty() ? Pixels::Load(file) : TakePhotograph(model, cut);
  if (!pixels) return nullptr;
  print.tried = true;
  if (pixels->rgba.empty()) {
    Complain("the picture '{}' cannot be read", path);
    return nullptr;
  }
  print.whole = std::make_unique<gpu::Texture>(Multiplied(std::move(*pixels)), true);
  album.bytes += MemoryOf(print.whole);
  return print.whole.get();
}

void Sprite::Forget() const {
  auto& album = gpu::Own<Album>();
  const auto print = album.prints.find(this);
  if (print == album.prints.end()) return;
  album.bytes -= MemoryOf(print->second.whole);
  album.prints.erase(print);
}

void Sprite::MakeRoom() {
  constexpr size_t kRoom = 96 << 20;
  constexpr int kDraft = 2;     // halved so often
  constexpr int kDrawings = 2;  // in a frame: behind the world and before it
  auto& album = gpu::Own<Album>();
  album.drawing++;
  std::vector<Print*> prints;
  for (auto& [sprite, print] : album.prints)
    if (print.whole) print.draft.reset(), prints.push_back(&print);  // the last drawing had some
  if (album.bytes <= kRoom) return;
  std::ranges::sort(prints, std::less(), &Print::asked);
  for (Print* oldest : prints) {
    if (album.bytes <= kRoom) return;
    if (oldest->asked + kDrawings >= album.drawing) return;  // all of them are on the screen
    const gpu::Texture& whole = *oldest->whole;
    auto draft = std::make_unique<gpu::Texture>(std::max(whole.Width() >> kDraft, 1),
                                                std::max(whole.Height() >> kDraft, 1),
                                                gpu::Texture::Format::Rgba);
    draft->Copy(whole, kDraft);
    album.bytes -= MemoryOf(oldest->whole);
    *oldest = {.draft = std::move(draft)};
  }
}

const gpu::Texture* Sprite::Seen() const {
  const gpu::Texture* photograph = Photograph();
  return photograph ? photograph : gpu::Own<Album>().prints[this].draft.get();
}

bool Sprite::IsReady() const {
  if (layers.empty())
    return !gpu::Context::Current() || Photograph() || gpu::Own<Album>().prints[this].tried;
  bool ready = true;  // all are asked, so that they are made side by side
  for (const Layer& layer : layers)
    if (const Sprite* picture = layer.kind == Layer::Picture ? ::Load<Sprite>(layer.text) : nullptr)
      ready = picture->IsReady() && ready;
  return ready;
}

void Sprite::Draw(Painter& painter, const Place& place, vec2 size, const Paint& paint) const {
  for (const Layer& layer : layers)
    if (size.y >= layer.fromHeight && size.y < layer.belowHeight)
      DrawLayer(layer, painter, place, size, paint);
  if (!layers.empty()) return;
  Color tint = paint.tint;
  tint.a *= paint.alpha;
  if (const gpu::Texture* texture = Seen()) painter.Picture(place, size, *texture, tint);
}

void Sprite::DrawLayer(const Layer& layer, Painter& painter, const Place& place, vec2 size,
                       const Paint& paint) const {
  const vec4 inset = layer.inset + layer.insetParts * vec4(size, size);
  const vec2 inner = size - vec2(inset.x + inset.z, inset.y + inset.w);
  Place at = place.Moved({inset.x, inset.y + (layer.sinks ? paint.sink : 0)});
  if (layer.turn != 0) {
    const float angle = glm::radians(layer.turn), c = std::cos(angle), s = std::sin(angle);
    const vec2 middle = at.At(inner * 0.5f), right = at.right, down = at.down;
    at.right = right * c + down * s;
    at.down = down * c - right * s;
    at.origin = middle - at.right * (inner.x / 2) - at.down * (inner.y / 2);
  }
  switch (layer.kind) {
    case Layer::Box: {
      BoxLook box = Tinted(layer.box, paint.tint);
      box.shadowBlur += layer.blurPart * std::min(inner.x, inner.y) / 2;
      return painter.Box(at, inner, box, paint.alpha);
    }
    case Layer::Letters: {
      TextLook look;
      look.size = inner.y;
      look.lineHeight = 1;
      const TextInk ink{Times(layer.colors.fill, paint.tint), layer.colors.outline * inner.y,
                        layer.colors.line, 0};
      return painter.Text(at, LayOut(layer.text, look, inner), ink, paint.alpha);
    }
    case Layer::Picture: {
      const Sprite* picture = ::Load<Sprite>(layer.text);
      if (!picture) return;
      if (layer.repeat <= 0) {
        const vec2 shape = picture->Shape();
        const vec2 fitted =
            picture->FitsAnySize() ? inner : shape * std::min(inner.x / shape.x, inner.y / shape.y);
        return picture->Draw(painter, at.Moved((inner - fitted) * 0.5f), fitted, paint);
      }
      for (float y = 0; y < inner.y; y += layer.repeat)
        for (float x = 0; x < inner.x; x += layer.repeat)
          picture->Draw(painter, at.Moved({x, y}), vec2(layer.repeat), paint);
    }
  }
}
