#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"

namespace ladle::world::inline decorations {

/// A spot of the restaurant whose looks the player can choose.
struct SkinCluster {
  std::string clusterID;
};

/// Knows the spots of this world, and which of them look dirty.
class IDecorationsDataHolder {
 public:
  virtual ~IDecorationsDataHolder() = default;
  /// Looks for the dirty ones that an inspector may complain about. The others answer from what it found.
  virtual void SetDirtyDecors() = 0;
  virtual std::vector<const SkinCluster*> GetDirtyDecors() const = 0;
  /// None when there is none.
  virtual const SkinCluster* GetRandomDirtyDecor() = 0;
  /// Whether all are clean by now; then they are forgotten.
  virtual bool CheckForDirtyDecors() = 0;
  /// Where it stands; none for a spot of another world.
  virtual Object* GetClusterTransform(const SkinCluster& cluster) const = 0;
};

}  // namespace ladle::world::inline decorations
