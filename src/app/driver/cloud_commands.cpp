// How good the way to the cloud is.
#include "app/driver/service_line.hpp"
#include "services/advertising/local_ad_service.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/analytics/local_attribution.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/documents/document_store.hpp"

namespace ladle {
namespace {

const Commands commands{
    {"cloud", "[{\"bytesPerSecond\": 1000, ...}]", setLine<CloudStorage>},
    {"analytics", "[{\"isSilent\": true, ...}]", setLine<LocalAnalytics>},
    {"ads", "[{\"hasNone\": true, ...}]", setLine<LocalAdService>},
    {"attribution", "[{\"failure\": \"down\", ...}]", setLine<LocalAttribution>},
    {"documents", "[{\"delay\": 3, ...}]", setLine<DocumentStore>},
};

}  // namespace
}  // namespace ladle
