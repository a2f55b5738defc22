#pragma once
#include "foundation/assets/asset_provider.hpp"
#include "game/boosts/shows/first_use_camera.hpp"
#include "game/service_sim/special_guests/special_guest.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}

class IBoostedCarManager;

/// Comes by car, orders the dearest dishes of the menu, and pays more for them.
class VIPCustomer final : public SpecialGuest {
 public:
  bool IsSolo() const override { return isSolo_; }

  /// In the car, one behind the other.
  Task<> PrepareVIP();
  /// Out of it, to where the visit begins and ends.
  void Ready(Object& dropOffPoint);
  /// Begins the visit.
  void SetTable(Table& table) override;
  /// Into the car, and away.
  void GoBack();

  Event<> Invited, ReachedTable, CameBack;

 private:
  DESCRIBED(VIPCustomer);
  void OnAwake() override;

  bool isSolo_ = false;
  float seatGap_ = 1.65f;
  IBoostedCarManager* cars_ = nullptr;
  bool isInCar_ = false;
  WANTS(VIPCustomer, cars_);
};

/// Turns the states of the VIP boost into that visit: it is active until the party is back here, at its car.
class VIPCustomerManager final : public Component,
                                 public universe::IWorldInitialLoader,
                                 public IVIPBoostOfferListener,
                                 public IBoostOfferDelayer {
 public:
  INJECT(VIPCustomerManager, (BoostContextAccessor & boosts, Owned<zeph::ITrackableAssetProvider> assets,
                              RestaurantBoostOfferManager& offers, Factory<FirstUseCamera> camera,
                              universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger));

  /// Without one, an accepted boost ends at once.
  void SetCustomerTable(Table& table);

  std::string LoaderName() const override { return "VIPCustomerManager"; }
  void Load() override;
  void StateStarted(BoostStateEnum state, const VIPBoostData& boostData) override;
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;

 private:
  DESCRIBED(VIPCustomerManager);
  void SendToTable();

  std::string address_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  RestaurantBoostOfferManager* offers_ = nullptr;
  Owned<FirstUseCamera> camera_;
  zeph::IZephLogger* logger_ = nullptr;

  Ref<VIPCustomer> vipCustomer_;
  Ref<Table> vipTable_;
  bool isVisiting_ = false;
  Subscriptions listening_;
};

}  // namespace ladle::world
