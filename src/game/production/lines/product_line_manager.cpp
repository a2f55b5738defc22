/*
 * Creates a holder for each product line and moves a single plus sign to the first line that is
 * still locked. Load waits for the branch pieces, fills the holders, subscribes to unlocks and
 * level-ups, and makes the first offer. Each unlock runs OfferNextLine again. When the next line's
 * prerequisites are not met, the plus is registered but hidden, and waitsForLevel_ remembers the
 * line until a level-up fulfils them.
 */
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/production/lines/pieces/branch_item_provider.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/unlockable_holder.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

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

  // One plus serves all lines in turn, so it has to be unregistered before it offers another.
  Ref<UnlockableWorldUIShowerView> plus_;

  ProductLineContextAccessor* lines_ = nullptr;
  const ProductlineBranchItemProvider* pieces_ = nullptr;
  Container* container_ = nullptr;
  Ref<UnlockTimerWorldUIManager> timers_;
  std::vector<Ref<Object>> linePoints_, lineUIPoints_, lineViews_;
  // Filled once in Load, in the order of the line indices.
  std::vector<std::shared_ptr<UnlockableHolder>> holders_;
  const ProductLineAccessor* waitsForLevel_ = nullptr;  // the next line, while its plus is hidden for that
  Subscriptions listening_;
};

FIELDS(ProductLineManager, plus_)

void ProductLineManager::Inject(ProductLineContextAccessor& lines, Container& container,
                                UnlockTimerWorldUIManager& timers, Named<Points, "LinePoints"> linePoints,
                                Named<Points, "ProductLineUIPoints"> lineUIPoints,
                                Named<Points, "ProductLineViews"> lineViews,
                                const ProductlineBranchItemProvider& pieces, universe::InitialLoaderRegistry& loaders) {
  loaders.Add(*this);
  lines_ = &lines;
  pieces_ = &pieces;
  container_ = &container;
  timers_ = timers;
  linePoints_.assign(linePoints.value.begin(), linePoints.value.end());
  lineUIPoints_.assign(lineUIPoints.value.begin(), lineUIPoints.value.end());
  lineViews_.assign(lineViews.value.begin(), lineViews.value.end());
}

Task<> ProductLineManager::Load(CancelToken token) {
  // The pieces come first, so that no holder is given its line while they are still loading.
  co_await when([this] { return !pieces_->IsLoading(); }, token);
  // Indices run from 0 without gaps; the first invalid one ends the loop.
  for (int idx = 0; lines_->IsProductLineIndexValid(idx); ++idx) {
    auto& holder = holders_.emplace_back(container_->make<UnlockableHolder>());
    holder->SetData(*lines_->Get(idx), GetLinePoint(idx));
    // An unlock makes the current offer out of date, so the search for the next line starts again.
    listening_ += holder->RegisterToUnlock([this] { OfferNextLine(); });
  }
  listening_ += container_->signals().on<LevelUpEvent>([this] { LevelUpHappened(); });
  OfferNextLine();
  timers_->SetUnlockableUI(UnlockType::ProductLine, *plus_);
  co_await when([this] { return std::ranges::none_of(holders_, &UnlockableHolder::WaitForInstantiation); }, token);
}

void ProductLineManager::destroyed() {
  // The subscriptions go before the holders, so that no unlock or level-up calls back into a
  // manager that is being taken down.
  listening_.clear();
  holders_.clear();
}

Object& ProductLineManager::PointOf(const std::vector<Ref<Object>>& points, int idx) const {
  // With three points, index 3 falls back to the manager's own object. A negative index does too,
  // since it becomes a huge number when cast to size_t.
  return std::size_t(idx) < points.size() ? *points[std::size_t(idx)] : object();
}

void ProductLineManager::OfferNextLine() {
  // Cleared at the start, so a line left over from the previous offer cannot show the plus on a
  // later level-up.
  waitsForLevel_ = nullptr;
  plus_->UnRegisterUI();
  for (int idx = 0; lines_->IsProductLineIndexValid(idx); ++idx) {
    const ProductLineAccessor& line = *lines_->Get(idx);
    if (line.IsUnlocked()) continue;
    plus_->object().setPosition(PointOf(lineUIPoints_, idx).position());
    plus_->SetView(PointOf(lineViews_, idx));
    plus_->RegisterUI(UnlockableType::ProductLineUnlock, idx, line.UnlockPrice(), line.Identifier());
    // Returning here skips HideUI below, so the plus stays visible only for a line that can be
    // bought now.
    if (line.PrerequisitesFulfilled()) return;
    waitsForLevel_ = &line;
    break;
  }
  // Reached in two cases: the next line still waits for its prerequisites, or every line is
  // unlocked and nothing is registered.
  plus_->HideUI();
}

void ProductLineManager::LevelUpHappened() {
  // Nothing waits while the plus is already offered or no line is left. A level-up that is not
  // enough leaves the line waiting for a later one.
  if (!waitsForLevel_ || !waitsForLevel_->PrerequisitesFulfilled()) return;
  waitsForLevel_ = nullptr;
  // OfferNextLine has already placed and registered the plus, so showing it is enough.
  plus_->ShowUI();
}

}  // namespace ladle::world
