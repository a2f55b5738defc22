#include <set>

#include "app/checker/prefab_rules.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/motion/animation.hpp"
#include "engine/particles/particle_effect.hpp"
#include "engine/scene/object.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

/// Reading them tells what is wrong.
const Rule files([](Rules& rules) {
  Content& content = rules.content();
  Meshes meshes(content);
  for (auto& address : content.list("")) {
    if (liesIn(address, "meshes"))
      meshes.get(address);
    else if (liesIn(address, "animations"))
      content.get<AnimatorController>(address);
    else if (liesIn(address, "effects"))
      content.get<ParticleEffect>(address);
  }
});

void findDoubles(Rules& rules, const JsonNode& part) {
  std::set<std::string_view> keys;
  for (const JsonNode& item : part.items()) {
    const bool isNew = part.kind() == JsonNode::Kind::List || keys.insert(item.name()).second;
    rules.need(isNew, item, "the key \"" + item.name() + "\" is given twice");
    findDoubles(rules, item);
  }
}

/// Only the last of them would count. Seen in the text itself, since a document has its extensions merged already.
const Rule singleKeys([](Rules& rules) {
  Content& content = rules.content();
  for (const std::string& address : content.list(""))
    if (content.document(address)) findDoubles(rules, JsonNode::parse(*content.text(address), address));
});

/// Fields tell by their names and endings what they hold, so a new component is checked without a rule of its own.
const ComponentRule namedAssets("", [](Rules& rules, const WrittenComponent& component) {
  component.eachText([&](std::string_view field, const JsonNode& where) {
    const std::string value(where.text());
    auto holds = [name = toLower(field)](const std::string& kind) {
      return name.ends_with(kind) || name.ends_with(kind + "s");
    };
    if (value.ends_with(".json") || value.ends_with(".png") || field == "mesh" || field == "picture")
      rules.file(value, where);
    else if (holds("icon"))
      rules.icon(value, where);
    else if (holds("sound"))
      rules.sound(value, where);
  });
});

const ComponentRule animatedParts("Animator", [](Rules& rules, const WrittenComponent& animator) {
  const JsonNode& address = animator.fields["controller"];
  if (animator.isInPart || rules.content().file(address.text()).empty()) return;
  auto controller = rules.content().get<AnimatorController>(address.text());
  if (!controller) return;
  for (auto& [name, clip] : controller->clips)
    for (auto& track : clip.tracks)
      rules.need(animator.object.find(track.part), address,
                 animator.prefab + " has no part \"" + track.part + "\" for the clip " + name);
});

}  // namespace
}  // namespace ladle
