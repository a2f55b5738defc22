/*
 * Shows the delivery of boosted stock: a truckman walks a crate in and back, and the shelves'
 * crates fill and empty with the products. Two paths run side by side. The offer's states drive
 * the truckman through StateStarted and Deliver, while the products' own events fill and clear the
 * crates. They meet in isCarrying_, which keeps a crate empty until he has put his load down, and
 * ReadyToContinue holds the boost back on the same flags.
 */
#include <algorithm>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "foundation/logging/logger.hpp"
#include "game/agents/agent.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/casting.hpp"
#include "game/agents/movement.hpp"
#include "game/boosts/shows/first_use_camera.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "game/production/shelves/boosted_shelf.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

using enum BoostStateEnum;

/// Wheels a tower of crates from his truck into the restaurant.
class Truckman final : public SingleAgent {
 public:
  // Called for each offer, so it undoes what the last delivery left: he is back at the start,
  // turned the right way, with his load in view again.
  void BoostReady(const Object& spawnPoint) {
    object().setActive(true);
    GetMovement().TeleportToLocation(spawnPoint);
    object().setRotation(spawnPoint.rotation());
    GetAnimatorManager().ResetLastTrigger();
    load_->setActive(true);
    DropIn(*model_);
  }
  Task<> WalkTo(Object& place) { return GetMovement().MoveToLocation(token(), place); }
  void Unload() {
    load_->setActive(false);
    if (dropAudioSource_) dropAudioSource_->Play().forget();
  }

 private:
  DESCRIBED(Truckman);
  Ref<Object> model_, load_;
  Ref<zeph::ZephAudioSource> dropAudioSource_;
};
FIELDS_OF(Truckman, SingleAgent, model_, load_, dropAudioSource_)

/// Shows the stock boost. It becomes active when the truckman has reached a free place for his crate, and ends when he
/// is back. The crate stays for as long as there is something in it, also from an earlier day.
class ProductStockBoostManager final : public Component,
                                       public universe::IWorldInitialLoader,
                                       public IStockBoostOfferListener,
                                       public IBoostOfferDelayer {
 public:
  INJECT(ProductStockBoostManager,
         (ProductContextAccessor & products, RestaurantBoostOfferManager& offers, BoostContextAccessor& boosts,
          Owned<zeph::ITrackableAssetProvider> assets, Factory<FirstUseCamera> camera,
          universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger)) {
    products_ = &products;
    offers_ = &offers;
    boosts_ = &boosts;
    assets_ = std::move(assets);
    camera_ = camera();
    logger_ = &logger;
    loaders.Add(*this);
  }

  std::string LoaderName() const override { return "ProductStockBoostManager"; }
  void Load() override;
  void StateStarted(BoostStateEnum state, const StockBoostData&) override;
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;

 private:
  DESCRIBED(ProductStockBoostManager);
  Task<> Deliver();
  Task<> OnStockBoostStarted(std::string identifier);
  void OnStockBoostEnded(const std::string& identifier);
  /// Their number when there is none. A free one has "".
  std::size_t CrateOf(const std::string& identifier) const {
    // With two crates of which the first holds "milk", "milk" gives 0 and "eggs" gives 2, the
    // number of crates. Callers must compare with crates_.size() before they use the result as an
    // index.
    return std::size_t(std::ranges::find(identifiersInCrates_, identifier) - identifiersInCrates_.begin());
  }

  std::vector<Ref<ProductStockBoostedShelf>> crates_;
  std::vector<Ref<Object>> truckmanPoint_;  // for each crate
  Ref<Object> spawnPoint_;

  ProductContextAccessor* products_ = nullptr;
  RestaurantBoostOfferManager* offers_ = nullptr;
  BoostContextAccessor* boosts_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  Owned<FirstUseCamera> camera_;
  zeph::IZephLogger* logger_ = nullptr;

  Ref<Truckman> truckman_;
  // Runs parallel to crates_, index by index.
  std::vector<std::string> identifiersInCrates_;
  // Both are set when he sets off. The first falls when he unloads, the second when he is back at
  // the spawn point.
  bool isCarrying_ = false, isUnderWay_ = false;
  Subscriptions listening_;
};
FIELDS(ProductStockBoostManager, crates_, truckmanPoint_, spawnPoint_)

