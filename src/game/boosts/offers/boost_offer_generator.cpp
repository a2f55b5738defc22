/*
 * Runs the configured loops that offer boosts unasked. Once generation starts, each loop is a task
 * of its own that goes round its batches and lets one finish before the next. A batch tries its
 * boosts in turn, and a boost checks its use and availability before it asks the starter for an
 * offer. The end or rejection comes back through the registrator and lets the batch pass. One
 * cancel source stops all loops.
 */
#include "game/boosts/offers/boost_offer_generator.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/offers/delivery_boost_data_provider.hpp"
#include "game/data/economic_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

using enum BoostStateEnum;

// One boost

Boost::Boost(std::string type, IBoostRegistrator& registrator, IBoostStarter& starter, BoostContextAccessor& boosts,
             ProductContextAccessor& products, const VIPBoostAccessor& vipTable, const MenuDeckAccessor& menu,
             DeliveryBoostDataProvider& deliveries)
    : id_(BoostOfferTypes::GetBoostEnumForBoostString(type)),
      starter_(starter),
      boosts_(boosts),
      products_(products),
      vipTable_(vipTable),
      menu_(menu),
      deliveries_(deliveries),
      timeout_(boosts.Get(type).Timeout()),
      duration_(boosts.Get(type).Duration()),
      registered_(ListenToBoost(registrator, id_, {BoostDeactivating, BoostOfferRejecting},
                                {.started = [this](auto, auto&) { batchCanPass_ = true; }})) {}

// VIPBoost and GourmetBoost shut each other out: neither is of use until the other's offer has
// ended. Whether one of the same kind is under way is not asked here, but by IsFireable.
bool Boost::IsOfUse() const {
  switch (id_) {
    case BoostId::VIPBoost:
      return vipTable_.IsUnlocked() && starter_.IsOfferEnded(int(BoostId::GourmetBoost));
    case BoostId::GourmetBoost:
      return vipTable_.IsUnlocked() && starter_.IsOfferEnded(int(BoostId::VIPBoost)) &&
             menu_.CheckIfEnoughRecipeForGourmet();
    case BoostId::CutterBoost:
      return products_.IsAnyShort();
    case BoostId::ProductSaleBoost:
      return products_.GetUpgradeableProducts() >= boosts_.ProductSaleBoostProductAmount();
    case BoostId::StockBoost:
      // With a limit of 2, one boosted stock still allows an offer and two do not.
      return products_.GetBoostedStockAmount() < boosts_.MaxNumOfSimultaneousStockBoosts();
    default:
      return true;
  }
}

bool Boost::TryStartBoost() {
  return IsOfUse() && StartBoost();
}

bool Boost::StartBoost() {
  if (!IsFireable()) return false;  // before another delivery is chosen in the place of one that is offered
  std::shared_ptr<IBoostData> data = MakeBoostData(id_);
  deliveries_.Fill(*data);
  data->OfferTimeoutTime = timeout_;
  data->BoostDuration = duration_;
  // Counts from 0 for this entry alone, while the total below is kept in the accessor. Both
  // advance even if the starter then refuses the request.
  data->BoostAnalyticsID = currentBoostID_++;
  data->BoostTotalCount = boosts_.TotalBoostCount++;
  // Cleared before the request, so that an end or rejection reported during the call is not
  // overwritten.
  batchCanPass_ = false;
  return starter_.RequestOfferStart(int(id_), data);
}

// A batch

BoostBatch::BoostBatch(std::string identifier, const BoostBatchContextAccessor& batches,
                       Factory<Boost, std::string> make)
    : timeBetweenBoosts_(batches.Get(identifier).timeBetweenBoosts) {
  for (const std::string& type : batches.Get(identifier).boostsInBatch) boosts_.push_back(make(type));
}

Task<> BoostBatch::StartBatch(CancelToken token) {
  for (auto& boost : boosts_) {
    // The pause comes before the first boost too: with three boosts and 10 seconds between them,
    // they are tried at about 10, 20 and 30 seconds.
    co_await seconds(timeBetweenBoosts_, token);
    boost->TryStartBoost();
  }
  // A skipped boost leaves its flag as it was and does not hold the batch up. An empty batch
  // passes as well, since all_of is true for no elements.
  co_await nextFrameWhen(
      [this] { return std::ranges::all_of(boosts_, [](auto& boost) { return boost->CanBatchContinue(); }); }, token);
}

