#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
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

}  // namespace ladle::world::inline shaders
