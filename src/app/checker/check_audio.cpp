/*
 * Checks that the audio named in the content can be found. One rule goes through the collections
 * and tests each entry's clip, identifier and mixer group; the other follows the text fields of
 * components that name a collection or a single audio.
 */
#include "app/checker/prefab_rules.hpp"
#include "engine/sound/mixer_settings.hpp"
#include "foundation/audio/audio_collection.hpp"

namespace ladle {
namespace {

// Looks for the file before loading it, so a wrong name gives null and the caller can report it
// where it is written.
std::shared_ptr<const zeph::AudioCollection> collectionCalled(Rules& rules, const std::string& name) {
  std::string address = "audio/" + name + ".json";
  return rules.content().file(address).empty() ? nullptr : rules.content().get<zeph::AudioCollection>(address);
}

const Rule collections([](Rules& rules) {
  for (auto& address : rules.content().list("audio")) {
    auto collection = rules.content().get<zeph::AudioCollection>(address);
    auto mixer = rules.content().get<MixerSettings>("mixer.json");
    if (!collection || !mixer) continue;
    for (std::size_t i = 0; i < collection->audios.size(); ++i) {
      const zeph::AudioIndex& entry = collection->audios[i];
      // The loaded entries and the items of the text are matched by index, so a fault points at
      // the entry's own place in the file.
      const JsonNode& where = rules.text(address)["audios"].items()[i];
      const std::string& group = entry.parameters.audioMixerGroup;
      rules.sound(entry.clip, where);
      // GetAudio gives one entry for an identifier. If entries 0 and 3 share one, at least one of
      // them is not the entry returned, and that one is reported.
      rules.need(collection->GetAudio(entry.identifier) == &entry, where, entry.identifier + " is there twice");
      rules.need(mixer->hasGroup(group), where, "the mixer has no group \"" + group + '"');
    }
  }
});

const ComponentRule addresses("", [](Rules& rules, const WrittenComponent& component) {
  component.eachText([&](std::string_view field, const JsonNode& where) {
    const std::string value(where.text());
    if (field == "collectionName")
      rules.need(collectionCalled(rules, value) != nullptr, where, "there is no audio collection \"" + value + '"');
    if (field != "audioIdentifier") return;
    auto parts = zeph::AudioAddress::Split(value);
    // An address that cannot be split leaves the collection null, and the test below then stops
    // before it reads parts.
    auto collection = parts ? collectionCalled(rules, parts->collection) : nullptr;
    rules.need(collection && collection->HasAudio(parts->identifier), where, "there is no audio \"" + value + '"');
  });
});

}  // namespace
}  // namespace ladle