bool BoostBatch::HasFirableBoost() const {
  return std::ranges::any_of(boosts_, [](auto& boost) { return boost->IsFireable(); });
}

// A loop

BoostBatchLoop::BoostBatchLoop(std::string identifier, const BoostBatchLoopContextAccessor& loops,
                               Factory<BoostBatch, std::string> make)
    : loopStartDelay_(loops.Get(identifier).loopStartDelay),
      timeBetweenBatches_(loops.Get(identifier).timeBetweenBatches) {
  for (const std::string& batch : loops.Get(identifier).boostBatches) boostBatches_.push_back(make(batch));
}

Task<> BoostBatchLoop::StartLoopAsync(CancelToken token) {
  // Without batches the remainder in the loop below would divide by zero.
  if (boostBatches_.empty()) co_return;
  co_await seconds(loopStartDelay_, token);
  for (std::size_t next = 0;; next = (next + 1) % boostBatches_.size()) {
    co_await nextFrameWhen([this] { return SafeFromInfiniteLoop(); }, token);
    try {
      co_await boostBatches_[next]->StartBatch(token);
    } catch (const std::exception& failure) {
      // Leaves the endless loop, so a failed batch ends this loop, while the others go on in their
      // own tasks.
      throw BoostException(std::string("BoostBatchLoop.StartLoopAsync: Exception fired from Task: ") + failure.what());
    }
    co_await seconds(timeBetweenBatches_, token);
  }
}

bool BoostBatchLoop::SafeFromInfiniteLoop() const {
  // With a pause of 0, some batch must have a fireable boost, though not necessarily the next one.
  // Otherwise batches that start nothing would follow one another without end.
  return timeBetweenBatches_ > 0 ||
         std::ranges::any_of(boostBatches_, [](auto& batch) { return batch->HasFirableBoost(); });
}

// All loops

BoostOfferGeneratorSystem::BoostOfferGeneratorSystem(zeph::IZephLogger& logger, BoostContextAccessor& boosts,
                                                     IBoostStarter& starter, const BoostBatchLoopContextAccessor& loops,
                                                     Factory<BoostBatchLoop, std::string> make,
                                                     universe::IWorldManager& world)
    : logger_(logger), boosts_(boosts), loops_(loops), make_(std::move(make)), world_(world) {
  registered_ += starter.SetBoostGenerator(*this);
}

void BoostOfferGeneratorSystem::Initialize() {
  Prepare().forget();
}

void BoostOfferGeneratorSystem::Dispose() {
  // Dropping the registrations takes away the callback that could still start generation. The
  // cancel then ends the wait for loading and the running loops.
  registered_.clear();
  cts_.cancel();
}

Task<> BoostOfferGeneratorSystem::Prepare() {
  // Made before either branch, as StartBoostGeneration starts only what is in this list.
  for (const std::string& loop : loops_.GetAllBoostBatchLoopIdentifiers()) boostBatchLoops_.push_back(make_(loop));
  if (!boosts_.BoostSystemEnabled()) {
    logger_.I("BoostOfferGeneratorSystem: Boost Generator waiting to be enabled.");
    // On this path LoadingComplete is not awaited: the switch alone starts generation.
    registered_ += boosts_.RegisterToBoostGenerationEnable([this] { StartBoostGeneration(); });
    co_return;
  }
  co_await nextFrameWhen([this] { return world_.LoadingComplete(); }, cts_.token());
  logger_.I("BoostOfferGeneratorSystem: StartBoostGeneration added to timeline.");
  StartBoostGeneration();
}

void BoostOfferGeneratorSystem::StartBoostGeneration() {
  logger_.I("BoostOfferGeneratorSystem: Boost Generation Started.");
  for (auto& loop : boostBatchLoops_) loop->StartLoopAsync(cts_.token()).forget();
}

}  // namespace ladle::world
