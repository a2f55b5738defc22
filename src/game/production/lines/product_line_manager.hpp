#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/forward.hpp"
#include "game/production/unlocks/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/unlockable_holder.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

/// Puts each line in its place once it is unlocked, and offers the next one with a plus, when the level allows it.
class ProductLineManager final : public Component, public universe::IWorldAsyncInitialLoader {
 public:
  using Points = std::vector<Object*>;
  INJECT(ProductLineManager,
         (ProductLineContextAccessor & lines, Container& container, UnlockTimerWorldUIManager& timers,
          Named<Points, "LinePoints"> linePoints, Named<Points, "ProductLineUIPoints"> lineUIPoints,
          Named<Points, "ProductLineViews"> lineViews, const ProductlineBranchItemProvider& pieces,
          universe::InitialLoaderRegistry& loaders));

  std::string LoaderName() const override { return "ProductLineManager"; }
  /// Ends when the lines that the player owns stand there with all their branches.
  Task<> Load(CancelToken token) override;
  /// Its own object for a line that has no point.
  Object& GetLinePoint(int idx) const { return PointOf(linePoints_, idx); }

 private:
  DESCRIBED(ProductLineManager);
  void destroyed() override;
  Object& PointOf(const std::vector<Ref<Object>>& points, int idx) const;
  void OfferNextLine();
  void LevelUpHappened();

  Ref<UnlockableWorldUIShowerView> plus_;

  ProductLineContextAccessor* lines_ = nullptr;
  const ProductlineBranchItemProvider* pieces_ = nullptr;
  Container* container_ = nullptr;
  Ref<UnlockTimerWorldUIManager> timers_;
  std::vector<Ref<Object>> linePoints_, lineUIPoints_, lineViews_;
  std::vector<std::shared_ptr<UnlockableHolder>> holders_;
  const ProductLineAccessor* waitsForLevel_ = nullptr;  // the next line, while its plus is hidden for that
  Subscriptions listening_;
};

}  // namespace ladle::world
