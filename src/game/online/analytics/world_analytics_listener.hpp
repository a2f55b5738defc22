#pragma once
#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/online/analytics/analytics_source.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "kernel/forward.hpp"
#include "services/forward.hpp"

namespace ladle::world {

inline namespace accessors {
class AnalyticsAccessor;
}

/// Makes analytics events of a world's signals (world_reports.hpp), of its levels and of the game's pauses. That of a
/// session's first world also tells how long the start took, and is the one who notices a player's very first session.
class RestaurantWorldAnalyticsListener final : public Lifetime,
                                               public zeph::IWorldAnalyticsListener,
                                               public IDisposable {
 public:
  INJECTED(RestaurantWorldAnalyticsListener,
           (SignalBus & signals, AnalyticsAccessor& analytics, zeph::IApplicationEventListener& application,
            zeph::IAttributionManager& attribution, const SessionInfo& session, zeph::IAdManager& ads,
            zeph::IUniverseAnalyticsListener& universeListener, const universe::IUniverseManager& universe,
            AnalyticsService& service, const Preferences& preferences, const Clock& clock));

  Subscription RegisterToWorldEvents(zeph::AnalyticsCallback callback) override;
  void Dispose() override;

 private:
  Task<> ReportOpening();
  void BeginFirstSession();
  void SendOpenTime(std::string name);
  void SetInitialVersion(const std::string& version);

  SignalBus& signals_;
  AnalyticsAccessor& analytics_;
  const SessionInfo& session_;
  zeph::IAdManager& ads_;
  zeph::IUniverseAnalyticsListener& universeListener_;
  AnalyticsService& service_;
  const Preferences& preferences_;
  const Clock& clock_;
  const bool createdBefore_;  // another world of this session had one
  AnalyticsSource source_;
  Subscription pausing_;
};

}  // namespace ladle::world
