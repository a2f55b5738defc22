#pragma once
#include <deque>
#include <vector>

#include "engine/forward.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/decoration/skin_cluster.hpp"
#include "kernel/forward.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline decorations {

/// Knows the spots of this world, and which of them look dirty. Its clusters are there for as long as the world.
class IDecorationsDataHolder {
 public:
  virtual ~IDecorationsDataHolder() = default;
  /// Where several things share a cluster, as the tables do, the first stands for all.
  virtual void RegisterClusterData(const SkinCluster& cluster, Object* place) = 0;
  /// Looks for the dirty ones that an inspector may complain about: the player can clean them with what he has. The
  /// others answer from what it found.
  virtual void SetDirtyDecors() = 0;
  virtual std::vector<const SkinCluster*> GetDirtyDecors() const = 0;
  /// None when there is none.
  virtual const SkinCluster* GetRandomDirtyDecor() = 0;
  /// Whether all are clean by now; then they are forgotten.
  virtual bool CheckForDirtyDecors() = 0;
  /// Where it stands; none for a spot of another world.
  virtual Object* GetClusterTransform(const SkinCluster& cluster) const = 0;
};

class DecorationsDataHolder final : public IDecorationsDataHolder {
 public:
  INJECTED(DecorationsDataHolder, (const DecorationAccessor& decorations, const LevelAccessor& level, Random& random));
  ~DecorationsDataHolder() override;

  void RegisterClusterData(const SkinCluster& cluster, Object* place) override;
  void SetDirtyDecors() override { dirty_ = EligibleForInspection(); }
  std::vector<const SkinCluster*> GetDirtyDecors() const override { return dirty_; }
  const SkinCluster* GetRandomDirtyDecor() override;
  bool CheckForDirtyDecors() override;
  Object* GetClusterTransform(const SkinCluster& cluster) const override;

  /// Those that open at exactly this level.
  std::vector<const SkinCluster*> GetDecorationsAtLevel(int level) const;
  /// The look that a spot is presented with: the last one that can be bought.
  const SkinData& ShowpieceOf(const SkinCluster& cluster) const;
  /// The share of all spots that is clean, from 0 to 1.
  float GetDirtyToCleanClustersPercentage() const;

 private:
  struct Spot {
    SkinCluster cluster;
    Ref<Object> place;
  };
  std::vector<const SkinCluster*> Where(const std::function<bool(const SkinCluster&)>& condition) const;
  std::vector<const SkinCluster*> EligibleForInspection() const;
  /// He has a look for it, or can pay for one.
  bool CanBeCleaned(const SkinCluster& cluster) const;

  const DecorationAccessor& decorations_;
  const LevelAccessor& level_;
  Random& random_;
  std::deque<Spot> spots_;
  std::vector<const SkinCluster*> dirty_;
};

}  // namespace ladle::world::inline decorations
