#pragma once
#include <array>
#include <optional>

#include "game/boosts/offers/boost_listening.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Holds each offer until the player has answered or its time is up. That time stands still in a pause and behind the
/// offer's popup; a negative one never ends. The last answer within a frame counts.
class OfferOfferedStateDelayerSystem final : public IInitializable,
                                             public IDisposable,
                                             public IBoostOfferAcceptor,
                                             public Lifetime {
 public:
  INJECTED(OfferOfferedStateDelayerSystem, (ITimeline & timeline, IBoostRegistrator& registrator))
      : timeline_(timeline), registrator_(registrator) {}

  void Initialize() override;
  void Dispose() override { registered_.clear(); }

  void AcceptBoost(BoostId id) { Answer(id, true); }
  void RejectClicked(BoostId id) { Answer(id, false); }
  /// It is offered, and neither answered nor timed out.
  bool IsStanding(BoostId id) const { return offers_[int(id)].isStanding; }
  /// Seconds until it times out, if it will. Behind a screen that stops that time they are too few.
  std::optional<float> TimeLeft(BoostId id) const;

  Task<> ReadyToContinue(int id, BoostStateEnum state) override;
  bool IsAccepted(int id) override { return offers_[id].isAccepted; }

 private:
  struct Offer {
    bool isStanding = false, isAccepted = false;
    std::optional<int> timeOut;
  };
  void Begin(BoostId id, const IBoostData& data);
  void Answer(BoostId id, bool isAccepted);

  ITimeline& timeline_;
  IBoostRegistrator& registrator_;
  std::array<Offer, BoostCount> offers_;
  Subscriptions registered_;
};

/// Keeps boosts that last for a time active, also behind screens. The others last until their work is done.
class OfferActiveStateDelayerSystem final : public IInitializable,
                                            public IDisposable,
                                            public IBoostOfferDelayer,
                                            public Lifetime {
 public:
  static constexpr std::array timedBoosts{BoostId::CookBoost, BoostId::CutterBoost, BoostId::JukeboxBoost,
                                          BoostId::GourmetBoost, BoostId::ProductSaleBoost};

  INJECTED(OfferActiveStateDelayerSystem, (ITimeline & timeline, IBoostRegistrator& registrator))
      : timeline_(timeline), registrator_(registrator) {}

  void Initialize() override;
  void Dispose() override { registered_.clear(); }

  /// Before its time.
  void End(BoostId id);
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;

 private:
  ITimeline& timeline_;
  IBoostRegistrator& registrator_;
  std::array<std::optional<int>, BoostCount> timers_;
  Subscriptions registered_;
};

}  // namespace ladle::world::inline systems
