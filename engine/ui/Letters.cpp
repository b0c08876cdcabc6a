/*
 * Turns UTF-8 text into placed glyphs and glyphs into grey bitmaps; each font is opened twice,
 * with HarfBuzz to measure and FreeType to draw. Shape cuts the text into runs of letters and of
 * icons and marks each glyph with its face number, by which Draw and BaselineBelowMiddle find the
 * same font again. Fonts open on first use and stay open. A new language counts for later calls of
 * Shape and HasPicture; glyphs shaped before keep their face. Fonts and region are shared without
 * a lock, so calls must not overlap between threads.
 */
#include "engine/ui/Letters.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_GLYPH_H
#include <fmt/format.h>
#include <hb-ot.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <map>
#include <string>

#include "engine/content/Reading.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"

namespace letters {
namespace {

constexpr const char* kNoto = "/usr/share/fonts/opentype/noto/NotoSansCJK-{}.ttc";
const char* const kIcons =
    "/usr/share/fonts-materialdesignicons-webfont/fonts/materialdesignicons-webfont.ttf";
enum Region { Japan, Korea, China, Taiwan, kRegions };  // the order in Noto's files
constexpr const char* kRegionNames[] = {"jp", "kr", "sc", "tc"};
// Black faces are 0 to 3 and bold ones 4 to 7, each in the order of Region: bold Korea is 4 + 1 =
// 5, and the icons are 8.
constexpr uint8_t kIconFace = 2 * kRegions;  // after both weights of Noto

// Null pointers mean that the font could not be opened; then shaping and drawing give nothing.
struct Face {
  FT_Face drawn = nullptr;
  hb_font_t* shaped = nullptr;
  float unit = 1.f / 1000;
  float baseline = 0.4f;
};

Region region = China;

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

Face Open(const std::string& file, int place) {
  Face face;
  if (FT_New_Face(Library(), file.c_str(), place, &face.drawn) != 0) {
    Error("Letters", "no font at {}: run tools/setup", file);
    return face;
  }
  hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
  hb_face_t* shape = hb_face_create(blob, place);
  face.shaped = hb_font_create(shape);  // measures in units of the font
  // The font holds its own reference to the face, and the face to the blob, so both can be let go
  // here.
  hb_face_destroy(shape);
  hb_blob_destroy(blob);
  face.unit = 1.f / face.drawn->units_per_EM;
  // The descender is negative: 880 and -120 at 1000 units give 380 / 1000 = 0.38.
  face.baseline = (face.drawn->ascender + face.drawn->descender) / 2.f * face.unit;
  return face;
}

// An installed game brings the letters that it needs (packaging/fonts.py).
Face OpenNoto(int place, const char* weight) {
  const std::filesystem::path own =
      ContentPath(fmt::format("fonts/NotoSansCJK{}-{}.otf", kRegionNames[place], weight));
  // A file of the game's own holds one region, so its place is 0; in the system's collection the
  // place picks the region.
  return std::filesystem::exists(own) ? Open(own, 0) : Open(fmt::format(kNoto, weight), place);
}

Face& FaceOf(uint8_t number) {
  static std::array<Face, kIconFace + 1> faces;
  // Remembers failures too, so a missing font is looked for and reported once.
  static std::array<bool, kIconFace + 1> tried{};
  if (!tried[number]) {
    tried[number] = true;
    faces[number] = number == kIconFace
                        ? Open(kIcons, 0)
                        : OpenNoto(number % kRegions, number < kRegions ? "Black" : "Bold");
  }
  return faces[number];
}

// Icons are three bytes in UTF-8: U+F000 to U+F8FF.
bool IsIcon(std::string_view text, size_t at) {
  // The range runs from EF 80 80 to EF A3 BF, so two bytes decide. Full-width letters begin with
  // EF too, but go on with BC or more.
  return at + 1 < text.size() && uint8_t(text[at]) == 0xEF && uint8_t(text[at + 1]) < 0xA4;
}

void ShapeRun(std::string_view text, size_t from, size_t to, uint8_t number,
              std::vector<Glyph>& out) {
  Face& face = FaceOf(number);
  if (!face.shaped) return;
  hb_buffer_t* buffer = hb_buffer_create();
  // Gets the whole text with the run marked in it, so that clusters count bytes from the start of
  // the text, as Glyph::from needs.
  hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(from), int(to - from));
  // Set before the guess, which fills in only what is still open, such as the script.
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(face.shaped, buffer, nullptr, 0);
  unsigned count;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  for (unsigned i = 0; i < count; i++)
    out.push_back({number, infos[i].codepoint, infos[i].cluster, places[i].x_advance * face.unit,
                   places[i].x_offset * face.unit, -places[i].y_offset * face.unit});
  hb_buffer_destroy(buffer);
}

void Render(FT_Outline& outline, const FT_BBox& box, Bitmap& into) {
  FT_Outline_Translate(&outline, -box.xMin, -box.yMin);
  // FreeType draws into a buffer of its own, which is then joined by the larger value; so fill and
  // line can overlap without adding up.
  std::vector<uint8_t> coverage(into.coverage.size());
  FT_Bitmap bitmap{};
  bitmap.rows = unsigned(into.height);
  bitmap.width = unsigned(into.width);
  bitmap.pitch = into.width;
  bitmap.buffer = coverage.data();
  bitmap.num_grays = 256;
  bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  FT_Outline_Get_Bitmap(Library(), &outline, &bitmap);
  for (size_t i = 0; i < coverage.size(); i++)
    into.coverage[i] = std::max(into.coverage[i], coverage[i]);
}

}  // namespace

