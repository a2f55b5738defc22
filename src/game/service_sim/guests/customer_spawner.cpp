/*
 * Fills the pool at loading time and then turns spawn requests into parties. Load makes the pool,
 * warms it up with dummies and only then subscribes, so requests fired earlier are not heard. A
 * request names a place in the line or an entry, or leaves the entry to chance. After a request
 * that met a full line, others are dropped until Pause has run out.
 */
#include "game/service_sim/guests/customer_spawner.hpp"

#include <algorithm>

#include "foundation/scenes/registrator.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/service_sim/guests/customer_queue.hpp"
#include "kernel/random.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

namespace {
constexpr int warmUpCount = 10;
}

CustomerSpawner::CustomerSpawner(Settings settings, Named<std::vector<Object*>, "EntryPoints"> entries,
                                 Named<Object&, "CustomerParent"> parent,
                                 Named<std::string*, "RegistratorGlobalIdentity"> identity,
                                 zeph::AddressableDiPool<Customer>& pool, CustomerAccessor& accessor,
                                 CustomerQueue& queue, SignalBus& bus, Random& random,
                                 universe::InitialLoaderRegistry& loaders)
    : settings_(settings),
      entries_(entries.value.begin(), entries.value.end()),
      parent_(parent.value),
      identity_(identity.value),
      pool_(pool),
      accessor_(accessor),
      queue_(queue),
      bus_(bus),
      random_(random) {
  loaders.Add(*this);
}

Task<> CustomerSpawner::Load(CancelToken token) {
  co_await pool_.CreatePool(accessor_.CustomerAddress(), parent_);
  // Without a pool there is no subscription, and LoadingComplete stays false.
  if (token.isCancelled() || !pool_.PoolReady(accessor_.CustomerAddress())) co_return;
  // Dummies destroy themselves at the start of their visit, which leaves the pool with parties
  // already made.
  for (int i = 0; i < warmUpCount; ++i) SpawnCustomer(*entries_.at(0), Customer::DummyInit::Yes);
  requests_ = bus_.on<CustomerSpawnRequestEvent>([this](const auto& request) { SpawnCustomer(request); });
  bus_.fire(CustomerSpawnerInitializedEvent());
}

void CustomerSpawner::SpawnCustomer(const CustomerSpawnRequestEvent& request) {
  if (!canSpawn_) return;
  // The line is looked at before the spawn, and this request is still served. Its party finds the
  // line full unless a place is freed while it walks.
  if (queue_->IsFull()) Pause().forget();
  Customer& customer = SpawnCustomer(*PlaceFor(request), Customer::DummyInit::No);
  if (request.RegistratorKey.empty()) return;
  auto& registrator = customer.object().add<zeph::Registrator>();
  // The global id is set before the key is.
  if (identity_) registrator.ForceSetGlobalId(*identity_);
  registrator.SetKey(request.RegistratorKey).forget();
}

Customer& CustomerSpawner::SpawnCustomer(const Object& place, Customer::DummyInit dummyInit) {
  Ref<Customer> customer = pool_.Spawn(accessor_.CustomerAddress());
  customer->Regenerate(place.position(), dummyInit);
  return *customer;
}

Ref<Object> CustomerSpawner::PlaceFor(const CustomerSpawnRequestEvent& request) {
  // A position outside the line, such as -1, falls through to the entries.
  if (!settings_.customersCantSpawnOnQueue && request.QueuePosition >= 0 && request.QueuePosition < queue_->Size())
    return queue_->GetQueuePoint(request.QueuePosition);
  int count = int(entries_.size());
  bool isNamed = request.EntryPosition >= 0 && request.EntryPosition < count;
  // Of 5 entries with 2 for the tutorial, 0 to 2 are drawn by chance, while 3 and 4 must be named.
  // If the tutorial claims them all, entry 0 is still drawn.
  int drawable = std::max(count - settings_.tutorialEntryPointCount, 1);
  return entries_.at(std::size_t(isNamed ? request.EntryPosition : random_.between(0, drawable - 1)));
}

Task<> CustomerSpawner::Pause() {
  canSpawn_ = false;
  // At 4 per minute the pause is 15 seconds. The lower bound of 1 prevents a division by zero and
  // limits the pause to a minute.
  co_await seconds(60.0 / std::max(accessor_.CustomerMinimumSpawnPerMin(), 1));
  canSpawn_ = true;
}

}  // namespace ladle::world
