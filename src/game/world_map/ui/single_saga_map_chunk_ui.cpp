/*
 * Fills one reusable row of the map from a chunk and empties it again. Setup chooses the row's
 * name, spawns its land and switches the house on or off; CleanUp undoes this, so that the row can
 * take another chunk. In between, a non-empty identifier marks the row as in use.
 */
#include "game/world_map/ui/single_saga_map_chunk_ui.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_map/ui/saga_map_icon_mono.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleSagaMapChunkUI, stage_, background_, iconMono_)

void SingleSagaMapChunkUI::Setup(const SagaMapChunkAccessor& chunk) {
  // An icon address alone gives no house: a chunk whose world the accessor doesn't have stays
  // scenery under its own identifier.
  const bool hasHouse = !chunk.IconAddress().empty() && worlds_->HasWorld(chunk.WorldIdentifier());
  identifier_ = hasHouse ? chunk.WorldIdentifier() : chunk.Identifier();
  object().setName(identifier_);
  if (!chunk.BackgroundAddress().empty()) prefabs_->make(chunk.BackgroundAddress(), scene(), background_.get());
  iconMono_->object().setActive(hasHouse);
  if (hasHouse) iconMono_->Initialize(chunk.WorldIdentifier(), chunk.IconAddress(), chunk.DistanceFieldAddress());
}

void SingleSagaMapChunkUI::CleanUp() {
  identifier_.clear();
  object().setName("Spare");
  iconMono_->CleanUp();
  // Setup only adds land, so without this the next chunk's land would lie on the old one's.
  for (auto& land : background_->children()) land->destroy();
}

void SingleSagaMapChunkUI::SetScale(float scale) {
  stage_->setLocalScale(glm::vec3(scale));
}

SagaMapIconMono* SingleSagaMapChunkUI::Icon() const {
  // The icon component stays in the row even without a house, so its world id decides, not the
  // pointer.
  return iconMono_->WorldId().empty() ? nullptr : iconMono_.get();
}

}  // namespace ladle::world::inline ui
