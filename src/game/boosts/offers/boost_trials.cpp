#include "game/boosts/offers/boost_trials.hpp"

#include "game/boosts/offers/delivery_boost_data_provider.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline boosts {

using enum BoostStateEnum;

class BoostTrials::Acceptor final : public IBoostOfferListener, public IBoostOfferAcceptor {
 public:
  Acceptor(BoostTrials& trials, Trial& trial, float seconds) : trials_(trials), trial_(trial), seconds_(seconds) {}

  void OnStart(const IBoostData&, BoostStateEnum) override {}
  void OnEnd(const IBoostData&, BoostStateEnum state) override {
    if (state == BoostActive) trial_.registered.end();
  }
  Task<> ReadyToContinue(int, BoostStateEnum state) override {
    return trials_.Hold(state == BoostActive ? seconds_ : 0, trial_.over.token());
  }
  bool IsAccepted(int) override { return true; }

 private:
  BoostTrials& trials_;
  Trial& trial_;
  float seconds_;
};

bool BoostTrials::Start(BoostId id, float seconds) {
  if (!starter_.IsOfferEnded(int(id))) return false;
  std::shared_ptr<IBoostData> data = MakeBoostData(id);
  data->BoostDuration = seconds;
  if (auto* delivery = dynamic_cast<DeliveryBoostData*>(data.get())) {
    deliveries_.SetDeliveryVariables();
    delivery->DeliveryAmount = deliveries_.DeliveryAmount();
    delivery->DeliveryId = deliveries_.DeliveryId();
  }
  Trial& trial = trials_[id];
  trial.over = {};
  auto acceptor = std::make_shared<Acceptor>(*this, trial, seconds);
  trial.registered = registrator_.RegisterToOffer(int(id), {BoostOffered, BoostActive}, acceptor, acceptor.get());
  return starter_.RequestOfferStart(int(id), data);
}

Task<> BoostTrials::Hold(float time, CancelToken over) {
  if (time > 0) co_await seconds(time, over).quietly();
}

}  // namespace ladle::world::inline boosts
