#pragma once
#include <map>

#include "foundation/forward.hpp"
#include "game/economy/boosts/boost_offer.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline boosts {

/// Takes each boost from state to state: tells the listeners, waits for all delayers, tells the listeners again.
/// A listener that throws at a state's start keeps the later ones from hearing of it; any other failure stops that
/// boost.
class BoostOfferManager final : public IBoostRegistrator, public IBoostStarter, public IDisposable, public Lifetime {
 public:
  INJECTED(BoostOfferManager, (zeph::IZephLogger & logger)) : logger_(logger) {}

  void RegisterBoostId(int id) override { holders_.try_emplace(id); }
  Subscription RegisterToOffer(int id, BoostStates states, std::shared_ptr<IBoostOfferListener> listener,
                               IBoostOfferDelayer* delayer) override;

  bool RequestOfferStart(int id, std::shared_ptr<const IBoostData> boostData) override;
  void ForceChangeOfferState(int id, std::shared_ptr<const IBoostData> boostData, BoostStateEnum state) override;
  bool IsOfferEnded(int id) const override { return holders_.at(id).state == BoostStateEnum::BoostEnded; }
  Subscription SetBoostGenerator(IBoostGenerator& boostGenerator) override;

  /// States that are held end without a word.
  void Dispose() override;

 private:
  using Visit = std::function<void(IBoostOfferListener&, IBoostOfferDelayer*)>;
  struct BoostHolder {
    /// Up to the first that throws; its failure is thrown on.
    void ForRegistered(BoostStateEnum in, const Visit& visit) const;
    void TellEnd(BoostStateEnum ended, const IBoostData& boostData) const;

    BoostStateEnum state = BoostStateEnum::BoostEnded;
    std::shared_ptr<const IBoostData> data;
    Event<BoostStateEnum, const Visit&> registered;
    CancelSource chain;
  };

  Task<> RunChain(int id, std::shared_ptr<const IBoostData> data, BoostStateEnum state, CancelToken token);
  /// Whether it was accepted.
  Task<bool> RunState(int id, std::shared_ptr<const IBoostData> data, BoostStateEnum state, CancelToken token);

  zeph::IZephLogger& logger_;
  std::map<int, BoostHolder> holders_;
  Event<int, BoostStateEnum, bool> generator_;  // true at a start
};

}  // namespace ladle::world::inline boosts
