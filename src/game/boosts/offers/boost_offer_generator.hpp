#pragma once
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/economy/boosts/boost_data.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

/// Nobody asks for an offer: the world's loops go round their batches, and each batch offers its boosts.
namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
class BoostBatchContextAccessor;
class BoostBatchLoopContextAccessor;
class VIPBoostAccessor;
}  // namespace accessors

inline namespace boosts {

class DeliveryBoostDataProvider;

/// One entry of a batch.
class Boost final {
 public:
  INJECTED(Boost, (std::string type, IBoostRegistrator& registrator, IBoostStarter& starter,
                   BoostContextAccessor& boosts, ProductContextAccessor& products, const VIPBoostAccessor& vipTable,
                   const MenuDeckAccessor& menu, DeliveryBoostDataProvider& deliveries));

  /// None of its kind is under way.
  bool IsFireable() const { return starter_.IsOfferEnded(int(id_)); }
  /// Offers it if the restaurant has a use for it. One that cannot be offered now is skipped, not queued.
  bool TryStartBoost();
  /// Whatever the restaurant is like.
  bool StartBoost();
  /// False while what it has started is neither over nor rejected.
  bool CanBatchContinue() const { return batchCanPass_; }

 private:
  bool IsOfUse() const;

  BoostId id_;
  IBoostStarter& starter_;
  BoostContextAccessor& boosts_;
  ProductContextAccessor& products_;
  const VIPBoostAccessor& vipTable_;
  const MenuDeckAccessor& menu_;
  DeliveryBoostDataProvider& deliveries_;
  float timeout_, duration_;
  int currentBoostID_ = 0;
  bool batchCanPass_ = true;
  Subscription registered_;
};

class BoostBatch final : public Lifetime {
 public:
  INJECTED(BoostBatch,
           (std::string identifier, const BoostBatchContextAccessor& batches, Factory<Boost, std::string> make));

  /// Offers each after a pause, and ends when those that it has started are over.
  Task<> StartBatch(CancelToken token);
  bool HasFirableBoost() const;

 private:
  float timeBetweenBoosts_;
  std::vector<Owned<Boost>> boosts_;
};

class BoostBatchLoop final : public Lifetime {
 public:
  INJECTED(BoostBatchLoop,
           (std::string identifier, const BoostBatchLoopContextAccessor& loops, Factory<BoostBatch, std::string> make));

  /// Until it is cancelled or a batch fails.
  Task<> StartLoopAsync(CancelToken token);

 private:
  /// A loop without pauses does not go round while it has nothing to offer.
  bool SafeFromInfiniteLoop() const;

  float loopStartDelay_, timeBetweenBatches_;
  std::vector<Owned<BoostBatch>> boostBatches_;
};

}  // namespace boosts

inline namespace systems {

/// Runs all loops side by side: once the world has loaded, or when boosts are switched on.
class BoostOfferGeneratorSystem final : public IInitializable,
                                        public IDisposable,
                                        public IBoostGenerator,
                                        public Lifetime {
 public:
  INJECTED(BoostOfferGeneratorSystem, (zeph::IZephLogger & logger, BoostContextAccessor& boosts, IBoostStarter& starter,
                                       const BoostBatchLoopContextAccessor& loops,
                                       Factory<BoostBatchLoop, std::string> make, universe::IWorldManager& world));

  void Initialize() override;
  /// No further offer comes; those under way go on.
  void Dispose() override;
  void StateStarted(int, BoostStateEnum) override {}
  void StateEnded(int, BoostStateEnum) override {}

 private:
  Task<> Prepare();
  void StartBoostGeneration();

  zeph::IZephLogger& logger_;
  BoostContextAccessor& boosts_;
  const BoostBatchLoopContextAccessor& loops_;
  Factory<BoostBatchLoop, std::string> make_;
  universe::IWorldManager& world_;
  std::vector<Owned<BoostBatchLoop>> boostBatchLoops_;
  CancelSource cts_;
  Subscriptions registered_;
};

}  // namespace systems

}  // namespace ladle::world
