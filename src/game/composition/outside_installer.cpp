#include "game/composition/outside_installer.hpp"

#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "foundation/analytics/analytics_installer.hpp"
#include "foundation/assets/cloud_storage_bundle_hosting.hpp"
#include "foundation/feedback/feedback_manager.hpp"
#include "foundation/region/region_provider.hpp"
#include "game/online/push/push_initializer.hpp"
#include "services/accounts/local_auth_service.hpp"
#include "services/advertising/local_ad_service.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/analytics/local_attribution.hpp"
#include "services/cloud/cloud_dependencies.hpp"
#include "services/config/local_remote_config.hpp"
#include "services/documents/document_store.hpp"
#include "services/push/local_push_service.hpp"
#include "services/social/local_logins.hpp"
#include "services/store/local_store.hpp"
#include "services/store/store_review.hpp"
#include "services/web/geolocation.hpp"
#include "services/web/known_hosts.hpp"

namespace ladle {

FIELDS(OutsideSettings, geolocation, storePage, supportMail, pictureHosts, pushAppId, buckets, cloud)

OutsideInstaller::OutsideInstaller(Content& content, Device& device, std::string bundles, std::string accounts)
    : content_(content), device_(device), bundles_(std::move(bundles)), accounts_(std::move(accounts)) {}

void OutsideInstaller::Install(Container& container) {
  using namespace zeph;
  OutsideSettings settings;
  // Without the file, the settings keep the defaults of OutsideSettings.
  if (auto written = content_.get<OutsideSettings>("outside.json")) settings = *written;
  device_.setStorePage(settings.storePage);

  // The folder on the device comes first and is there even with no bundles folder. Later lines
  // count on that when they take the front of the list.
  std::vector cloud{std::filesystem::path(device_.dataFolder()) / "cloud"};
  if (!bundles_.empty()) cloud.emplace_back(bundles_);
  // Account register and documents both lie below this folder, so they move together when another
  // one is given.
  const std::filesystem::path accounts = accounts_.empty() ? cloud.front() : std::filesystem::path(accounts_);

  container.bind<CloudStorage>()
      .from([this, cloud, settings](Container&) {
        auto storage = makeOwned<CloudStorage>(cloud, device_);
        storage->line() = settings.cloud;
        // The eu bucket is the first origin; BucketRegionProvider below receives the whole set.
        storage->setOrigin(settings.buckets.eu);
        return storage;
      })
      .as<CloudStorage, Downloads>();
  if (!bundles_.empty()) container.bind<CloudStorageBundleHosting>();
  container.bind<LocalAnalytics>()
      .given(device_.dataFolder() + "/analytics.jsonl")
      .as<AnalyticsService, LocalAnalytics>();
  container.install<ZephAnalyticsInstaller>();
  container.bind<LocalAttribution>()
      .given(device_.dataFolder() + "/attribution.jsonl")
      .as<AttributionService, MessagingService, LocalAttribution>();
  container.bind<LocalAdService>().as<AdService, LocalAdService>();
  auto prices = content_.get<PriceList>("store.json");
  // The two files named store.json differ: the prices come from the content, and the path given
  // here lies in the cloud folder. Without a price list the store gets an empty one.
  container.bind<LocalStore>()
      .given(prices ? *prices : PriceList(), cloud.front() / "store.json")
      .as<Store, LocalStore>();
  container.bind<LocalStoreReview>().as<StoreReview, LocalStoreReview>();
  container.bind<LocalCloudDependencies>().as<CloudDependencies, LocalCloudDependencies>();
  container.bind<AccountRegister>().given(accounts / "accounts.json");
  container.bind<LocalAuthService>().as<AuthService, LocalAuthService>();
  container.bind<AccountChooser>();
  container.bind<LocalSocialLogin>().as<SocialLogin>();
  container.bind<LocalDeviceLogin>().as<DeviceLogin>();
  container.bind<LocalPushService>().given(device_.dataFolder() + "/push.jsonl").as<PushService, LocalPushService>();
  container.install<ZephPushInstaller>(settings.pushAppId);
  container.bind<DocumentStore>().from([this, accounts](Container& from) {
    auto documents = makeOwned<DocumentStore>(accounts / "documents", device_);
    // Asked through a function and not once, so that a deletion after the store was made counts
    // too. Getting AuthService here also means that it exists before the documents are handed out.
    documents->refuseWhile([&auth = from.get<AuthService>()] { return auth.isUserDeleted(); });
    return documents;
  });
  // Both choices answer for Geolocation, but LocalGeolocation can be asked for by name only in the
  // first, so general code should want the abstract type.
  if (settings.geolocation.empty())
    container.bind<LocalGeolocation>().as<Geolocation, LocalGeolocation>();
  else
    container.bind<WebGeolocation>().given(settings.geolocation).as<Geolocation>();
  container.bind<KnownHosts>().given(settings.pictureHosts);
  container.bind<ZephRegionProvider>();
  container.bind<BucketRegionProvider>().given(settings.buckets);
  // Searches the same list of folders as CloudStorage, so a bundles folder given to the installer
  // serves both.
  container.bind<LocalRemoteConfig>().given(cloud).andInterfaces();
  container.install<ZephFeedbackInstaller>(settings.supportMail);
}

}  // namespace ladle
