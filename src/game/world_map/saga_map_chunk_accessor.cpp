/*
 * Reads the fields of map chunks straight from the universe data, through the pointer that each
 * accessor keeps.
 */
#include "game/world_map/saga_map_chunk_accessor.hpp"

#include "game/data/universe_data.hpp"

namespace ladle::world {

const std::string& SagaMapChunkAccessor::Identifier() const {
  return data_->identifier;
}
const std::string& SagaMapChunkAccessor::BackgroundAddress() const {
  return data_->backgroundAddress;
}
const std::string& SagaMapChunkAccessor::IconAddress() const {
  return data_->iconAddress;
}
const std::string& SagaMapChunkAccessor::WorldIdentifier() const {
  return data_->worldIdentifier;
}
const std::string& SagaMapChunkAccessor::DistanceFieldAddress() const {
  return data_->distanceFieldAddress;
}
int SagaMapChunkAccessor::Height() const {
  return data_->height;
}

// Turns each record into an accessor that points at it, in the same order. The records must
// therefore stay where they are as long as the accessors are used.
SagaMapChunkContextAccessor::SagaMapChunkContextAccessor(const UniverseData& universe)
    : chunks_(universe.sagaMapChunkData.begin(), universe.sagaMapChunkData.end()) {}

}  // namespace ladle::world
