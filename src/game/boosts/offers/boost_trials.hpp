#pragma once
#include <map>

#include "game/boosts/boost_data.hpp"
#include "kernel/injected.hpp"

namespace ladle::world::inline boosts {

class DeliveryBoostDataProvider;

/// For developers and tests: has a boost offered, accepts it for nothing, and keeps it active.
class BoostTrials final : public Lifetime {
 public:
  INJECTED(BoostTrials,
           (IBoostRegistrator & registrator, IBoostStarter& starter, DeliveryBoostDataProvider& deliveries))
      : registrator_(registrator), starter_(starter), deliveries_(deliveries) {}

  /// False while that boost is under way. It stays active for so many seconds, and as long as others hold it.
  bool Start(BoostId id, float seconds = 3600);
  /// Before its time.
  void End(BoostId id) { trials_[id].over.cancel(); }

 private:
  class Acceptor;
  struct Trial {
    Subscription registered;
    CancelSource over;
  };
  Task<> Hold(float time, CancelToken over);

  IBoostRegistrator& registrator_;
  IBoostStarter& starter_;
  DeliveryBoostDataProvider& deliveries_;
  std::map<BoostId, Trial> trials_;
};

}  // namespace ladle::world::inline boosts
