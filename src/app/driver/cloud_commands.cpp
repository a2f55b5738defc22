// How good the way to the cloud is.
#include "app/driver/service_line.hpp"
#include "services/advertising/local_ad_service.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/analytics/local_attribution.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/documents/document_store.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

/// Lays a document into the cloud, as its makers would: an A/B test, for example.
void setDocument(Driver& driver, Words& words, JsonNode&) {
  std::string collection = words.next("COLLECTION"), id = words.next("ID");
  auto& store = driver.host().container().get<DocumentStore>();
  if (store.line().isSilent) throw Command::Failure("the line to the documents is silent");
  Task<> writing = store.set(collection, id, JsonNode::parse(words.rest()));
  while (!writing.isDone()) driver.host().loop().frame();
}

const Commands commands{
    {"document", "COLLECTION ID {\"field\": 1, ...}", setDocument},
    {"cloud", "[{\"bytesPerSecond\": 1000, ...}]", setLine<CloudStorage>},
    {"analytics", "[{\"isSilent\": true, ...}]", setLine<LocalAnalytics>},
    {"ads", "[{\"hasNone\": true, ...}]", setLine<LocalAdService>},
    {"store", "[{\"refuses\": true, ...}]", setLine<LocalStore>},
    {"attribution", "[{\"failure\": \"down\", ...}]", setLine<LocalAttribution>},
    {"documents", "[{\"delay\": 3, ...}]", setLine<DocumentStore>},
};

}  // namespace
}  // namespace ladle
