#pragma once
#include <initializer_list>
#include <memory>
#include <stdexcept>

#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

/// Boosts: for a while something goes better. Each is offered and runs in the same states, and all that happens in them
/// is done by those who have registered.
namespace ladle::world::inline boosts {

/// What becomes of a boost, in this order; an offer is accepted or rejected.
enum class BoostStateEnum {
  BoostEnded,
  BoostLoading,
  BoostWaitingForCondition,
  BoostPreparingToOffer,
  BoostOffered,
  BoostOfferAccepting,
  BoostActive,
  BoostDeactivating,
  BoostOfferRejecting
};
ENUM(BoostStateEnum, BoostEnded, BoostLoading, BoostWaitingForCondition, BoostPreparingToOffer, BoostOffered,
     BoostOfferAccepting, BoostActive, BoostDeactivating, BoostOfferRejecting)

using BoostStates = std::initializer_list<BoostStateEnum>;

/// Goes with one offer through all its states.
struct IBoostData {
  virtual ~IBoostData() = default;
  float OfferTimeoutTime = 0, BoostDuration = 0;  // seconds
  int BoostAnalyticsID = 0;                       // how many of its kind came before it
  int BoostTotalCount = 0;                        // and of all kinds
  bool IsAccepted = false;                        // before it is offered, so the player is not asked
};

class IBoostOfferListener {
 public:
  virtual ~IBoostOfferListener() = default;
  virtual void OnStart(const IBoostData& boostData, BoostStateEnum startedState) = 0;
  virtual void OnEnd(const IBoostData& boostData, BoostStateEnum endedState) = 0;
};

/// A listener that is this too holds the states for which it has registered.
class IBoostOfferDelayer {
 public:
  virtual ~IBoostOfferDelayer() = default;
  /// When it fails or is cancelled, the boost stays in the state for as long as the world lasts.
  virtual Task<> ReadyToContinue(int id, BoostStateEnum state) = 0;
};

/// Is asked at the end of `BoostOffered`. One yes is enough.
class IBoostOfferAcceptor : public IBoostOfferDelayer {
 public:
  virtual bool IsAccepted(int id) = 0;
};

/// The data is there until the boost has ended.
template <class Data>
class IResBoostOfferListener {
 public:
  virtual ~IResBoostOfferListener() = default;
  virtual void StateStarted(BoostStateEnum state, const Data& boostData) = 0;
  virtual void StateEnded(BoostStateEnum, const Data&) {}
};

/// Hears of a state's start before the listeners, and of its end after them.
class IBoostGenerator {
 public:
  virtual ~IBoostGenerator() = default;
  virtual void StateStarted(int boostId, BoostStateEnum state) = 0;
  virtual void StateEnded(int boostId, BoostStateEnum state) = 0;
};

class IBoostRegistrator {
 public:
  virtual ~IBoostRegistrator() = default;
  virtual void RegisterBoostId(int id) = 0;
  /// The delayer may be absent. Who comes during a state is told its end only.
  virtual Subscription RegisterToOffer(int id, BoostStates states, std::shared_ptr<IBoostOfferListener> listener,
                                       IBoostOfferDelayer* delayer) = 0;
};

/// All throw std::out_of_range for an id that was never registered.
class IBoostStarter {
 public:
  virtual ~IBoostStarter() = default;
  /// Runs up to the first state that is held. False while an offer of this id is under way.
  virtual bool RequestOfferStart(int id, std::shared_ptr<const IBoostData> boostData) = 0;
  /// Ends the state that is held without waiting, and goes on from the given one.
  virtual void ForceChangeOfferState(int id, std::shared_ptr<const IBoostData> boostData, BoostStateEnum state) = 0;
  virtual bool IsOfferEnded(int id) const = 0;
  /// There is one for all ids, until its subscription ends.
  virtual Subscription SetBoostGenerator(IBoostGenerator& boostGenerator) = 0;
};

class BoostException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace ladle::world::inline boosts
