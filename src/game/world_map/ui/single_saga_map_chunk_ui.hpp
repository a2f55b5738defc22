#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/world_map/saga_map_chunk_accessor.hpp"

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

class SagaMapIconMono;

/// A row of the map: a chunk's land, and the house on it. The registry and the driver know it by the name of its world,
/// or else of its chunk.
class SingleSagaMapChunkUI final : public Component, public zeph::IDynamicRegistryIdentityProvider {
 public:
  void Setup(const SagaMapChunkAccessor& chunk);
  void CleanUp();
  bool IsSetUp() const { return !identifier_.empty(); }
  void SetScale(float scale);
  /// None on scenery.
  SagaMapIconMono* Icon() const;
  std::string GetIdentifier() override { return identifier_; }

 private:
  DESCRIBED(SingleSagaMapChunkUI);

  Ref<Object> stage_, background_;
  Ref<SagaMapIconMono> iconMono_;

  Prefabs* prefabs_ = nullptr;
  const WorldUnlockAccessor* worlds_ = nullptr;
  std::string identifier_;
  WANTS(SingleSagaMapChunkUI, prefabs_, worlds_);
};

}  // namespace ladle::world::inline ui
