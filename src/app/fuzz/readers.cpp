/*
 * Puts arbitrary input through the game's parsers and, for prefabs and animations, through a few
 * frames of a windowless engine. A table pairs a name and a form of input with a function that
 * reads it, and with asset folders or a writer of examples to start from. Reading may throw to
 * refuse an input, while a broken promise traps, so the two cannot be confused. Several readers
 * first write the input to a fixed file below one relative folder, replacing the last one, so two
 * processes need separate working directories.
 */
#include "app/fuzz/readers.hpp"

#include <fstream>

#include "engine/bundles/bundle_files.hpp"
#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/input/input.hpp"
#include "engine/mesh/mesh.hpp"
#include "engine/mesh/mesh_recipe.hpp"
#include "engine/motion/animation.hpp"
#include "engine/motion/animator.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/icons.hpp"
#include "engine/paint/markup.hpp"
#include "engine/paint/painter.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/sound/clip.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/timeline/timeline.hpp"
#include "engine/timeline/timeline_player.hpp"
#include "engine/ui/interface.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/content/schemas/schemas.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"
#include "services/config/local_remote_config.hpp"

namespace ladle {
namespace {

namespace fs = std::filesystem;

/// What must hold whatever is read.
void expect(bool isTrue) {
  // Traps instead of throwing, because the caller swallows exceptions and a broken promise would
  // pass for a refused input.
  if (!isTrue) __builtin_trap();
}

/// Readers that want a file get one in here.
const fs::path folder = "input";

fs::path write(const char* name, std::string_view text) {
  const fs::path file = folder / name;
  fs::create_directories(file.parent_path());
  // The stream is a temporary and closes at the end of this statement, so the file is complete
  // before its path is handed out.
  std::ofstream(file, std::ios::binary) << text;
  return file;
}

// Records

template <class T>
void readRecord(const JsonNode& node) {
  T record;
  // Complaints are ignored here, as the input may hold anything. What counts is that the record,
  // once written, can be read again without complaint and is written the same.
  std::ignore = fromJson(record, node);
  const std::string written = toJson(record);
  T again;
  expect(fromJson(again, written).empty());
  // Compared as text, so the records need no comparison of their own.
  expect(toJson(again) == written);
}

/// Saves and blocks of content. A player's document in the cloud has his saves as texts.
void readRecords(std::string_view text) {
  const JsonNode record = JsonNode::parse(text);
  // Writing must be stable: a document that was written and read again gives the same text.
  expect(toJson(JsonNode::parse(toJson(record))) == toJson(record));
  readRecord<PersistentStateData>(record);
  readRecord<PersistentUniverseStateData>(record);
  readRecord<EconomicData>(record);
  readRecord<MissionData>(record);
  readRecord<VisualData>(record);
  readRecord<UniverseData>(record);
  // A text that starts with a brace is taken for a document of its own and goes through the same
  // checks. This ends, since a text is shorter than the document around it. One that is no JSON
  // throws and ends the whole reading.
  for (const JsonNode& field : record.items())
    if (field.text().starts_with('{')) readRecords(field.text());
}

// What is seen

/// The engine as the game has it, without a window.
struct Engine {
  Engine() {
    stage.setScreen({1080, 1920});
    container.bindInstance(loop);
    container.bindInstance(loop.clock());
    container.bindInstance(content);
    container.bindInstance(prefabs);
    container.bindInstance(stage);
    container.bindInstance(input);
    container.bindInstance(interface);
    container.bindInstance(random);
    container.bindInstance(texts);
    container.bindInstance(mixer);
    // The injector keeps a pointer to this engine, so an engine has to stay where it was built.
    stage.setInjector([this](Component& component) { container.inject(component); });
  }
  ~Engine() {
    // Empties the scenes while the other members still live. Members go in reverse order, so
    // without this the container and the mixer would be gone before the stage and its objects.
    for (auto& scene : stage.scenes()) scene->clear();
  }
  void play(int frames) {
    // Shared by all inputs of the process, so that the atlas and icons are not built anew for
    // each. Unlike the engine, they carry their contents from one input to the next.
    static Atlas atlas(Fonts::shared());
    static Icons icons(atlas, JsonNode::object());
    Painter painter(atlas, icons);
    for (int i = 0; i < frames; ++i) {
      // The frame comes before the painting, so what is painted has had at least one step of the
      // loop.
      loop.frame();
      painter.begin({1080, 1920});
      interface.paint(painter);
    }
  }

