/*
 * Collects the decoration spots of a world as they register and filters them by level, dirt and
 * what the player can afford. SetDirtyDecors stores the spots eligible for inspection in dirty_,
 * and GetDirtyDecors and GetRandomDirtyDecor read that snapshot until it is set again or cleared.
 * CheckForDirtyDecors evaluates the spots afresh. The lists hold pointers into spots_, a deque
 * that only grows at its end, so later registrations leave them valid.
 */
#include "game/economy/decoration/decorations_data_holder.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/random.hpp"

namespace ladle::world::inline decorations {

DecorationsDataHolder::DecorationsDataHolder(const DecorationAccessor& decorations, const LevelAccessor& level,
                                             Random& random)
    : decorations_(decorations), level_(level), random_(random) {}
DecorationsDataHolder::~DecorationsDataHolder() = default;

void DecorationsDataHolder::RegisterClusterData(const SkinCluster& cluster, Object* place) {
  for (const Spot& spot : spots_)
    if (spot.cluster.clusterID == cluster.clusterID) return;
  // The cluster is copied, so later changes to the caller's own do not show here.
  spots_.push_back({cluster, place});
}

Object* DecorationsDataHolder::GetClusterTransform(const SkinCluster& cluster) const {
  for (const Spot& spot : spots_)
    if (spot.cluster.clusterID == cluster.clusterID) return spot.place.get();
  return nullptr;
}

std::vector<const SkinCluster*> DecorationsDataHolder::Where(
    const std::function<bool(const SkinCluster&)>& condition) const {
  std::vector<const SkinCluster*> found;
  for (const Spot& spot : spots_)
    if (condition(spot.cluster)) found.push_back(&spot.cluster);
  return found;
}

std::vector<const SkinCluster*> DecorationsDataHolder::GetDecorationsAtLevel(int level) const {
  return Where(
      [&](auto& cluster) { return decorations_.LevelRequirementOfDecorationPlace(cluster.clusterID) == level; });
}

float DecorationsDataHolder::GetDirtyToCleanClustersPercentage() const {
  // Without spots there is nothing to divide by, and the share is given as 0, not 1.
  if (spots_.empty()) return 0;
  auto dirty = Where([this](auto& cluster) { return decorations_.GetDecorationSkinIsDirty(cluster); });
  // With 3 dirty spots out of 12 this gives 1 - 0.25 = 0.75.
  return 1 - float(dirty.size()) / float(spots_.size());
}

// For the inspector

std::vector<const SkinCluster*> DecorationsDataHolder::EligibleForInspection() const {
  return Where([this](const SkinCluster& cluster) {
    // A spot above the player's level is left out although it has no choice yet and so counts as
    // dirty.
    return !cluster.excludeFromInspection && decorations_.GetDecorationSkinIsDirty(cluster) &&
           level_.Level() >= decorations_.LevelRequirementOfDecorationPlace(cluster.clusterID) && CanBeCleaned(cluster);
  });
}

bool DecorationsDataHolder::CanBeCleaned(const SkinCluster& cluster) const {
  return std::ranges::any_of(cluster.skins, [this](const SkinData& skin) {
    // One clean skin is enough, owned or affordable. The answer therefore changes with the
    // balance, not just with what is unlocked.
    return !skin.isDirty &&
           (decorations_.IsDecorationUnlocked(skin.skinID) || decorations_.CanAffordDecoration(skin.skinID));
  });
}

const SkinData& DecorationsDataHolder::ShowpieceOf(const SkinCluster& cluster) const {
  auto isForSale = [this](const SkinData& skin) { return !decorations_.IsGiftOnly(skin.skinID); };
  // Searches from the back: with skins A and B for sale and a gift C behind them, B is shown. If
  // all are gifts, the last one is taken, so the cluster must have at least one skin.
  auto last = std::find_if(cluster.skins.rbegin(), cluster.skins.rend(), isForSale);
  return last == cluster.skins.rend() ? cluster.skins.back() : *last;
}

const SkinCluster* DecorationsDataHolder::GetRandomDirtyDecor() {
  // The list is the one from the last SetDirtyDecors, so a spot cleaned since then can still be
  // drawn.
  return dirty_.empty() ? nullptr : dirty_[random_.index(dirty_.size())];
}

bool DecorationsDataHolder::CheckForDirtyDecors() {
  // While a single spot is still eligible, dirty_ stays as it was, including those cleaned
  // meanwhile. Spots that the player can no longer afford to clean do not hold this up.
  if (!EligibleForInspection().empty()) return false;
  dirty_.clear();
  return true;
}

}  // namespace ladle::world::inline decorations
