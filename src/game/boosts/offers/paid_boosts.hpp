#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// The VIP boost has brought its coins, though it lasts until the guests are back at their car.
struct VIPsPaidEvent {};

inline namespace systems {

class OfferOfferedStateDelayerSystem;

/// What a player has still to get of a boost.
struct OwedBoost {
  float seconds = 0;
  std::vector<std::string> subjects;  // the recipes or products that it is about
  int amount = 0;
  DESCRIBED(OwedBoost);
};

/// Keeps each boost that was paid for among the variables of the world's save until all of it has been given. When the
/// player comes back to a world that ended in the middle of one, it goes on: a timed boost for the seconds that were
/// left, any other from its beginning.
class PaidBoostsSystem final : public IInitializable, public IDisposable, public Lifetime {
 public:
  INJECTED(PaidBoostsSystem,
           (IBoostRegistrator & registrator, IBoostStarter& starter, OfferOfferedStateDelayerSystem& offers,
            zeph::IPersistentDataStoreController& store, ITimeline& timeline, universe::IWorldManager& world,
            RecipeContextAccessor& recipes, ProductContextAccessor& products, SignalBus& signals));

  void Initialize() override;
  void Dispose() override;

  /// The offer that stands is accepted, and from now on owed.
  void Paid(BoostId id, const IBoostData& offer);

 private:
  void StateStarted(BoostId id, BoostStateEnum state);
  Task<> NoteDiscount(BoostId id);
  void CountDown(BoostId id);
  void Settle(BoostId id);
  void Write(BoostId id);
  Task<> ResumeAll();
  void Resume(BoostId id, OwedBoost owed);
  void SetDiscount(BoostId id, bool isOn);

  struct Debt {
    OwedBoost owed;
    std::optional<int> timer{};
  };

  IBoostRegistrator& registrator_;
  IBoostStarter& starter_;
  OfferOfferedStateDelayerSystem& offers_;
  zeph::IPersistentDataStoreController& store_;
  ITimeline& timeline_;
  universe::IWorldManager& world_;
  RecipeContextAccessor& recipes_;
  ProductContextAccessor& products_;
  SignalBus& signals_;
  std::map<BoostId, Debt> debts_;
  CancelSource running_;
  Subscriptions listening_;
};

}  // namespace systems

}  // namespace ladle::world
