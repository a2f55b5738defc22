#include "app/checker/rules.hpp"

namespace ladle {
namespace {

/// A dish is served on the prefab that bears the name of its service type, and is celebrated by a name of its own.
const Rule dishes([](Rules& rules) {
  for (auto& world : rules.worlds()) {
    auto looks = rules.content().document("data/" + world + "/vi.json");
    if (!looks) continue;
    for (auto& recipe : (*looks)["recipeVisualData"].items()) {
      const JsonNode& plate = partOf(recipe, "serviceType");
      rules.prefab(std::string(plate.text()), plate);
      const JsonNode& name = partOf(recipe, "name");
      rules.textKey(world + " Table/C_" + std::string(name.text()), name);
    }
  }
});

}  // namespace
}  // namespace ladle
