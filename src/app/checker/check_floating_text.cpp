#include <algorithm>

#include "app/checker/prefab_rules.hpp"
#include "engine/scene/object.hpp"
#include "kernel/class.hpp"

namespace ladle {
namespace {

/// It paints a ground, which lies above what stands before it.
const ComponentRule floatingTexts("FloatingText", [](Rules& rules, const WrittenComponent& text) {
  auto isEither = [&](auto& component) {
    const Class& type = classOf(*component);
    return type.is("Label") || type.is("FloatingText");
  };
  auto first = std::ranges::find_if(text.object.components(), isEither);
  rules.need(!classOf(**first).is("Label"), text.fields, "FloatingText covers the Label before it");
});

}  // namespace
}  // namespace ladle
