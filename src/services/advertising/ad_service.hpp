#pragma once
#include <string>

#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle {

enum class AdKind { Rewarded, Interstitial };

/// One advertisement, and what showing it brings.
struct AdDetails {
  std::string unit, format, network, placement;
  double revenue = 0;  // dollars
  std::string revenuePrecision;
};

struct AdError {
  enum class Code { NoFill, NetworkError, NotReady, DisplayFailed };
  friend ENUM(Code, NoFill, NetworkError, NotReady, DisplayFailed);
  Code code;
  std::string message;

  std::string name() const { return std::string(enumName(code)); }
};

struct AdReward {
  std::string label;
  int amount = 0;
};

/// Whoever finds advertisements for the game and shows them over it. He answers by events, on the main thread and never
/// within the call. An advertisement is loaded for a unit, the game's name for a place to show it, and shown once.
class AdService {
 public:
  struct Events {
    Event<const AdDetails&> loaded, displayed, clicked, revenuePaid, hidden;
    Event<const std::string& /*unit*/, const AdError&> loadFailed;
    Event<const AdError&, const AdDetails&> displayFailed;
    Event<const AdReward&> rewardReceived;
  };

  virtual ~AdService() = default;

  /// Each call is answered by initialized().
  virtual void initialize(std::string key, std::string userId) = 0;
  virtual Event<>& initialized() = 0;
  virtual void setHasUserConsent(bool hasConsent) = 0;

  virtual void load(AdKind kind, std::string unit) = 0;
  virtual bool isReady(AdKind kind, const std::string& unit) const = 0;
  virtual void show(AdKind kind, std::string unit) = 0;
  virtual Events& events(AdKind kind) = 0;
};

}  // namespace ladle
