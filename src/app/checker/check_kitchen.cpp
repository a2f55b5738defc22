#include "app/checker/rules.hpp"

namespace ladle {
namespace {

/// A dish is served on the prefab that bears the name of its service type.
const Rule plates([](Rules& rules) {
  for (auto& world : rules.worlds()) {
    auto looks = rules.content().document("data/" + world + "/vi.json");
    if (!looks) continue;
    for (auto& recipe : (*looks)["recipeVisualData"].items()) {
      const JsonNode& plate = partOf(recipe, "serviceType");
      rules.prefab(std::string(plate.text()), plate);
    }
  }
});

}  // namespace
}  // namespace ladle
