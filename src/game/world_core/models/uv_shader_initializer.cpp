#include "game/world_core/models/uv_shader_initializer.hpp"

#include <stdexcept>

#include "engine/view/mesh_view.hpp"

namespace ladle::world::inline shaders {

FIELDS(UVShaderInitializer, meshRenderer, UVs)

void UVShaderInitializer::enabled() {
  if (!meshRenderer) throw std::logic_error("Mesh Renderer should not be null!");
  glm::vec4 values = meshRenderer->values();
  values.x = values.y = float(UVs);
  meshRenderer->setValues(values);
}

}  // namespace ladle::world::inline shaders
