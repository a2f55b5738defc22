#pragma once
#include <functional>
#include <string>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline analytics {

/// What the service calls the milestones that it counts.
struct AttributionTokens {
  std::string inAppPurchase{};
  std::string upgrades19{}, upgrades33{};  // so many in one world
  std::string introTutorial{};             // is finished
  std::string levelUp{}, worldOpen{};      // each time
  DESCRIBED(AttributionTokens);
};

/// Tells whoever brought the player here what became of him.
class IAttributionManager {
 public:
  virtual ~IAttributionManager() = default;
  virtual const AttributionTokens& Tokens() const = 0;

  /// Once a session; goes on by itself.
  virtual void StartAttribution(std::string userId) = 0;
  virtual void SendAttributionEvent(const std::string& eventToken) = 0;
  /// `currencyToken`: an ISO code. The transaction may be unknown.
  virtual void SendAttributionRevenueEvent(float value, const std::string& currencyToken,
                                           const std::string& transactionId) = 0;
  /// Lets the system ask the player whether he may be tracked.
  virtual void SendATTRequest(std::function<void(int status)> callback) = 0;
};

}  // namespace ladle::zeph::inline analytics
