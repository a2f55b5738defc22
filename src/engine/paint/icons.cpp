#include "engine/paint/icons.hpp"

#include <algorithm>
#include <charconv>
#include <fstream>

#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "kernel/background.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"

namespace ladle {

namespace {

constexpr int side = 136;          // as wide as the emoji are drawn
constexpr int largest = 2 * side;  // what icons of pictures may take of the atlas

/// One emoji or picture of an icon, filled with a colour if it has one.
struct Layer {
  std::string emoji, picture;
  std::optional<Colour> colour;
  float size = 1, x = 0, y = 0, turn = 0;
  bool operator==(const Layer&) const = default;
  DESCRIBED(Layer);
};
FIELDS(Layer, emoji, picture, colour, size, x, y, turn)

/// Lays `layer` over the square picture; both hold colours that are multiplied with their alpha.
void lay(const Picture& layer, const Layer& how, Picture& below) {
  const int pixels = below.size.x;
  const float scale = how.size * float(pixels) / float(std::max(layer.size.x, layer.size.y));
  const float angle = glm::radians(how.turn), sine = std::sin(angle) / scale, cosine = std::cos(angle) / scale;
  const glm::vec2 middle = float(pixels) * glm::vec2(0.5f + how.x, 0.5f + how.y), size(layer.size), half = size / 2.f;
  const Colour fill = how.colour.value_or(Colour{});
  const float parts[] = {fill.r, fill.g, fill.b, 1};

  constexpr int samples = 3;  // each way, for smooth edges where the layer shrinks
  auto place = [](int sample) { return float(sample / samples) + (float(sample % samples) + 0.5f) / float(samples); };
  std::vector<glm::vec2> columns;  // what they add to a sample's place in the layer; the rows add the rest
  for (int sample = 0; sample < pixels * samples; ++sample)
    columns.push_back((place(sample) - middle.x) * glm::vec2(cosine, -sine));

  const glm::vec2 along = glm::abs(glm::vec2(cosine, sine)), across(along.y, along.x);
  const glm::vec2 reach = (half.x * along + half.y * across) * scale * scale + 1.f;  // beyond, nothing is covered
  const glm::ivec2 from(glm::clamp(middle - reach, 0.f, float(pixels)));
  const glm::ivec2 to(glm::clamp(middle + reach, 0.f, float(pixels)));
  for (int y = from.y; y < to.y; ++y)
    for (int x = from.x; x < to.x; ++x) {
      int sum[4] = {};
      for (int row = y * samples; row < (y + 1) * samples; ++row) {
        const glm::vec2 start = (place(row) - middle.y) * glm::vec2(sine, cosine);
        for (int column = x * samples; column < (x + 1) * samples; ++column) {
          const glm::vec2 p = columns[std::size_t(column)] + start + half;
          if (p.x < 0 || p.y < 0 || p.x >= size.x || p.y >= size.y) continue;
          const std::uint8_t* pixel = layer.pixel(int(p.x), int(p.y));
          for (int part = 0; part < 4; ++part) sum[part] += pixel[part];
        }
      }
      std::uint8_t* pixel = below.pixel(x, y);
      const float through = 1 - float(sum[3]) / (255 * samples * samples);
      for (int part = 0; part < 4; ++part) {
        const float added = how.colour ? float(sum[3]) * parts[part] : float(sum[part]);
        pixel[part] = std::uint8_t(std::min(255.f, pixel[part] * through + added / (samples * samples) + 0.5f));
      }
    }
}

Picture readPicture(const std::filesystem::path& file) {
  Picture picture = readPngFile(file);
  picture.premultiply();
  return picture;
}

/// As large as the largest of the pictures, within reason.
Picture layTogether(const std::vector<Layer>& layers, const std::vector<Picture>& pictures) {
  int pixels = side;
  for (std::size_t i = 0; i < layers.size(); ++i)
    if (!layers[i].picture.empty()) pixels = std::max({pixels, pictures[i].size.x, pictures[i].size.y});
  pixels = std::min(pixels, largest);
  Picture whole({pixels, pixels});
  for (std::size_t i = 0; i < layers.size(); ++i) lay(pictures[i], layers[i], whole);
  return whole;
}

/// A white square with a red cross: nobody overlooks it, and nobody takes it for one of ours.
Picture crossedBox() {
  constexpr int edge = 12;
  Picture picture({side, side});
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      bool frame = std::min({x, y, side - 1 - x, side - 1 - y}) < edge;
      bool cross = std::abs(x - y) < edge || std::abs(x + y - side + 1) < edge;
      const std::uint8_t red[] = {244, 93, 80, 255}, white[] = {255, 255, 255, 255};
      std::copy_n(frame || cross ? red : white, 4, picture.pixel(x, y));
    }
  return picture;
}

JsonNode readList(const std::filesystem::path& list) {
  std::ifstream file(list);
  if (!file) console::error("no list of icons at \"" + list.string() + '"');
  try {
    return JsonNode::parse(std::string(std::istreambuf_iterator<char>(file), {}), list.string());
  } catch (const JsonError& error) {
    console::error(error.what());
    return {};
  }
}

}  // namespace

