/*
 * Binds the advertising and attribution services into the universe's container, with settings read
 * from content. The settings are read first because the bindings take them as arguments, and the
 * session decides which of two attribution settings is used.
 */
#include "game/online/advertising/ad_installer.hpp"

#include "engine/content/content.hpp"
#include "foundation/advertising/ad_events.hpp"
#include "foundation/advertising/ad_manager.hpp"
#include "foundation/advertising/ad_reporter.hpp"
#include "foundation/advertising/max_ad_mediation_adapter.hpp"
#include "foundation/analytics/attribution_manager.hpp"
#include "game/data/session_info.hpp"
#include "game/online/advertising/restaurant_ad_data_getter.hpp"
#include "kernel/signals.hpp"

namespace ladle::universe {
namespace {

struct AdvertisingSettings {
  zeph::AdManagerSettings adManagerSettings;
  zeph::AttributionSettings releaseAttributionSettings, testAttributionSettings;
  zeph::AttributionTokens attributionTokens;
  DESCRIBED(AdvertisingSettings);
};
FIELDS(AdvertisingSettings, adManagerSettings, releaseAttributionSettings, testAttributionSettings, attributionTokens)

}  // namespace

void AdInstaller::Install(Container& container) {
  using namespace zeph;
  AdvertisingSettings settings;
  // Without this content the settings keep their default values, and the bindings are made all the
  // same.
  if (auto written = container.get<Content>().get<AdvertisingSettings>("advertising.json")) settings = *written;
  // A development build takes the test attribution settings; the tokens and the ad manager's
  // settings are the same for both kinds of build.
  const bool isTest = container.get<const SessionInfo>().IsDevelopmentBuild();

  container.signals().declare<AdStartEvent, AdAnalyticsEvent, InterstitialAdLoadedEvent>(Audience::Optional);
  container.bind<RestaurantAdDataGetter>().andInterfaces().atStart();
  container.bind<AdReporter>();
  container.bind<MaxAdMediationAdapter>().given(settings.adManagerSettings).andInterfaces();
  container.bind<AdManager>().asInterfaces().atStart();
  container.bind<AttributionManager>()
      .given(isTest ? settings.testAttributionSettings : settings.releaseAttributionSettings,
             settings.attributionTokens)
      .asInterfaces()
      .atStart();
}

}  // namespace ladle::universe
