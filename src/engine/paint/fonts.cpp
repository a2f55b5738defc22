#include "engine/paint/fonts.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>

#include <hb-ot.h>
#include <hb.h>

#include "kernel/console.hpp"
#include "kernel/utf8.hpp"

namespace ladle {

namespace {

template <auto release>
struct Release {
  template <class T>
  void operator()(T* thing) const {
    release(thing);
  }
};
template <class T, auto release>
using Held = std::unique_ptr<T, Release<release>>;
using FreeTypeFace = std::remove_pointer_t<FT_Face>;

/// A font file, read by HarfBuzz; FreeType joins in when one of its glyphs is first drawn.
struct Face {
  std::string name;
  Held<hb_blob_t, hb_blob_destroy> file;
  Held<hb_font_t, hb_font_destroy> font;
  Held<FreeTypeFace, FT_Done_Face> drawn;
  float unitsPerEm;
  bool colour;

  bool has(char32_t character) const {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(font.get(), character, &glyph);
  }
};

/// Every font file of this machine by its name.
std::map<std::string, std::filesystem::path> findFonts() {
  std::vector<std::filesystem::path> folders = {"/usr/share/fonts", "/usr/local/share/fonts"};
  if (const char* home = std::getenv("HOME")) folders.push_back(std::filesystem::path(home) / ".local/share/fonts");
  std::map<std::string, std::filesystem::path> found;
  for (auto& folder : folders) {
    std::error_code error;
    using Walk = std::filesystem::recursive_directory_iterator;
    for (Walk file(folder, error), end; !error && file != end; file.increment(error))
      if (auto ending = file->path().extension(); ending == ".ttf" || ending == ".otf" || ending == ".ttc")
        found.emplace(file->path().stem(), file->path());
  }
  return found;
}

constexpr char32_t joiner = 0x200D, emojiStyle = 0xFE0F, keycap = 0x20E3;

/// Characters that change the one before and so belong to its typeface.
bool isModifier(char32_t c) {
  return c == joiner || c == keycap || (c >= 0xFE00 && c <= emojiStyle) || (c >= 0x300 && c < 0x370) ||
         (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0020 && c <= 0xE007F) || c == 0x200B;
}

/// Punctuation and syllables of Japanese, and the wide forms that go with them.
bool isJapanese(char32_t c) {
  return (c >= 0x3000 && c <= 0x30FF) || (c >= 0xFF00 && c <= 0xFFEF);
}

/// A letter with an accent above it, in two characters that stand on their own.
struct Accented {
  char32_t letter, accent;
};

/// The game's typeface has no ä or é, but a, e and their accents. Put together, these look like the rest of the word,
/// as no other typeface's would.
std::optional<Accented> builtOfParts(const Face& face, char32_t character) {
  if (character < U'À' || character > U'ÿ' || face.has(character)) return {};
  hb_codepoint_t letter = 0, mark = 0;
  if (!hb_unicode_decompose(hb_unicode_funcs_get_default(), character, &letter, &mark)) return {};
  const char32_t accent = mark == 0x308 ? U'¨' : mark == 0x301 ? U'´' : mark == 0x300 ? U'`' : 0;
  const bool hasDot = letter == 'i';
  if (!accent || hasDot || !face.has(letter) || !face.has(accent)) return {};
  return Accented{letter, accent};
}

/// To be drawn just before the letter: it takes no room.
Glyph accentAbove(const Face& face, const Glyph& letter, char32_t accent) {
  constexpr float gap = 0.085f;  // ems, of which the thickened strokes take half
  Glyph glyph = letter;
  hb_font_get_nominal_glyph(face.font.get(), accent, &glyph.shape);
  hb_glyph_extents_t below{}, above{};  // from the top left corner; heights are negative
  hb_font_get_glyph_extents(face.font.get(), letter.shape, &below);
  hb_font_get_glyph_extents(face.font.get(), glyph.shape, &above);
  const glm::vec2 top(float(below.x_bearing) + float(below.width) / 2, below.y_bearing);
  const glm::vec2 foot(float(above.x_bearing) + float(above.width) / 2, above.y_bearing + above.height);
  glyph.offset += (top - foot) / face.unitsPerEm + glm::vec2(0, gap);
  glyph.advance = 0;
  return glyph;
}

}  // namespace

struct Fonts::Library {
  std::map<std::string, std::filesystem::path> files = findFonts();
  Held<std::remove_pointer_t<FT_Library>, FT_Done_FreeType> freeType;
  Held<hb_buffer_t, hb_buffer_destroy> buffer{hb_buffer_create()};
  std::vector<Face> faces;           // never shrinks: texts laid out earlier name them by place
  std::vector<std::uint16_t> order;  // the main one first
  unsigned revision = 0;

