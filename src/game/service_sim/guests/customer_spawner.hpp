#pragma once
#include <string>
#include <vector>

#include "game/service_sim/guests/customer.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// Answers each CustomerSpawnRequestEvent with a party from its pool. One that meets a full line is the last for a
/// while. It tells by a CustomerSpawnerInitializedEvent from when on it listens.
class CustomerSpawner final : public Lifetime, public universe::IWorldAsyncInitialLoader, public IDisposable {
 public:
  struct Settings {
    int tutorialEntryPointCount = 0;  // so many of the last entries are only used when a request names them
    bool customersCantSpawnOnQueue = false;
  };

  INJECTED(CustomerSpawner,
           (Settings settings, Named<std::vector<Object*>, "EntryPoints"> entries,
            Named<Object&, "CustomerParent"> parent, Named<std::string*, "RegistratorGlobalIdentity"> identity,
            zeph::AddressableDiPool<Customer>& pool, CustomerAccessor& accessor, CustomerQueue& queue, SignalBus& bus,
            Random& random, universe::InitialLoaderRegistry& loaders));

  std::string LoaderName() const override { return "CustomerSpawner"; }
  Task<> Load(CancelToken token) override;
  bool LoadingComplete() const { return requests_.isActive(); }
  void Dispose() override { requests_.end(); }

 private:
  void SpawnCustomer(const CustomerSpawnRequestEvent& request);
  Customer& SpawnCustomer(const Object& place, Customer::DummyInit dummyInit);
  Ref<Object> PlaceFor(const CustomerSpawnRequestEvent& request);
  Task<> Pause();

  Settings settings_;
  std::vector<Ref<Object>> entries_;
  Ref<Object> parent_;
  const std::string* identity_;
  zeph::AddressableDiPool<Customer>& pool_;
  CustomerAccessor& accessor_;
  Ref<CustomerQueue> queue_;
  SignalBus& bus_;
  Random& random_;
  bool canSpawn_ = true;
  Subscription requests_;
};

}  // namespace ladle::world
