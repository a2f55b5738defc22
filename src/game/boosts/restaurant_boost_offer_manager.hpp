#pragma once
#include <initializer_list>

#include "kernel/describe.hpp"
#include "kernel/event.hpp"

/// Boosts: for a while something goes better.
namespace ladle::world {

inline namespace boosts {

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

/// More guests come, and waiters are quicker.
struct JukeboxBoostData {};
/// Products are cut faster.
struct CutterBoostData {};

template <class Data>
class IResBoostOfferListener {
 public:
  virtual ~IResBoostOfferListener() = default;
  virtual void StateStarted(BoostStateEnum state, const Data& boostData) = 0;
  virtual void StateEnded(BoostStateEnum, const Data&) {}
};
using IJukeboxBoostOfferListener = IResBoostOfferListener<JukeboxBoostData>;
using ICutterBoostOfferListener = IResBoostOfferListener<CutterBoostData>;

}  // namespace boosts

inline namespace systems {

/// Tells who listens what becomes of each boost.
class RestaurantBoostOfferManager final {
 public:
  using States = std::initializer_list<BoostStateEnum>;

  Subscription RegisterToJukeboxBoost(IJukeboxBoostOfferListener& listener, States states) {
    return jukebox_.Register(listener, states);
  }
  Subscription RegisterToCutterBoost(ICutterBoostOfferListener& listener, States states) {
    return cutter_.Register(listener, states);
  }

  // For who offers and ends them.
  void EnterState(BoostStateEnum state, const JukeboxBoostData& boostData) { jukebox_.Enter(state, boostData); }
  void EnterState(BoostStateEnum state, const CutterBoostData& boostData) { cutter_.Enter(state, boostData); }

 private:
  template <class Data>
  class Boost {
   public:
    Subscription Register(IResBoostOfferListener<Data>& listener, States states) {
      unsigned wanted = 0;
      for (BoostStateEnum state : states) wanted |= 1u << int(state);
      return changed_.add([&listener, wanted](BoostStateEnum state, const Data& data, bool isStart) {
        if (!(wanted & 1u << int(state))) return;
        isStart ? listener.StateStarted(state, data) : listener.StateEnded(state, data);
      });
    }
    void Enter(BoostStateEnum state, const Data& data) {
      changed_(state_, data, false);
      state_ = state;
      changed_(state_, data, true);
    }

   private:
    BoostStateEnum state_ = BoostStateEnum::BoostEnded;
    Event<BoostStateEnum, const Data&, bool> changed_;
  };

  Boost<JukeboxBoostData> jukebox_;
  Boost<CutterBoostData> cutter_;
};

}  // namespace systems

}  // namespace ladle::world
