// The fuzzer's side; scripts/fuzz runs it. "fuzz READER [OPTION|FILE...]" reads files that were found once more, and
// "fuzz readers" names the readers.
#include <algorithm>
#include <cstring>
#include <iostream>
#include <random>

#include "app/fuzz/readers.hpp"
#include "engine/assets/asset_folders.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"

using namespace ladle;

// The fuzzer's own mutation, which libFuzzer defines; declaring it here lets the mutator below
// fall back on it.
extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t room);

namespace {

// Set once at the start, before any input comes. The functions below use it without a check, which
// holds because the start ends the process when no reader was found.
const Reader* reader = nullptr;

// The node itself comes first, so the list has at least one entry. The pointers lead into the tree
// and may dangle once it is changed, so make one change for each collection.
void collect(JsonNode& node, std::vector<JsonNode*>& all) {
  all.push_back(&node);
  for (JsonNode& item : node.items()) collect(item, all);
}

/// What a slip of the hand, or malice, would write.
JsonNode mistake(std::minstd_rand& random) {
  // Built once and copied from afterwards. The values lie at the edges of what a field may expect:
  // empty, of the wrong kind, negative, huge or tiny.
  static const std::vector<JsonNode> mistakes = {{},
                                                 true,
                                                 0,
                                                 -1,
                                                 -6,
                                                 1,
                                                 3,
                                                 70000,
                                                 INT32_MAX,
                                                 std::int64_t(INT64_MIN),
                                                 1e300,
                                                 -0.5,
                                                 1e-30,
                                                 "",
                                                 "/",
                                                 "..",
                                                 "NaN",
                                                 "#12345678",
                                                 JsonNode::list(),
                                                 JsonNode::object(),
                                                 JsonNode::list().add(JsonNode::list()),
                                                 JsonNode::object().set("a", -1)};
  return mistakes[random() % mistakes.size()];
}

/// Keeps a document sound as JSON, so that mistakes reach those who make something of it.
std::string withMistake(std::string_view text, std::minstd_rand& random) {
  // Throws when the text is no JSON; the mutator catches that and lets the fuzzer change the bytes
  // instead.
  JsonNode document = JsonNode::parse(text);
  std::vector<JsonNode*> all;
  collect(document, all);
  JsonNode& one = *all[random() % all.size()];
  switch (random() % 4) {
    case 0:
      one.fromNode(mistake(random));
      break;
    case 1:
      // Copied before it is assigned, because the source may lie inside the node being replaced,
      // or contain it.
      one.fromNode(JsonNode(*all[random() % all.size()]));
      break;
    // Takes a random field away. A node that is no object, or an empty one, stays as it is, so the
    // document may come back with no mistake in it.
    case 2:
      if (one.kind() == JsonNode::Kind::Object && !one.items().empty())
        one.remove(std::string(one.items()[random() % one.items().size()].name()));
      break;
    // A list gains a copy of one of its own items. An integer is multiplied by 0 to 4 and lowered
    // by 0 to 2, so 10 may become 3 * 10 - 1 = 29. The sum is done unsigned, where an overflow
    // wraps instead of being undefined.
    default:
      if (one.kind() == JsonNode::Kind::List && !one.items().empty())
        one.add(JsonNode(one.items()[random() % one.items().size()]));
      else if (auto number = one.integer())
        one.fromNode(JsonNode(std::int64_t(std::uint64_t(*number) * (random() % 5) - random() % 3)));
  }
  return toJson(document);
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
  console::setEcho(console::Echo::Off);
  // Static, since the fuzzer goes on using pointers into these words after this function has
  // returned.
  static std::vector<std::string> words(*arguments, *arguments + *count);
  const std::string name = words.size() > 1 ? words[1] : "";
  for (const Reader& one : readers())
    if (one.name == name) reader = &one;
  if (!reader) {
    for (const Reader& one : readers()) std::cout << one.name << '\n';
    // Asking for the names is a success; a missing or unknown reader prints the same list but
    // fails.
    std::exit(name == "readers" ? 0 : 1);
  }
  // The fuzzer would take the reader's name for an input of its own.
  words.erase(words.begin() + 1);
  // With options alone, this is a search for new inputs. As soon as a file is named, nothing is
  // added and those files are read.
  if (std::ranges::all_of(words.begin() + 1, words.end(), [](auto& word) { return word.starts_with('-'); })) {
    const std::filesystem::path inputs = "inputs";
    std::filesystem::create_directories(inputs);
    if (reader->writeExamples) reader->writeExamples(inputs);
    // Has to come before the examples: libFuzzer saves what it finds in the first folder, and the
    // game's assets must not receive it.
    words.push_back(inputs.string());
    for (const char* folder : reader->examples) words.push_back((assetFolders().front() / folder).string());
  }
  static std::vector<char*> changed;
  // Taken after the last word was added, since a growing vector would move the strings. The
  // closing null belongs to the form of an argument list and is not counted.
  for (std::string& word : words) changed.push_back(word.data());
  changed.push_back(nullptr);
  *count = int(words.size());
  *arguments = changed.data();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  try {
    // An exception is a reader's proper way to refuse an input, so it is swallowed. Traps and
    // crashes are not exceptions and still stop the fuzzer.
    reader->read({reinterpret_cast<const char*>(data), size});
  } catch (const std::exception&) {
  }
  return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t room, unsigned seed) {
  // Drawing from the given seed alone makes a mutation repeatable.
  std::minstd_rand random(seed);
  // The first numbers of such a simple generator follow its seed closely, so a few are dropped
  // before a choice depends on them.
  random.discard(3);
  // Seven times in eight a JSON reader gets a sound document with a mistake. The eighth goes to
  // the fuzzer's own mutation, so that broken JSON is tried too.
  if (reader->form == Reader::Form::Json && random() % 8) {
    try {
      const std::string changed = withMistake({reinterpret_cast<char*>(data), size}, random);
      // The data is overwritten only once the result is known to fit; otherwise the untouched
      // input goes to the fuzzer's own mutation.
      if (changed.size() <= room) return std::memcpy(data, changed.data(), changed.size()), changed.size();
    } catch (const JsonError&) {
    }
  }
  return LLVMFuzzerMutate(data, size, room);
}