struct Icons::Icon {
  std::string name;
  std::vector<Layer> layers;
};

/// Another thread writes the picture before the end, and nobody after it.
struct Icons::Drawing {
  std::shared_ptr<Picture> picture;
  Completion<> end;
};

Icons::Icons(Atlas& atlas, const std::filesystem::path& list) : Icons(atlas, readList(list)) {}

Icons::Icons(Atlas& atlas, const JsonNode& list) : atlas_(atlas) {
  for (const JsonNode& node : list.items()) icons_.push_back(read(node.name(), node));
}

Icons::~Icons() = default;

Icons::Icon Icons::read(std::string name, const JsonNode& how) const {
  Icon icon{std::move(name), {}};
  if (how.kind() == JsonNode::Kind::Text) {
    auto other = std::ranges::find(icons_, how.text(), &Icon::name);
    if (other != icons_.end()) return {icon.name, other->layers};
    Layer& layer = icon.layers.emplace_back();
    (how.text().ends_with(".png") ? layer.picture : layer.emoji) = how.text();
  } else {
    for (const std::string& problem : fromJson(icon.layers, how)) console::error(problem);
  }
  return icon;
}

void Icons::define(const std::string& name, const JsonNode& how) {
  Icon icon = read(name, how);
  auto known = std::ranges::find(icons_, name, &Icon::name);
  if (known == icons_.end())
    known = icons_.insert(icons_.end(), icon);
  else if (known->layers == icon.layers)
    return;
  *known = std::move(icon);
  drawings_.erase(name);
  if (auto drawn = drawn_.find(name); drawn != drawn_.end()) drawn->second = imageOf(name, &*known);
}

std::vector<std::string> Icons::names() const {
  std::vector<std::string> names;
  for (const Icon& icon : icons_) names.push_back(icon.name);
  return names;
}

const Image& Icons::find(std::string_view name) {
  if (auto known = drawn_.find(name); known != drawn_.end()) return known->second;
  std::size_t number = 0;
  auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
  bool isNumber = error == std::errc() && end == name.data() + name.size() && number < icons_.size();
  auto icon = isNumber ? icons_.begin() + long(number) : std::ranges::find(icons_, name, &Icon::name);
  return drawn_.emplace(name, imageOf(name, icon != icons_.end() ? &*icon : nullptr)).first->second;
}

bool Icons::isReady(std::string_view name) {
  auto icon = std::ranges::find(icons_, name, &Icon::name);
  if (icon == icons_.end() || drawn_.contains(name)) return true;
  std::vector<std::filesystem::path> files;
  for (const Layer& layer : icon->layers) {
    if (layer.picture.empty()) return true;  // typefaces are for this thread alone
    files.push_back(fileOf(layer.picture));
  }
  auto known = drawings_.find(name);
  if (known == drawings_.end()) {
    auto picture = std::make_shared<Picture>();
    auto end = inBackground([picture, files = std::move(files), layers = icon->layers] {
      std::vector<Picture> pictures;
      for (auto& file : files) pictures.push_back(readPicture(file));
      *picture = layTogether(layers, pictures);
    });
    known = drawings_.emplace(name, Drawing{std::move(picture), std::move(end)}).first;
  }
  return known->second.end.isDone();
}

/// The crossed box where there is no icon, or none that can be drawn.
Image Icons::imageOf(std::string_view name, const Icon* icon) {
  Image image = icon ? draw(*icon) : Image();
  if (image.sheet) return image;
  console::warn("no icon named \"" + std::string(name) + '"');
  return atlas_.add(crossedBox());
}

/// An empty image if one of its emoji or pictures is unknown.
Image Icons::draw(const Icon& icon) {
  if (auto drawing = drawings_.extract(icon.name); drawing && drawing.mapped().end.isDone())
    if (const Picture& picture = *drawing.mapped().picture; !picture.bytes.empty()) return atlas_.add(picture);
  Fonts& fonts = atlas_.fonts();
  std::vector<Picture> pictures;
  for (const Layer& layer : icon.layers) {
    Picture& picture = pictures.emplace_back();
    if (layer.picture.empty()) {
      std::vector<Glyph> glyphs;
      fonts.shape(layer.emoji, glyphs);
      if (glyphs.size() != 1 || !fonts.isColour(glyphs[0].face)) return {};
      if (icon.layers.size() == 1 && !layer.colour) return atlas_.emoji(glyphs[0].face, glyphs[0].shape);
      GlyphPicture drawn = fonts.picture(glyphs[0].face, glyphs[0].shape, 0);
      picture.size = drawn.size;
      picture.bytes = std::move(drawn.bytes);
    } else {
      picture = load(layer.picture);
      if (picture.bytes.empty()) return {};
    }
  }
  return atlas_.add(layTogether(icon.layers, pictures));
}

std::filesystem::path Icons::fileOf(const std::string& address) const {
  return files_ ? files_(address) : std::filesystem::path();
}

/// An empty picture if there is none.
Picture Icons::load(const std::string& address) const {
  try {
    return readPicture(fileOf(address));
  } catch (const std::runtime_error& failure) {
    console::error("the picture \"" + address + "\" is missing: " + failure.what());
    return {};
  }
}

}  // namespace ladle
