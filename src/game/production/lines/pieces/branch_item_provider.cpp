/*
 * Loads the prefabs of joints, cut points, their ghosts and the stock box, and makes pieces from
 * them. InitializeAsync sets providerReady_ once all loads are through, and Make and
 * GetStockObject check it. Real pieces are made anew for each call, while a returned ghost waits
 * below store_ in idleGhosts_ until its kind and side are wanted again.
 */
#include "game/production/lines/pieces/branch_item_provider.hpp"

#include <stdexcept>

#include "engine/prefab/prefab.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/production/lines/pieces/branch_items.hpp"
#include "game/production/lines/pieces/stock_basket.hpp"
#include "kernel/while.hpp"

namespace ladle::world {

// Serves both the samples that Load asks for their side and the pieces that Make hands out.
static Object& makeHidden(const Prefab& prefab, Object& parent) {
  return prefab.make(parent.scene(), &parent, [](Object& made) { made.setActive(false); });
}

ProductlineBranchItemProvider::ProductlineBranchItemProvider(zeph::IZephLogger& logger,
                                                             Owned<zeph::ITrackableAssetProvider> assets,
                                                             ProductLineContextAccessor& lines,
                                                             Named<Object&, "ProductParent"> store)
    : logger_(logger), assets_(std::move(assets)), lines_(lines), store_(store.value) {}

// Cancelling comes first, so that a load that resumes later stops at its check of disposal_ and
// the provider does not become ready.
void ProductlineBranchItemProvider::Dispose() {
  disposal_.cancel();
  assets_->ReleaseRemaining();
}

// Loading

Task<> ProductlineBranchItemProvider::InitializeAsync() {
  While loading(isLoading_);
  try {
    auto joints = Load<ProductlineBranchJoint>(lines_.JointPrefabAddresses());
    auto cutPoints = Load<ProductlineBranchCutPoint>(lines_.CutPointPrefabAddresses());
    auto jointPreviews = Load<ProductlineBranchJoint>(lines_.JointPreviewPrefabAddresses());
    auto cutPointPreviews = Load<ProductlineBranchCutPoint>(lines_.CutPointPreviewPrefabAddresses());
    stockBox_ = co_await assets_->LoadAsync<Prefab>(lines_.StockBoxPrefabAddress())->GetAwaiter(disposal_.token());
    joints_ = co_await std::move(joints);
    cutPoints_ = co_await std::move(cutPoints);
    jointPreviews_ = co_await std::move(jointPreviews);
    cutPointPreviews_ = co_await std::move(cutPointPreviews);
    // A cancelled Load returns the templates it has so far without throwing, so the maps may be
    // incomplete here. Checked before stockBox_, lest a cancelled load be reported as a missing
    // prefab.
    if (disposal_.isCancelled()) co_return;
    if (!stockBox_) throw std::runtime_error("there is no prefab " + lines_.StockBoxPrefabAddress());
    providerReady_ = true;
  } catch (const std::exception& failure) {
    // The failure ends here, since Initialize forgets the task. providerReady_ stays false, and
    // requests for new pieces go on throwing.
    logger_.E("An exception occured while initializing PLBranchItemProvider: {0}", {std::string(failure.what())});
  }
}

// The addresses come by value because the coroutine needs them across its waits, when a caller's
// temporary would be gone.
template <class Piece>
Task<ProductlineBranchItemProvider::Templates> ProductlineBranchItemProvider::Load(std::vector<std::string> addresses) {
  Templates templates;
  for (auto& address : addresses) {
    auto prefab = co_await assets_->LoadAsync<Prefab>(address)->GetAwaiter(disposal_.token());
    if (disposal_.isCancelled()) break;
    if (!prefab) throw std::runtime_error("there is no prefab " + address);
    // The side is written in the component, not in the address, so a hidden sample is made, asked
    // and destroyed. If two prefabs name the same side, the later one wins.
    Object& sample = makeHidden(*prefab, *store_);
    // A prefab without the component is logged and left out while the rest still load; Make then
    // throws out_of_range if no other prefab covers that side.
    if (auto* piece = sample.get<Piece>())
      templates[piece->Direction()] = prefab;
    else
      logger_.E("ProductlineBranchItemProvider: GameObject: {0} doesn't have a ProductLineBranchItemBase component.",
                {sample.name()});
    sample.destroy();
  }
  co_return templates;
}

// Pieces

void ProductlineBranchItemProvider::RequireReady() const {
  if (!providerReady_) throw std::logic_error("Trying to get productline item while provider is not yet ready");
}

template <class Piece>
Piece& ProductlineBranchItemProvider::Make(const Templates& templates, ProductlineBranchDirection direction,
                                           Object& anchor) {
  RequireReady();
  auto found = templates.find(direction);
  if (found == templates.end()) throw std::out_of_range("Invalid direction type at ProductlineBranchItemProvider");
  return *Ref<Piece>(makeHidden(*found->second, anchor).get<Piece>());
}

template <class Piece>
Piece& ProductlineBranchItemProvider::Lend(const Templates& templates, ProductlineBranchDirection direction,
                                           Object& anchor) {
  // Ghosts of joints and cut points share one list, so the kind is tested as well as the side.
  // This test is what the static_cast below relies on.
  auto idle = std::ranges::find_if(
      idleGhosts_, [&](auto& ghost) { return dynamic_cast<Piece*>(ghost.get()) && ghost->Direction() == direction; });
  Piece& ghost = idle == idleGhosts_.end() ? Make<Piece>(templates, direction, anchor) : static_cast<Piece&>(**idle);
  // Comes after the ghost was read through idle, which erasing invalidates.
  if (idle != idleGhosts_.end()) idleGhosts_.erase(idle);
  // Keeping the local pose carries the ghost's offset over to the new anchor; keeping the world
  // pose would leave it standing at the old place.
  ghost.object().setParent(&anchor, Object::Keep::LocalPose);
  ghost.object().setActive(true);
  return ghost;
}

ProductlineBranchJoint& ProductlineBranchItemProvider::GetProductlineBranchJoint(ProductlineBranchDirection direction,
                                                                                 Object& anchor) {
  return Make<ProductlineBranchJoint>(joints_, direction, anchor);
}

ProductlineBranchCutPoint& ProductlineBranchItemProvider::GetProductlineBranchCutPoint(
    ProductlineBranchDirection direction, Object& anchor) {
  return Make<ProductlineBranchCutPoint>(cutPoints_, direction, anchor);
}

ProductlineBranchJoint& ProductlineBranchItemProvider::GetProductlineBranchJointPreview(
    ProductlineBranchDirection direction, Object& anchor) {
  return Lend<ProductlineBranchJoint>(jointPreviews_, direction, anchor);
}

ProductlineBranchCutPoint& ProductlineBranchItemProvider::GetProductlineBranchCutPointPreview(
    ProductlineBranchDirection direction, Object& anchor) {
  return Lend<ProductlineBranchCutPoint>(cutPointPreviews_, direction, anchor);
}

// Give a ghost back once per loan: a second return would list it twice, and two previews could
// then be lent the same one.
void ProductlineBranchItemProvider::ReturnPreview(ProductlineBranchItemBase& ghost) {
  ghost.object().setActive(false);
  ghost.object().setParent(store_.get(), Object::Keep::LocalPose);
  idleGhosts_.emplace_back(ghost);
}

// Unlike the pieces from Make, the basket is not switched off here, and it has its product before
// the caller gets it.
ProductStockBasket& ProductlineBranchItemProvider::GetStockObject(const std::string& productIdentifier,
                                                                  Object& anchor) {
  RequireReady();
  Ref<ProductStockBasket> basket = stockBox_->make(anchor.scene(), &anchor).get<ProductStockBasket>();
  basket->SetProduct(productIdentifier);
  return *basket;
}

}  // namespace ladle::world
