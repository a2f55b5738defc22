/*
 * Moves the boosts' cars on timelines, in step with the state of each boost. A change of state
 * starts an arrival or a departure, a coroutine that first waits for a free lane, while
 * ReadyToContinue holds the boost back until the drive is over. Cars read each other's driving_ to
 * share the lane, and isWanted_ tells whether a car is still due to leave. The manager loads the
 * cars and finds them by boost.
 */
#include "game/boosts/shows/boosted_car.hpp"

#include <algorithm>

#include "engine/prefab/prefab.hpp"
#include "engine/scene/scene.hpp"
#include "engine/timeline/timeline_player.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "foundation/logging/logger.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/production/street/casual_cars.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

using enum BoostStateEnum;

namespace {

/// Goes through the whole scene: not for every frame.
template <class Car>
std::vector<Ref<Car>> AllIn(const Scene& scene) {
  const std::vector<Car*> cars = scene.getAll<Car>();
  return {cars.begin(), cars.end()};
}

}  // namespace

FIELDS(BoostedCar, boostType_, startDirector_, finishDirector_, arrivalGap_, departureGap_, gapLength_, sitPosition_,
       arrivalAudioSource_, departureAudioSource_)
FIELDS(BoostedCarManager)

void BoostedCar::created() {
  // The first test takes the stock's car too, so it arrives like the others. Of the two states
  // left, a rejection sends off whichever car it is, a deactivation only the stock's.
  auto started = [this](BoostStateEnum state, auto&) {
    if (state == BoostPreparingToOffer)
      GoToRestaurant();
    else if (state == BoostOfferRejecting || boostType_ == BoostId::StockBoost)
      LeaveRestaurant();
  };
  registered_ =
      ListenToBoost(*registrator_, boostType_, {BoostPreparingToOffer, BoostOfferRejecting, BoostDeactivating},
                    {.started = started, .delayer = this});
}

void BoostedCar::GoToRestaurant() {
  isWanted_ = true;
  finishDirector_->setEnabled(false);
  startDirector_->setEnabled(false);
  Drive(startDirector_, arrivalGap_, arrivalAudioSource_).forget();
}

void BoostedCar::LeaveRestaurant() {
  // The exchange lets one call through for each arrival; a second would start the departure
  // afresh.
  if (!std::exchange(isWanted_, false)) return;
  // This also calls off an arrival that still waits for the lane: its Drive finds the timeline
  // stopped and returns.
  startDirector_->setEnabled(false);
  Drive(finishDirector_, departureGap_, departureAudioSource_).forget();
}

bool BoostedCar::IsUnderWay() const {
  return driving_ && driving_->isPlaying();
}

Task<> BoostedCar::Drive(Ref<TimelinePlayer> director, glm::vec3 gap, Ref<zeph::ZephAudioSource> sound) {
  // Empty during the wait, so that the car blocks neither itself nor another that is waiting.
  driving_ = nullptr;
  director->setEnabled(true);
  // The boosts' cars brake and pull out along the whole lane, so it is theirs one at a time.
  auto isUnderWay = [](const Ref<BoostedCar>& car) { return car && car->IsUnderWay(); };
  // The gap is in the car's own space and is converted once, before the wait. With a gapLength_ of
  // 10, passing cars are asked whether they are within 5 of the middle.
  auto isInTheWay = [this, middle = object().toWorld(gap)](const Ref<CasualCar>& car) {
    return car && car->IsNear(middle, gapLength_ / 2);
  };
  const auto boosted = AllIn<BoostedCar>(scene());
  const auto casual = AllIn<CasualCar>(scene());
  while (std::ranges::any_of(boosted, isUnderWay) || std::ranges::any_of(casual, isInTheWay)) {
    co_await nextFrame();
    if (!director->isPlaying()) co_return;
    // Set back each frame, the timeline keeps playing without getting anywhere, so ReadyToContinue
    // counts the wait for the lane as part of the drive.
    director->setTime(0);
  }
  driving_ = director;
  if (sound) sound->Play().forget();
}

Task<> BoostedCar::ReadyToContinue(int, BoostStateEnum state) {
  if (state == BoostPreparingToOffer)
    co_await when([this] { return !startDirector_->isPlaying(); });
  else
    co_await when([this] { return !isWanted_ && !finishDirector_->isPlaying(); });
}

// All three

void BoostedCarManager::Inject(Owned<zeph::ITrackableAssetProvider> assets, BoostContextAccessor& boosts,
                               universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger) {
  assets_ = std::move(assets);
  boosts_ = &boosts;
  logger_ = &logger;
  loaders.Add(*this);
}

Task<> BoostedCarManager::Load(CancelToken token) {
  const std::vector<std::string> addresses{boosts_->BoostedCookCarPrefabAddress(),
                                           boosts_->BoostedVIPCarPrefabAddress(),
                                           boosts_->StockBoostCarPrefabAddress()};
  try {
    // They load one after another. A failure ends the loop and is only logged, so the cars made
    // before it stay in use.
    for (const std::string& address : addresses) {
      auto prefab = co_await assets_->LoadAsync<Prefab>(address)->GetAwaiter();
      if (token.isCancelled()) co_return;
      if (auto* car = prefab ? prefab->make(scene(), &object()).get<BoostedCar>() : nullptr) cars_.emplace_back(car);
    }
  } catch (const std::exception& failure) {
    logger_->E("BoostedCarManager: Car Failed to Load. {0}", {std::string(failure.what())}, std::current_exception());
  }
}

BoostedCar* BoostedCarManager::CarOf(BoostId boostType) const {
  for (auto& car : cars_)
    if (car && car->Boost() == boostType) return car.get();
  return nullptr;
}

void BoostedCarManager::LeaveRestaurant(BoostId boostType) {
  if (auto* car = CarOf(boostType)) car->LeaveRestaurant();
}

Object* BoostedCarManager::GetSitPoint(BoostId boostType) const {
  auto* car = CarOf(boostType);
  return car ? car->SitPoint() : nullptr;
}

}  // namespace ladle::world