void SetLanguage(int32_t language) {
  region = language == Japanese             ? Japan
           : language == Korean             ? Korea
           : language == ChineseTraditional ? Taiwan
                                            : China;
}

std::string Icon(std::string_view name) {
  static const auto icons = [] {
    std::map<std::string, std::string, std::less<>> found;
    const FT_Face face = FaceOf(kIconFace).drawn;
    if (!face) return found;
    FT_UInt glyph;
    for (FT_ULong c = FT_Get_First_Char(face, &glyph); glyph;
         c = FT_Get_Next_Char(face, c, &glyph)) {
      char known[64] = "";
      FT_Get_Glyph_Name(face, glyph, known, sizeof known);
      // The three-byte form of UTF-8, for U+0800 to U+FFFF: U+F156 becomes EF 85 96.
      found[known] = {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
    }
    return found;
  }();
  if (name.empty()) return {};
  const auto icon = icons.find(name);
  if (icon != icons.end()) return icon->second;
  recipe::Complain("there is no icon '{}': expected a name of Material Design Icons", name);
  return {};
}

std::vector<Glyph> Shape(std::string_view text, Weight weight) {
  std::vector<Glyph> glyphs;
  const uint8_t face = uint8_t((weight == Weight::Black ? 0 : kRegions) + region);
  for (size_t from = 0, to; from < text.size(); from = to) {
    const bool icon = IsIcon(text, from);
    // Bytes of the form 10xxxxxx belong to the character before, so no run ends inside one. A
    // letter and an icon, 61 EF 85 96, give the runs 0 to 1 and 1 to 4.
    to = from + 1;
    while (to < text.size() && ((text[to] & 0xC0) == 0x80 || IsIcon(text, to) == icon)) to++;
    ShapeRun(text, from, to, icon ? kIconFace : face, glyphs);
  }
  return glyphs;
}

bool HasPicture(char32_t character) {
  const bool isIcon = character >= 0xF000 && character < 0xF900;
  // The region alone is the number of the black face, which answers for both weights. Without a
  // font the answer is yes.
  const FT_Face face = FaceOf(isIcon ? kIconFace : uint8_t(region)).drawn;
  return !face || FT_Get_Char_Index(face, character) != 0;
}

float BaselineBelowMiddle(uint8_t face) { return FaceOf(face).baseline; }

Bitmap Draw(uint8_t number, uint32_t id, float size, float outline, float shift) {
  Bitmap result;
  FT_Face face = FaceOf(number).drawn;
  if (!face) return result;
  // FreeType counts in 64ths, and at 72 dots per inch a point is a pixel: size 20 is 1280. The
  // size stays with the shared face, so each call sets it.
  FT_Set_Char_Size(face, 0, FT_F26Dot6(std::lround(size * 64)), 72, 72);
  if (FT_Load_Glyph(face, id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return result;
  FT_Outline_Translate(&face->glyph->outline, FT_Pos(std::lround(shift * 64)), 0);
  FT_Glyph fill = nullptr, line = nullptr;
  FT_Get_Glyph(face->glyph, &fill);
  if (outline > 0) {
    FT_Stroker stroker;
    FT_Stroker_New(Library(), &stroker);
    FT_Stroker_Set(stroker, FT_Fixed(std::lround(outline * 64)), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    // The stroker puts a new glyph into line and, with 0 as the last argument, leaves fill alive;
    // both are drawn and freed below.
    line = fill;
    FT_Glyph_Stroke(&line, stroker, 0);
    FT_Stroker_Done(stroker);
  }
  FT_BBox box;
  FT_Glyph_Get_CBox(line ? line : fill, FT_GLYPH_BBOX_UNSCALED, &box);
  // Rounds outward to whole pixels, so that no edge is cut: -70 becomes -128 and 70 becomes 128.
  box.xMin &= ~63, box.yMin &= ~63;
  box.xMax = (box.xMax + 63) & ~63, box.yMax = (box.yMax + 63) & ~63;
  result.left = int(box.xMin / 64);
  result.top = -int(box.yMax / 64);
  result.width = int((box.xMax - box.xMin) / 64);
  result.height = int((box.yMax - box.yMin) / 64);
  result.coverage.resize(size_t(result.width) * result.height);
  // A space has an empty box and comes back without coverage.
  if (!result.coverage.empty()) {
    Render(reinterpret_cast<FT_OutlineGlyph>(fill)->outline, box, result);
    // The stroke is only a band along the edge; the fill drawn before closes the middle.
    if (line) Render(reinterpret_cast<FT_OutlineGlyph>(line)->outline, box, result);
  }
  if (line) FT_Done_Glyph(line);
  FT_Done_Glyph(fill);
  return result;
}

}  // namespace letters
