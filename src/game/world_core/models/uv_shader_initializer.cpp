#include <stdexcept>

#include "engine/scene/component.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline shaders {

/// Tells the surface of one model which of its patterns to show: the first two of its values. Others that share the
/// mesh keep theirs.
class UVShaderInitializer final : public Component {
  DESCRIBED(UVShaderInitializer);
  void enabled() override;

  Ref<MeshView> meshRenderer;
  int UVs = 0;
};

FIELDS(UVShaderInitializer, meshRenderer, UVs)

void UVShaderInitializer::enabled() {
  if (!meshRenderer) throw std::logic_error("Mesh Renderer should not be null!");
  glm::vec4 values = meshRenderer->values();
  values.x = values.y = float(UVs);
  meshRenderer->setValues(values);
}

}  // namespace ladle::world::inline shaders
