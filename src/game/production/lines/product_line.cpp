/*
 * Turns production signals into pieces on the belt, and finished pieces into stock. A cut or
 * unlock signal is checked against this line's products, then SpawnNewProductToCut waits for the
 * pool, the branches and a turn on the belt before it sends a piece off. The piece calls
 * ProductCutCompleted at the end of its trip, which returns it to the pool and adds one unit.
 * SetId has to run first, since accessor_ is null until then and signals are ignored. The cutters'
 * boost changes the speed that belt, pieces and turns share.
 */
#include "game/production/lines/product_line.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/motion/object_tweens.hpp"
#include "engine/world/box_collider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "game/presentation/hud/exclamations.hpp"
#include "game/production/lines/belt_drive.hpp"
#include "game/production/lines/branch_generator.hpp"
#include "game/production/lines/pieces/branch_items.hpp"
#include "game/production/lines/pieces/product_heap.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(ProductSpawnPointHolder, direction, isSingle, productIndex, spawnPoint)
FIELDS_OF(ProductLine, ClickableUIOpener, productMoveSpeed_, spawnPointHolders_, branchGenerator_, drive_, hopper_,
          news_, pinTransform_, boostCameraLockPosition_, boostDeactivatedPinAngle_, boostActivatedPinAngle_,
          pinOscillationAmplitude_, pinOscillationPeriod_, pinRiseDuration_, pinFallDuration_, pinRiseEase_,
          pinFallEase_, boostCameraSpeed_, boostCameraZoom_)
FIELDS(ProductlineClickReceiver, pl_, productLineClickeReceiverIdentifier_)

void ProductLine::Inject(zeph::IZephLogger& logger, ProductLineContextAccessor& lines, ProductContextAccessor& products,
                         SignalBus& signals, ProductPool& pool, RestaurantBoostOfferManager& offers,
                         CameraManager& camera, CanvasUIsAccessor& screens, IDecorationMode* decorations,
                         Named<Object&, "ProductParent"> productParent) {
  logger_ = &logger;
  lines_ = &lines;
  products_ = &products;
  signals_ = &signals;
  pool_ = &pool;
  offers_ = &offers;
  camera_ = &camera;
  screens_ = &screens;
  decorationMode_ = decorations;
  productParent_ = productParent.value;
}

void ProductLine::created() {
  listening_ +=
      signals_->on<ProductCutSignal>([this](const ProductCutSignal& cut) { ReceiveCutSignal(cut.ProductId); });
  listening_ += signals_->on<ProductUnlockedEvent>(
      [this](const ProductUnlockedEvent& event) { ReceiveProductUnlockEvent(event.ProductIdentifier); });
  listening_ += offers_->RegisterToCutterBoost(*this, {BoostStateEnum::BoostActive, BoostStateEnum::BoostDeactivating});
  // Decoration mode may be absent; without it the pieces are never hidden here.
  if (!decorationMode_) return;
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool isDecorating) {
    for (auto& product : activeProducts_) product->SetProductVisibility(!isDecorating);
  });
}

Task<> ProductLine::SetId(std::string id) {
  accessor_ = &lines_->Get(id);
  object().setName(id);
  branchGenerator_->SetId(id).forget();
  object().setActive(accessor_->IsUnlocked());
  // Pools of unlocked products are requested early, so that their first piece need not wait for
  // the whole load.
  for (auto& product : accessor_->ProducedProducts())
    if (products_->Get(product).IsUnlocked()) CreatePool(product);
  // The hopper shows the first product of the line; at() throws if the line has none.
  hopper_->SetProduct(products_->Get(accessor_->ProducedProducts().at(0)).PrefabAddress()).forget();
  news_->WatchLine(accessor_->Identifier());
  co_await endOfFrame();
  if (auto* collider = object().get<BoxCollider>()) UpdateGroundUnder(*collider);
}

void ProductLine::OnUnlocked() {
  FallingModel::PlayAllBelow(object());
}

