#pragma once
#include <functional>
#include <vector>

#include "engine/scene/call.hpp"
#include "foundation/forward.hpp"
#include "game/economy/decoration/skin_cluster.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class DecorationAccessor;
}

inline namespace decorations {

/// What a spot's prefab wants to happen. Whoever has changed, bought or previewed the skin makes these calls.
struct SkinEvents {
  std::vector<Call> onSkinChanged, onSkinPurchased, onSkinPreviewed;
  DESCRIBED(SkinEvents);
};

/// A `SkinManager` of a restaurant: its skins are bought, can be tried on first, and the save remembers the choice.
class IQuorSkinManager {
 public:
  virtual ~IQuorSkinManager() = default;
  virtual const SkinEvents& Events() const = 0;
  /// The skin that it shows, or is about to.
  virtual int LatestSetSkinIndex() const = 0;
  /// Also one that the player does not have.
  virtual bool Preview(int skinIndex, std::function<void(Object&)> onObjectChanged) = 0;
  virtual void StopPreview(bool disableAnim) = 0;
};

/// The rules that all spots of a restaurant share.
class SkinShop final {
 public:
  INJECTED(SkinShop, (DecorationAccessor & decorations, UnlockAccessor& unlocks, EconomyContextAccessor& economy,
                      zeph::IZephLogger& logger))
      : decorations_(decorations), unlocks_(unlocks), economy_(economy), logger_(logger) {}

  DecorationAccessor& Decorations() const { return decorations_; }
  /// 0 while the player has made none.
  int Choice(const SkinCluster& cluster) const;
  /// None, and an error in the log, when there is none of that index.
  const SkinData* InRange(const SkinCluster& cluster, int skinIndex) const;
  /// Nobody pays twice.
  bool Buy(const SkinCluster& cluster, int skinIndex);
  /// For nothing.
  void Grant(const SkinData& skin);

 private:
  DecorationAccessor& decorations_;
  UnlockAccessor& unlocks_;
  EconomyContextAccessor& economy_;
  zeph::IZephLogger& logger_;
};

}  // namespace decorations

}  // namespace ladle::world
