#pragma once
#include <vector>

#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/forward.hpp"
#include "game/economy/boosts/boost_data.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle {
class TimelinePlayer;
}

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}

/// Brings somebody for a boost, which is offered when the car has stopped and does not end before it has gone. After a
/// rejection it leaves by itself, and so does the stock's after its work; the others wait to be told.
class BoostedCar final : public Component, public IBoostOfferDelayer {
 public:
  BoostId Boost() const { return boostType_; }
  Object* SitPoint() const { return sitPosition_.get(); }
  /// Nothing when it is leaving already, or gone.
  void LeaveRestaurant();
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;

 private:
  DESCRIBED(BoostedCar);
  void created() override;
  void GoToRestaurant();
  bool IsUnderWay() const;
  Task<> Drive(Ref<TimelinePlayer> director, glm::vec3 gap, Ref<zeph::ZephAudioSource> sound);

  BoostId boostType_ = BoostId::CookBoost;
  Ref<TimelinePlayer> startDirector_, finishDirector_;
  // The middle of the stretch of the lane that has to be free of passing cars before it sets off, seen from its stop
  glm::vec3 arrivalGap_{0}, departureGap_{0};
  float gapLength_ = 0;
  Ref<Object> sitPosition_;
  Ref<zeph::ZephAudioSource> arrivalAudioSource_, departureAudioSource_;

  IBoostRegistrator* registrator_ = nullptr;
  bool isWanted_ = false;        // from the start of its arrival to that of its departure
  Ref<TimelinePlayer> driving_;  // none while it waits for the lane
  Subscription registered_;
  WANTS(BoostedCar, registrator_);
};

/// The cars, as their passengers know them.
class IBoostedCarManager {
 public:
  virtual ~IBoostedCarManager() = default;
  virtual void LeaveRestaurant(BoostId boostType) = 0;
  /// None for a boost without a car.
  virtual Object* GetSitPoint(BoostId boostType) const = 0;
};

/// Makes the three cars below its object, from where their timelines move them. A boost whose car is missing runs
/// without.
class BoostedCarManager final : public Component, public IBoostedCarManager, public universe::IWorldAsyncInitialLoader {
 public:
  INJECT(BoostedCarManager, (Owned<zeph::ITrackableAssetProvider> assets, BoostContextAccessor& boosts,
                             universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger));

  std::string LoaderName() const override { return "BoosterCarManager"; }
  Task<> Load(CancelToken token) override;
  void LeaveRestaurant(BoostId boostType) override;
  Object* GetSitPoint(BoostId boostType) const override;

 private:
  DESCRIBED(BoostedCarManager);
  BoostedCar* CarOf(BoostId boostType) const;

  Owned<zeph::ITrackableAssetProvider> assets_;
  BoostContextAccessor* boosts_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  std::vector<Ref<BoostedCar>> cars_;
};

}  // namespace ladle::world