void ProductStockBoostManager::Load() {
  // A mismatch is only a warning; from here on the number of crates in the scene counts.
  if (int most = boosts_->MaxNumOfSimultaneousStockBoosts(); int(crates_.size()) != most) {
    logger_->W(
        "ProductStockBoostManager: number of crates does not match max number of stock boosts that can be activated "
        "simultaneously. Respectively: {0}-{1}",
        {crates_.size(), most});
  }
  // Has to come before the products are gone through, because one that still has boosted stock
  // asks for a crate right there.
  identifiersInCrates_.resize(crates_.size());
  products_->ForAllProductAccessors([this](ProductAccessor& product) {
    listening_ += product.RegisterToStockBoosted([this](const std::string& identifier, bool boostStarted) {
      boostStarted ? OnStockBoostStarted(identifier).forget() : OnStockBoostEnded(identifier);
    });
    // Stock left from earlier raises no event now, so its crate is filled from here.
    if (product.HasBoostedStockProduct()) OnStockBoostStarted(product.Identifier()).forget();
  });

  truckman_ = LoadHiddenActor<Truckman>(*assets_, boosts_->BoostedTruckmanPrefabAddress(), object(), *logger_);
  // Without a truckman the offers are not listened to, so StateStarted never meets an empty
  // truckman_. The crates still follow the products.
  if (!truckman_) return;
  listening_ += offers_->RegisterToStockBoost(
      *this, {BoostOffered, BoostOfferAccepting, BoostActive, BoostDeactivating, BoostOfferRejecting});
}

void ProductStockBoostManager::StateStarted(BoostStateEnum state, const StockBoostData&) {
  if (state == BoostOffered) truckman_->BoostReady(*spawnPoint_);
  // Not awaited; ReadyToContinue watches its progress through the two flags.
  if (state == BoostOfferAccepting) Deliver().forget();
  if (state == BoostDeactivating || state == BoostOfferRejecting) truckman_->object().setActive(false);
}

Task<> ProductStockBoostManager::ReadyToContinue(int, BoostStateEnum state) {
  // Accepting lasts until the load is down, and the active state at least until he is back, so he
  // is not hidden on his way.
  if (state == BoostOfferAccepting) co_await when([this] { return !isCarrying_; });
  if (state == BoostActive) co_await when([this] { return !isUnderWay_; });
}

Task<> ProductStockBoostManager::Deliver() {
  // Both are raised before the first wait, so no crate is filled while he is still walking in.
  isCarrying_ = isUnderWay_ = true;
  std::size_t free = CrateOf("");
  camera_->Follow(BoostId::StockBoost, truckman_->object());
  // When all of three crates are full, CrateOf gives 3 and he goes to the first point instead.
  // There must be a point for each crate, or at() throws.
  co_await truckman_->WalkTo(*truckmanPoint_.at(free < crates_.size() ? free : 0));
  truckman_->Unload();
  isCarrying_ = false;
  // The frame in between lets those who wait for isCarrying_ go on before he turns back.
  co_await nextFrame();
  co_await truckman_->WalkTo(*spawnPoint_);
  camera_->Release();
  isUnderWay_ = false;
}

// The identifier is taken by value, since the coroutine can outlast the caller's string.
Task<> ProductStockBoostManager::OnStockBoostStarted(std::string identifier) {
  co_await when([this] { return !isCarrying_; });
  // The cooks may have used it all up meanwhile.
  if (!products_->Get(identifier).HasBoostedStockProduct() || CrateOf(identifier) < crates_.size()) co_return;
  // Looked for after the wait, as crates may have been filled or freed during it.
  std::size_t free = CrateOf("");
  if (free == crates_.size()) throw BoostException("Trying to start stock boost while all crates are full");
  identifiersInCrates_[free] = identifier;
  crates_[free]->SetData(identifier);
  FallingModel::PlayAllBelow(crates_[free]->object());
}

void ProductStockBoostManager::OnStockBoostEnded(const std::string& identifier) {
  std::size_t crate = CrateOf(identifier);
  // A product may have no crate, for instance when its stock was used up before the load was down.
  if (crate == crates_.size()) return;
  // Clearing the name is what makes the crate free for CrateOf.
  identifiersInCrates_[crate].clear();
  crates_[crate]->Dispose();
}

}  // namespace ladle::world
