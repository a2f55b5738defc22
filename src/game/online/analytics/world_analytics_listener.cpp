/*
 * Turns one world's signals, and pauses of the application, into analytics events, and reports how
 * long opening took. Registering a callback starts the report of the opening, which waits for the
 * session's first world. That report then tells a very first start from a later one and sends the
 * matching time.
 */
#include "game/online/analytics/world_analytics_listener.hpp"

#include "engine/device/preferences.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "game/data/session_info.hpp"
#include "game/online/analytics/world_reports.hpp"
#include "game/online/analytics_accessor.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/clock.hpp"
#include "kernel/text.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/online/advertisements.hpp"
#include "services/online/attribution.hpp"

namespace ladle::world {

namespace Key = zeph::ParameterKey;

// createdBefore_ keeps the ads' answer as it was at construction, since ReportOpening uses it only
// after a wait, when the answer may have changed.
RestaurantWorldAnalyticsListener::RestaurantWorldAnalyticsListener(
    SignalBus& signals, AnalyticsAccessor& analytics, zeph::IApplicationEventListener& application,
    zeph::IAttributionManager& attribution, const SessionInfo& session, zeph::IAdManager& ads,
    zeph::IUniverseAnalyticsListener& universeListener, const universe::IUniverseManager& universe,
    AnalyticsService& service, const Preferences& preferences, const Clock& clock)
    : signals_(signals),
      analytics_(analytics),
      session_(session),
      ads_(ads),
      universeListener_(universeListener),
      service_(service),
      preferences_(preferences),
      clock_(clock),
      createdBefore_(ads.IsOpenedBefore()),
      source_(signals) {
  // The pause does not come over the signal bus, so its subscription is kept apart and Dispose has
  // to end it as well.
  pausing_ = application.RegisterToApplicationPause([this, &universe](bool isPaused) {
    source_.Send({isPaused ? "Progression_Session_Pause" : "Progression_Session_Resume",
                  Beside::Nothing,
                  {{Key::WorldID, universe.WithWorldCount(universe.GetActiveWorld().worldIdentifier)}}});
  });
  source_.Report<LevelUpEvent>([&attribution](auto& levelUp) -> AnalyticsEvent {
    attribution.SendAttributionEvent(attribution.Tokens().levelUp);
    return {"Progression_Level_Up", Beside::Nothing, {{Key::ProgressionID, levelUp.CurrentLevel}}};
  });
  ReportWorldSignals(source_);
}

Subscription RestaurantWorldAnalyticsListener::RegisterToWorldEvents(zeph::AnalyticsCallback callback) {
  // Registered before the opening is reported, since that may go on without waiting and an event
  // without a listener is dropped.
  Subscription registered = source_.Register(std::move(callback));
  ReportOpening().forget();
  return registered;
}

void RestaurantWorldAnalyticsListener::Dispose() {
  source_.Stop();
  pausing_.end();
}

Task<> RestaurantWorldAnalyticsListener::ReportOpening() {
  // Three ways on: a later world sends nothing, the first start of the app runs BeginFirstSession,
  // and a later start sends its time only if createdBefore_ is false.
  if (!co_await universeListener_.WaitForWorldOpen()) co_return;
  if (!analytics_.AppOpenedBefore())
    BeginFirstSession();
  else if (!createdBefore_)
    SendOpenTime("Player_OpenTime_Rest");
}

void RestaurantWorldAnalyticsListener::BeginFirstSession() {
  ads_.FirstSession();
  analytics_.FirstSession();
  SendOpenTime("Player_OpenTime_First");
  SetInitialVersion(session_.DeterminedVersion());
  analytics_.AppOpened();
  source_.Send({"First_Login", Beside::Nothing, {{Key::Content, "null"}}});
}

void RestaurantWorldAnalyticsListener::SendOpenTime(std::string name) {
  const std::optional<Utc> start = parseDate(preferences_.text("AppStartTime"));
  // A start time that is absent or unreadable sends no event rather than a wrong length.
  if (!start) return;
  // In seconds with fractions: a start 1500 ms ago gives 1.5.
  const std::chrono::duration<double> openTime = clock_.utc() - *start;
  source_.Send({std::move(name), Beside::Nothing, {{Key::Time, openTime.count()}}});
}

void RestaurantWorldAnalyticsListener::SetInitialVersion(const std::string& version) {
  service_.setUserProperty("zephInitialVersion", version);
  signals_.fire(universe::InitialVersionSet{version});
  // Joins the first two pieces without the dot, the second cut to 6 characters: 1.24.3 gives 124.
  // A version without a dot sets no such property.
  if (auto pieces = split(version, '.'); pieces.size() >= 2)
    service_.setUserProperty("zephInitialVersionUnique", std::string(pieces[0]).append(pieces[1].substr(0, 6)));
}

}  // namespace ladle::world