  // The order of these members is the order in which they are built, and later ones take
  // references to earlier ones: the stage needs the loop and the content, the interface needs the
  // stage and the input.
  Loop loop{std::make_unique<VirtualClock>()};
  // Looks in the folder that write() fills, which is why a reader writes its files before it
  // builds an engine.
  Content content{{folder}};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  Random random{1};
  StringTables texts{std::make_unique<ContentTexts>(content), "en"};
  Mixer mixer{loop.clock(), content, nullptr};
  Container container;
  Scene& scene = stage.open("Scene");
};

void readPrefab(std::string_view text) {
  write("prefab.json", text);
  Engine engine;
  engine.prefabs.make("prefab.json", engine.scene);
  engine.play(3);
}

void readAnimation(std::string_view text) {
  write("animation.json", text);
  // The same input is tried in two ways: this prefab plays it as a timeline, with a child for it
  // to act on, and below it is loaded as an animator's controller.
  write("prefab.json",
        R"({"components": {"TimelinePlayer": {"timeline": "animation.json"}}, "children": {"Hand": {}}})");
  Engine engine;
  Object& object = engine.prefabs.make("prefab.json", engine.scene);
  // May come back empty, and then the timeline plays alone.
  if (auto controller = engine.content.get<AnimatorController>("animation.json")) {
    Animator& animator = object.add<Animator>();
    animator.setController(controller);
    // Each parameter is set as a trigger, whatever its kind, to give transitions that wait for one
    // a chance to start.
    for (auto& parameter : controller->parameters) animator.setTrigger(parameter.name);
  }
  engine.play(20);
}

void readMesh(std::string_view text) {
  auto recipe = std::make_shared<MeshRecipe>();
  std::ignore = fromJson(*recipe, text);
  std::vector<std::string> problems;
  // A recipe of a single default part, standing in for whatever other mesh the input names.
  const auto box = std::make_shared<MeshRecipe>(MeshRecipe{{MeshPart()}, {}, 1, {}});
  // An empty address leads back to the recipe itself, so a mesh that contains itself is tried as
  // well.
  auto find = [&](const std::string& address) { return address.empty() ? recipe : box; };
  // The same recipe is built at full detail and as seen from afar, and both results have to hold.
  for (float tolerance : {0.f, Mesh::toleranceFromAfar}) {
    const Mesh mesh = buildMesh(*recipe, find, problems, tolerance);
    // An index beyond the vertices would make drawing read past their end. A mesh without indices
    // passes.
    for (std::uint16_t index : mesh.indices) expect(index < mesh.vertices.size());
  }
}

/// Each part of a PNG ends with a sum over it, which no invented input would get right.
std::string withRightSums(std::string png) {
  // Four bytes, the highest first: 0, 0, 1, 2 make 258. The detour over an unsigned byte keeps
  // values above 127 from turning negative.
  auto numberAt = [&](std::size_t at) {
    std::uint32_t number = 0;
    for (std::size_t i = at; i < at + 4; ++i) number = number << 8 | std::uint8_t(png[i]);
    return number;
  };
  // The parts follow an opening of 8 bytes. Each has 4 bytes of length, 4 of type, its data and 4
  // of sum, so 12 is the least. A first part with 13 bytes of data has its sum at 8 + 8 + 13 = 29,
  // and the next part begins at 33.
  for (std::size_t part = 8; part + 12 <= png.size();) {
    const std::size_t end = part + 8 + numberAt(part);
    // A part that claims more than there is ends the repair, and the rest stays as it came.
    if (end + 4 > png.size()) break;
    std::uint32_t sum = ~0u;
    // The sum covers the type and the data but not the length, hence the start 4 bytes into the
    // part.
    for (std::size_t i = part + 4; i < end; ++i) {
      sum ^= std::uint8_t(png[i]);
      for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
    }
    // Inverted and written with the highest byte first, as the length is.
    for (int i = 0; i < 4; ++i) png[end + std::size_t(i)] = char(~sum >> (24 - 8 * i));
    part = end + 4;
  }
  return png;
}

void readPicture(std::string_view bytes) {
  const std::string png = withRightSums(std::string(bytes));
  readPng(std::as_bytes(std::span(png))).premultiply();
}

void writePictures(const fs::path& examples) {
  writePng(examples / "small.png", Picture({3, 2}));
  writePng(examples / "large.png", Picture({40, 60}));
}

// What is heard

void readSound(std::string_view bytes) {
  const SoundClip clip(write("sound.wav", bytes).string());
  // Bounds what a short file can unfold to: 100 bytes may give 200 samples at most, whatever its
  // header claims.
  expect(clip.samples().size() <= bytes.size() * 2);
}

void writeSounds(const fs::path& examples) {
  constexpr char sound[] =
      "RIFF\x2c\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x44\xac\0\0\x88\x58\1\0\2\0\x10\0"
      "data\4\0\0\0\1\0\2";
  // The size counts the zero that ends the literal, and that is needed: it is the upper byte of
  // the second sample and completes the 4 bytes of data that the header announces.
  std::ofstream(examples / "short.wav", std::ios::binary).write(sound, sizeof sound);
}

// What is fetched

void readBundle(std::string_view bytes) {
  const fs::path bundle = write("one.bundle", bytes), unpacked = folder / "unpacked";
  // Clears what the previous input unpacked, so that the hash covers this bundle alone.
  fs::remove_all(unpacked);
  unpackBundle(bundle, unpacked);
  std::ignore = hashUnpacked(unpacked);
}

void writeBundles(const fs::path& examples) {
  // A line of JSON gives names and sizes, and the contents follow without gaps: the 2 bytes "{}"
  // are a.json, and the 5 bytes "12345" are c in the folder b.
  std::ofstream(examples / "two-files.bundle") << "{\"a.json\":2,\"b/c\":5}\n{}12345";
}

/// Manifests and the remote configuration.
void readPublished(std::string_view text) {
  // One input plays several parts: first the published configuration, which is read from this
  // file, then a manifest of bundles and one of a world or universe.
  write(LocalRemoteConfig::fileName, text);
  Loop loop(std::make_unique<VirtualClock>());
  Preferences preferences;
  HeadlessDevice device;
  auto config = makeOwned<LocalRemoteConfig>(std::vector{folder}, preferences, device, loop.clock());
  // Each value is read as every simple kind, whatever it holds, since the game may ask for the
  // wrong one.
  for (auto& [key, value] : config->published()) {
    const ConfigValue read{value, ConfigValue::Source::Remote};
    std::ignore = read.truth();
    std::ignore = read.integer();
    std::ignore = read.number();
  }
  BundleManifest bundles;
  std::ignore = fromJson(bundles, text);
  std::ignore = bundles.prepare();
  // The name of this field decides which converter gets the text, so the examples include one with
  // it and others without.
  if (text.find("worldIdentifier") != text.npos)
    std::ignore = versions::WorldManifestConverter().Convert(std::string(text));
  else
    std::ignore = versions::UniverseManifestConverter().Convert(std::string(text));
}

void writePublished(const fs::path& examples) {
  std::ofstream(examples / "bundles.json")
      << R"({"bundles": [{"name": "a", "group": "A", "file": "a.bundle", "size": 9, "hash": "0", "addresses": {"b": "c"}}]})";
  std::ofstream(examples / "world.json")
      << R"({"worldIdentifier": "USWorld", "manifestVersion": "1", "economicVersion": "1", "visualVersion": "1",
            "initialVersion": "1", "missionVersion": "1"})";
  std::ofstream(examples / "some.json")
      << R"({"on": true, "many": "12", "text": "yes", "releases": {"versions": [{"versionNumber": "1.000002d1.7b1.0001"}]}})";
}