Task<std::string> ProductLine::GetIdentifier(CancelToken token) {
  // The identifier may be asked for before SetId has run, so the answer waits for the accessor.
  if (!co_await when([this] { return accessor_ != nullptr; }, token).quietly()) co_return "";
  co_return accessor_->Identifier();
}

void ProductLine::OnObjectClicked() {
  if (accessor_)
    RequestCanvas(screens_->ProductLineUIIdentifier(), ProductLineContextData{accessor_->Identifier(), "World"});
}

// Products

bool ProductLine::Produces(const std::string& productId) const {
  // The signals carry any product's id, so each line has to pick out its own; a negative index
  // means that another line makes it.
  return accessor_ && accessor_->IsUnlocked() && accessor_->GetIndexOfProduct(productId) >= 0;
}

void ProductLine::ReceiveCutSignal(const std::string& productId) {
  if (!products_->IsProductIdentifierValid(productId)) return console::error("Not existing product cut signal!!");
  // The stop holds back only these signals. Unlocked products and bursts still send pieces.
  if (Produces(productId) && !normalProductionStopped_) SpawnNewProductToCut(productId).forget();
}

void ProductLine::ReceiveProductUnlockEvent(const std::string& productId) {
  if (!products_->IsProductIdentifierValid(productId))
    return console::error("An unknown product is unlocked: " + productId);
  if (Produces(productId)) SpawnNewProductToCut(productId).forget();
}

Task<> ProductLine::BurstProducts(std::string identifier, int amount) {
  for (int i = 0; i < amount; ++i) {
    co_await endOfFrame();
    // Not awaited, so the pieces queue up together and TakeTurn spaces them on the belt.
    SpawnNewProductToCut(identifier).forget();
  }
}

void ProductLine::CreatePool(const std::string& productId) {
  pool_->CreatePool(products_->Get(productId).PrefabAddress(), productParent_).forget();
}

// The id is taken by value because the coroutine outlives the signal whose string it came from.
Task<> ProductLine::SpawnNewProductToCut(std::string id) {
  const std::string address = products_->Get(id).PrefabAddress();
  CreatePool(id);  // for a new product, and once more for one that could not be loaded
  co_await nextFrameWhen([&] { return !pool_->IsLoading(address) && branchGenerator_->BranchesReady(); });
  // If the pool could not be loaded, the piece is dropped and no stock is added for it.
  if (!pool_->PoolReady(address)) co_return;
  // The turn is taken only after the pool is ready, so a slow load does not reserve room on the
  // belt.
  if (const double delay = TakeTurn(); delay > 0) co_await seconds(delay);
  try {
    // The branch is chosen after the waits, so that slot and product count are those of the moment
    // when the piece enters.
    auto [branch, slot] = branchGenerator_->GetBranch(id);
    const int count = branch.ProductCount();
    // Slot 0 also gets the spawn point that it would have with one more product. With one product
    // now, the piece starts at the single point and knows the point of slot 0 on a shared branch.
    // A missing holder for either throws, and the catch below logs it.
    CuttableProduct::Trip trip{
        .productId = id,
        .spawnPoint = GetSpawnPoint(branch.Direction(), count, slot),
        .points = branch,
        .branch = branch,
        .speed = *this,
        .ended = [this](const std::string& cut, CuttableProduct& product) { ProductCutCompleted(cut, product); },
        .futureSpawnPoint = slot == 0 ? &GetSpawnPoint(branch.Direction(), count + 1, 0) : nullptr};
    activeProducts_.emplace_back(pool_->Spawn(address))->Initiate(std::move(trip));
  } catch (const std::exception& failure) {
    logger_->E("ExceptionOccured while spawning a product: {0} || Exception: {1}", {id, std::string(failure.what())});
  }
}

