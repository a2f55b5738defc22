#pragma once
#include "game/data/forward.hpp"
#include "game/online/analytics/analytics_source.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

/// Makes analytics events of what all worlds share: their coming and going, advertisements, downloads, ratings.
class RestaurantUniverseAnalyticsListener final : public Lifetime,
                                                  public zeph::IUniverseAnalyticsListener,
                                                  public IDisposable {
 public:
  INJECTED(RestaurantUniverseAnalyticsListener,
           (SignalBus & signals, zeph::IAttributionManager& attribution, const SessionInfo& session,
            const IUniverseManager& universe, AnalyticsService& service));

  Subscription RegisterToUniverseEvents(zeph::AnalyticsCallback callback) override;
  /// True for whoever asks before the session's first world has opened, once it has; false for later worlds.
  Task<bool> WaitForWorldOpen() override;
  void Dispose() override { source_.Stop(); }

 private:
  void ReportWorlds();
  void ReportAdvertisements();
  void ReportPlayer();
  AnalyticsEvent WorldEvent(std::string name, const std::string& world) const;

  zeph::IAttributionManager& attribution_;
  const IUniverseManager& universe_;
  AnalyticsSource source_;
  bool firstWorldForSession_ = true, worldOpened_ = false;
};

}  // namespace ladle::universe