  std::optional<std::uint16_t> open(const std::string& name) {
    for (std::size_t i = 0; i < faces.size(); ++i)
      if (faces[i].name == name) return std::uint16_t(i);
    auto known = files.find(name);
    std::filesystem::path path = known != files.end() ? known->second : std::filesystem::path(name);
    Held<hb_blob_t, hb_blob_destroy> file(hb_blob_create_from_file_or_fail(path.c_str()));
    if (!file) return {};
    Held<hb_face_t, hb_face_destroy> face(hb_face_create(file.get(), 0));
    if (!hb_face_get_glyph_count(face.get())) {
      console::warn("\"" + path.string() + "\" is no font");
      return {};
    }
    bool colour = hb_ot_color_has_png(face.get());
    faces.push_back({name, std::move(file), Held<hb_font_t, hb_font_destroy>(hb_font_create(face.get())), nullptr,
                     float(hb_face_get_upem(face.get())), colour});
    return std::uint16_t(faces.size() - 1);
  }

  std::uint16_t faceFor(char32_t character, char32_t next, std::uint16_t before) const {
    if (isModifier(character)) return before;
    if (character == ' ' && !faces[before].colour && faces[before].has(' ')) return before;
    if (builtOfParts(faces[order[0]], character)) return order[0];
    bool emoji = next == emojiStyle || next == keycap;
    for (std::uint16_t face : std::span(order).subspan(isJapanese(character) ? 1 : 0))
      if ((!emoji || faces[face].colour) && faces[face].has(character)) return face;
    return emoji ? faceFor(character, 0, before) : order[0];
  }

