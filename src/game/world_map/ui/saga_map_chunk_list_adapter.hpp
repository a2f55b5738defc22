#pragma once
#include <string>
#include <vector>

#include "game/presentation/canvases/scrollable_holder.hpp"
#include "game/world_map/saga_map_chunk_accessor.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

class SagaMapIconMono;

/// The map as a list of its chunks, the last one at the top. They grow with the width of the screen, up to a limit
/// beyond which the map stands in the middle. Only those in sight or near it have their pictures.
class SagaMapChunkListAdapter final : public ScrollableList {
 public:
  INJECT(SagaMapChunkListAdapter, (const SagaMapChunkContextAccessor& chunks));

  void Show();
  /// Gives back all pictures.
  void Clear();
  /// The player can see the map now. That goes for the houses that come into sight later, too.
  void Uncover();

  /// -1 for a world without a chunk.
  int IndexOf(const std::string& world) const;
  /// Brings a chunk's house to the middle, as far as the map's ends allow. The lowest stands further down.
  void Centre(int index);
  void GlideTo(int index, float duration);
  float Scale() const { return scale_; }

  // A house has come into the list, or leaves it.
  Event<SagaMapIconMono&>& ChunkLoaded() { return chunkLoaded_; }
  Event<SagaMapIconMono&>& ChunkReleased() { return chunkReleased_; }

 private:
  DESCRIBED(SagaMapChunkListAdapter);
  void update() override;
  float FittingScale() const;
  void Resize();
  void Bind(Object& row, int index);
  void Release(Object& row);

  float referenceWidth_ = 1080, maximumWidth_ = 1600;
  float housePivot_ = 0.55f;  // where a house has its middle: a share of its chunk, from the top
  float lowestHouse_ = 0.8f;  // where the first house stands in the window, so that the next one's sign is in sight

  std::vector<SagaMapChunkAccessor> data_;  // from the top
  float scale_ = 1;
  bool isUncovered_ = false;
  Event<SagaMapIconMono&> chunkLoaded_, chunkReleased_;
};

}  // namespace ladle::world::inline ui