// Single values

void readValue(std::string_view text) {
  if (auto moment = parseDate(text)) {
    // A date that can be read must come back as the same moment after being written out.
    expect(parseDate(isoText(*moment)) == moment);
    std::ignore = dateText(*moment);
  }
  std::ignore = fromText<int>(text);
  std::ignore = fromText<double>(text);
  std::ignore = readMarkup(text);
  // What is left after taking the markup out is read again, as the removal can join pieces into
  // new markup.
  std::ignore = readMarkup(withoutMarkup(text));

  const zeph::BigNum amount(text);
  // Dividing the amount by itself also tries a division by zero when the input is zero. Whatever
  // the result, its text has to be one that the number's own check accepts.
  for (zeph::BigNum result : {amount, amount + amount, amount * amount, amount / amount, amount.Normalize()}) {
    std::ignore = result.ToInt();
    std::ignore = result.ToFloat();
    std::ignore = result.GetReadableName();
    expect(zeph::BigNum::CheckStringValidity(result.ToString()));
  }
  std::ignore = Colour::parse(text);
}

void writeValues(const fs::path& examples) {
  int number = 0;
  for (const char* text : {"01/31/2026 14:05:09", "2026-01-31T14:05:09.25+02:00", "12.345e3", "-1e4000000000",
                           "#12AB34CD", "<color=#112233>a</color><sprite=0><size=40>b<br>"})
    std::ofstream(examples / toText(++number)) << text;
}

constexpr auto Json = Reader::Form::Json, Bytes = Reader::Form::Bytes;
// The form decides whether the fuzzer keeps the input sound as JSON. An empty list of folders
// holds the place before the function that writes examples.
const Reader all[] = {
    {"record", Json, readRecords, {"data"}},
    {"prefab", Json, readPrefab, {"prefabs", "screens", "boot"}},
    {"animation", Json, readAnimation, {"animations", "timelines"}},
    {"mesh", Json, readMesh, {"meshes"}},
    {"picture", Bytes, readPicture, {}, writePictures},
    {"sound", Bytes, readSound, {}, writeSounds},
    {"bundle", Bytes, readBundle, {}, writeBundles},
    {"published", Json, readPublished, {}, writePublished},
    {"value", Bytes, readValue, {}, writeValues},
};

}  // namespace

std::span<const Reader> readers() {
  // The table lives as long as the process, so a caller may keep a pointer to one of its entries.
  return all;
}

}  // namespace ladle