double ProductLine::TakeTurn() {
  constexpr double gap = 0.62;  // units, a little more than a piece is long
  constexpr double longestWait = 2.5;
  // An entry time in the past becomes now, so an idle belt saves up no turns. If now is 10, a next
  // entry of 10.3 means a wait of 0.3, while 12.9 is cut to 12.5 and the piece follows its
  // predecessor more closely than the gap.
  const double now = Loop::current().clock().time(), entry = std::clamp(nextEntry_, now, now + longestWait);
  // Time is distance over speed, so a speed of 2 halves the interval between entries.
  nextEntry_ = entry + gap / double(BeltDrive::beltSpeed * ProductSpeed());
  return entry - now;
}

Object& ProductLine::GetSpawnPoint(ProductlineBranchDirection direction, int productCount, int idxAtBranch) const {
  // Holders tell only one product from several, so branches with two and three products share the
  // same points for the same slot.
  for (auto& holder : spawnPointHolders_)
    if (holder.isSingle == (productCount == 1) && holder.direction == direction && holder.productIndex == idxAtBranch)
      return *holder.spawnPoint;
  throw std::out_of_range("no spawn point fits");
}

void ProductLine::ProductCutCompleted(const std::string& id, CuttableProduct& product) {
  ProductAccessor& accessor = products_->Get(id);
  // Taken off the list before it goes back to the pool, or a change of decoration mode would still
  // reach a pooled piece.
  std::erase(activeProducts_, Ref<CuttableProduct>(product));
  pool_->Despawn(accessor.PrefabAddress(), &product);
  accessor.AddStock(1);
}

// The cutters' boost

Subscription ProductLine::RegisterToProductSpeedChange(std::function<void(float)> callback, InstantCall instantCall) {
  return Register(speedChanged_, std::move(callback), instantCall, ProductSpeed());
}

void ProductLine::SetBoostActive(bool isActive) {
  // Set first, because ProductSpeed reads it for both the drive and the listeners.
  isBoostActive_ = isActive;
  drive_->SetSpeedFactor(ProductSpeed());
  speedChanged_(ProductSpeed());
}

void ProductLine::StateStarted(BoostStateEnum state, const CutterBoostData& data) {
  // Both registered states run at boost speed, but only BoostActive moves the camera and raises
  // the pin.
  SetBoostActive(true);
  if (state != BoostStateEnum::BoostActive) return;
  if (!data.IsAccepted && !camera_->IsCameraTaken())  // he has just asked for it, and may see it
    camera_->CameraShow(*boostCameraLockPosition_, boostCameraZoom_, boostCameraSpeed_);
  RaisePin();
}

void ProductLine::StateEnded(BoostStateEnum state, const CutterBoostData&) {
  SetBoostActive(false);
  if (state != BoostStateEnum::BoostDeactivating) return;
  // The camera is released only while it still follows this line's point, so a lock taken
  // elsewhere stays.
  if (camera_->IsCameraFollowing(*boostCameraLockPosition_)) camera_->CameraLockDeactivated();
  LowerPin();
}

void ProductLine::RaisePin() {
  // One handle holds whichever pin tween runs, so the old one is killed before it is replaced.
  // With the default fields the pin rises to 90 degrees, then swings between 90 and 100 until
  // LowerPin.
  pin_.kill();
  pin_ = turnLocalTo(*pinTransform_, {0, boostActivatedPinAngle_, 0}, pinRiseDuration_).ease(pinRiseEase_);
  pin_.onComplete([this] {
    pin_ =
        turnLocalTo(*pinTransform_, {0, boostActivatedPinAngle_ + pinOscillationAmplitude_, 0}, pinOscillationPeriod_)
            .loops(Tween::forever, Repeat::BackAndForth);
  });
}

void ProductLine::LowerPin() {
  // The swing loops forever and would keep turning the pin against the fall.
  pin_.kill();
  pin_ = turnLocalTo(*pinTransform_, {0, boostDeactivatedPinAngle_, 0}, pinFallDuration_).ease(pinFallEase_);
}

}  // namespace ladle::world
