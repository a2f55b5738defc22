/*
 * Turns signals that concern the whole universe into analytics events, through an AnalyticsSource
 * that hands them to whoever has registered. The constructor sets up the reports, so signals are
 * heard from then on, though events sent before anyone registers are dropped. It also tracks
 * whether the session's first world has opened, which the world's listener waits for before it
 * reports an opening.
 */
#include "game/online/analytics/universe_analytics_listener.hpp"

#include "foundation/advertising/ad_events.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "game/data/session_info.hpp"
#include "game/localisation/download_ui.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/waits.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/online/attribution.hpp"

namespace ladle::universe {

namespace Key = zeph::ParameterKey;

RestaurantUniverseAnalyticsListener::RestaurantUniverseAnalyticsListener(SignalBus& signals,
                                                                         zeph::IAttributionManager& attribution,
                                                                         const SessionInfo& session,
                                                                         const IUniverseManager& universe,
                                                                         AnalyticsService& service)
    : attribution_(attribution), universe_(universe), source_(signals) {
  // The version is set first, so that it precedes the events sent from here.
  service.setUserProperty("zephVersionFlag", session.DeterminedVersion());
  ReportWorlds();
  ReportAdvertisements();
  ReportPlayer();
}

Subscription RestaurantUniverseAnalyticsListener::RegisterToUniverseEvents(zeph::AnalyticsCallback callback) {
  return source_.Register(std::move(callback));
}

Task<bool> RestaurantUniverseAnalyticsListener::WaitForWorldOpen() {
  // Answers at once when there is nothing to wait for. The flag falls only after a wait, so
  // callers who wait together all get true, and one who asks afterwards gets false.
  if (!firstWorldForSession_ || worldOpened_) co_return firstWorldForSession_;
  co_await when([this] { return worldOpened_; });
  firstWorldForSession_ = false;
  co_return true;
}

void RestaurantUniverseAnalyticsListener::ReportWorlds() {
  source_.Report<WorldSessionLoadedEvent>([this](auto& loaded) {
    // Releases those who wait in WaitForWorldOpen. This and the attribution event happen for each
    // loaded world, even with nobody registered.
    worldOpened_ = true;
    attribution_.SendAttributionEvent(attribution_.Tokens().worldOpen);
    return WorldEvent("Progression_World_Open", loaded.Identifier.worldIdentifier);
  });
  // One switch makes two events: this one names the world that is left, the next the world that is
  // entered.
  source_.Report<WorldSwitchRequested>(
      [this](auto& change) { return WorldEvent("Progression_World_Close", change.ClosedWorldIdentifier); });
  source_.Report<WorldSwitchRequested>(
      [this](auto& change) { return WorldEvent("Progression_World_Change", change.WorldIdentifier); });
  // The return type is written out because a lambda cannot deduce one from a braced list.
  source_.Report<PacksBundleDownloadEvent>([](auto& download) -> AnalyticsEvent {
    return {"Player_Asset_Download",
            Beside::WorldId,
            {{Key::Result, download.Result},
             {Key::Time, double(download.DownloadTime)},
             {Key::Name, download.AssetName},
             {Key::WorldID, download.WorldIdentifier}}};
  });
}

AnalyticsEvent RestaurantUniverseAnalyticsListener::WorldEvent(std::string name, const std::string& world) const {
  // Opening, closing and changing share this shape, and the identifier goes through WithWorldCount
  // first.
  return {std::move(name), Beside::Nothing, {{Key::WorldID, universe_.WithWorldCount(world)}}};
}

void RestaurantUniverseAnalyticsListener::ReportAdvertisements() {
  source_.Report<zeph::AdStartEvent>([](auto& start) -> AnalyticsEvent {
    return {start.EventName, Beside::Nothing, {{Key::AdUnitId, start.ADUnitId}}};
  });
  source_.Report<zeph::AdAnalyticsEvent>([](auto& ad) {
    AnalyticsEvent event{
        ad.EventName, Beside::Nothing, {{Key::ProgressionID, ad.ProgressionId}, {Key::AdUnitId, ad.ADUnitId}}};
    // An ad without a network's name sends two parameters; with one it sends four, as the value
    // goes along with the network.
    if (!ad.NetworkName.empty()) {
      event.parameters.emplace_back(Key::NetworkName, ad.NetworkName);
      event.parameters.emplace_back(Key::Value, ad.Value);
    }
    return event;
  });
}

void RestaurantUniverseAnalyticsListener::ReportPlayer() {
  source_.Report<SessionStartedEvent>([](auto& start) -> AnalyticsEvent {
    return {start.EventName, Beside::Currency, {{Key::LoginType, start.LoginType}}};
  });
  // Not a world's to report: the language of a first start arrives before there is one.
  source_.Report<LanguageDownloadAnalyticsEvent>([](auto& download) -> AnalyticsEvent {
    return {"Player_Language_Download",
            Beside::CurrencyAndWorldId,
            {{Key::Threshold, download.State}, {Key::Content, download.Lang}}};
  });
  source_.Report<UserReviewSentEvent>([](auto& review) -> AnalyticsEvent {
    // The rating goes out as the amount and the written text as the value.
    return {review.EventName, Beside::Nothing, {{Key::Amount, review.Rating}, {Key::Value, review.Review}}};
  });
  source_.Report<UserTriedToOpenDebugCanvas>([](auto& attempt) -> AnalyticsEvent {
    return {attempt.EventName, Beside::Nothing, {{Key::Value, attempt.Successful ? "Opened" : "NotOpened"}}};
  });
}

}  // namespace ladle::universe
