#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// One strip of the world map. It never changes while the game runs.
class SagaMapChunkAccessor final {
 public:
  explicit SagaMapChunkAccessor(const SagaMapChunkData& data) : data_(&data) {}

  const std::string& Identifier() const;
  /// The prefab of its land.
  const std::string& BackgroundAddress() const;
  /// The prefab of its world's house. Both are empty where it is only scenery.
  const std::string& IconAddress() const;
  const std::string& WorldIdentifier() const;
  /// A picture of the house's bare shape.
  const std::string& DistanceFieldAddress() const;
  /// On a map of the width that it was drawn for.
  int Height() const;

 private:
  const SagaMapChunkData* data_;
};

/// All strips of the world map.
class SagaMapChunkContextAccessor final {
 public:
  INJECTED(SagaMapChunkContextAccessor, (const UniverseData& universe));

  /// From the bottom up.
  const std::vector<SagaMapChunkAccessor>& GetAll() const { return chunks_; }

 private:
  std::vector<SagaMapChunkAccessor> chunks_;
};

}  // namespace ladle::world::inline accessors