  void shapeRun(std::string_view text, std::size_t start, std::size_t end, std::uint16_t face,
                std::vector<Glyph>& glyphs) {
    hb_buffer_t* run = buffer.get();
    hb_buffer_clear_contents(run);
    hb_buffer_add_utf8(run, text.data(), int(text.size()), unsigned(start), int(end - start));
    hb_buffer_guess_segment_properties(run);
    unsigned count = 0;
    hb_glyph_info_t* characters = hb_buffer_get_glyph_infos(run, &count);
    std::map<std::uint32_t, char32_t> accents;  // by the byte of their letter
    for (hb_glyph_info_t& character : std::span(characters, count)) {
      if (auto parts = builtOfParts(faces[face], character.codepoint)) {
        character.codepoint = parts->letter;
        accents[character.cluster] = parts->accent;
      }
    }
    hb_shape(faces[face].font.get(), run, nullptr, 0);
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(run, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(run, &count);
    float scale = 1 / faces[face].unitsPerEm;
    // Words written from right to left stay together as if they were one character.
    bool backwards = HB_DIRECTION_IS_BACKWARD(hb_buffer_get_direction(run));
    for (unsigned i = 0; i < count; ++i) {
      glm::vec2 offset(places[i].x_offset, places[i].y_offset);
      // The main typeface hangs it in mid-air, which is right only after Japanese, where it is a run of its own.
      hb_glyph_extents_t extents{};
      if (infos[i].cluster > start && text.substr(infos[i].cluster).starts_with("\u2026") &&
          hb_font_get_glyph_extents(faces[face].font.get(), infos[i].codepoint, &extents))
        offset.y -= float(extents.y_bearing + extents.height);
      const Glyph glyph{infos[i].codepoint, backwards ? unsigned(start) : infos[i].cluster, face,
                        float(places[i].x_advance) * scale, offset * scale};
      if (auto accent = accents.extract(infos[i].cluster))
        glyphs.push_back(accentAbove(faces[face], glyph, accent.mapped()));
      glyphs.push_back(glyph);
    }
  }

  FT_Face drawnFace(std::uint16_t index) {
    if (!freeType) {
      FT_Library made = nullptr;
      if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType does not start");
      freeType.reset(made);
    }
    Face& face = faces[index];
    if (!face.drawn) {
      unsigned length = 0;
      const char* bytes = hb_blob_get_data(face.file.get(), &length);
      FT_Face made = nullptr;
      if (FT_New_Memory_Face(freeType.get(), reinterpret_cast<const FT_Byte*>(bytes), long(length), 0, &made))
        throw std::runtime_error("FreeType cannot read the font " + face.name);
      face.drawn.reset(made);
    }
    return face.drawn.get();
  }
};

Fonts::Fonts() : library_(std::make_unique<Library>()) {
  auto& l = *library_;
  for (const char* name : {"NanumSquareRoundEB", "NotoSans-Black", "DejaVuSans-Bold"})
    if (l.order.empty())
      if (auto face = l.open(name)) l.order = {*face};
  if (l.order.empty() && !l.files.empty())
    if (auto face = l.open(l.files.begin()->first)) l.order = {*face};
  if (l.order.empty()) throw std::runtime_error("no font found: please install fonts-nanum-extra");
  // The first is made for Japanese; the next has some of its letters, but squeezes them.
  const std::string fallbacks[] = {"Mplus1-Bold",    "NanumGothicExtraBold", "NotoColorEmoji",
                                   "NotoSans-Black", "NotoSansCJK-Bold",     "DejaVuSans-Bold"};
  setFallbacks(fallbacks);
}

Fonts::~Fonts() = default;

Fonts& Fonts::shared() {
  static Fonts fonts;
  return fonts;
}

void Fonts::setFallbacks(std::span<const std::string> names) {
  auto& order = library_->order;
  order.resize(1);
  auto add = [&](const std::string& name) {
    auto face = library_->open(name);
    if (face && std::find(order.begin(), order.end(), *face) == order.end()) order.push_back(*face);
  };
  for (const std::string& name : names) add(name);
  add("NotoColorEmoji");
  ++library_->revision;
}

std::vector<std::string> Fonts::fallbacks() const {
  std::vector<std::string> names;
  for (std::uint16_t face : std::span(library_->order).subspan(1)) names.push_back(library_->faces[face].name);
  return names;
}

unsigned Fonts::revision() const {
  return library_->revision;
}

void Fonts::shape(std::string_view text, std::vector<Glyph>& glyphs) {
  std::size_t start = 0, at = 0;
  std::uint16_t face = library_->order[0];
  while (at < text.size()) {
    std::size_t here = at, after;
    char32_t character = utf8::next(text, at);
    char32_t next = at < text.size() ? utf8::next(text, after = at) : 0;
    std::uint16_t own = library_->faceFor(character, next, face);
    if (own == face) continue;
    if (here > start) library_->shapeRun(text, start, here, face, glyphs);
    start = here;
    face = own;
  }
  if (start < text.size()) library_->shapeRun(text, start, text.size(), face, glyphs);
}

float Fonts::capitalHeight() const {
  const Face& face = library_->faces[library_->order[0]];
  hb_codepoint_t shape = 0;
  hb_glyph_extents_t extents{};
  hb_font_get_nominal_glyph(face.font.get(), 'H', &shape);
  hb_font_get_glyph_extents(face.font.get(), shape, &extents);
  return float(extents.y_bearing) / face.unitsPerEm;
}

bool Fonts::isColour(std::uint16_t face) const {
  return library_->faces[face].colour;
}

GlyphPicture Fonts::picture(std::uint16_t face, std::uint32_t shape, int pixelsPerEm) {
  FT_Face drawn = library_->drawnFace(face);
  bool colour = isColour(face);
  if (colour)
    FT_Select_Size(drawn, 0);
  else
    FT_Set_Pixel_Sizes(drawn, 0, unsigned(pixelsPerEm));
  int flags = colour ? FT_LOAD_COLOR | FT_LOAD_RENDER : FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP | FT_LOAD_RENDER;
  GlyphPicture picture;
  picture.pixelsPerEm = float(colour ? drawn->size->metrics.y_ppem : pixelsPerEm);
  if (FT_Load_Glyph(drawn, shape, flags)) return picture;  // a damaged glyph stays empty
  const FT_Bitmap& bitmap = drawn->glyph->bitmap;
  picture.size = {bitmap.width, bitmap.rows};
  picture.corner = {drawn->glyph->bitmap_left, drawn->glyph->bitmap_top - int(bitmap.rows)};
  std::size_t rowLength = bitmap.width * (colour ? 4 : 1);
  picture.bytes.resize(rowLength * bitmap.rows);
  for (unsigned row = 0; row < bitmap.rows; ++row)
    std::copy_n(bitmap.buffer + long(row) * bitmap.pitch, rowLength,
                &picture.bytes[(bitmap.rows - 1 - row) * rowLength]);
  for (std::size_t i = 0; colour && i < picture.bytes.size(); i += 4) std::swap(picture.bytes[i], picture.bytes[i + 2]);
  return picture;
}

}  // namespace ladle
