#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/online/analytics.hpp"

namespace ladle::zeph::inline analytics {

/// Takes an event in its full form.
using AnalyticsCallback = std::function<void(std::string, WithCurrency, WithWorldId, std::vector<AnalyticsParameter>)>;

/// Makes events of the signals of one world.
class IWorldAnalyticsListener {
 public:
  virtual ~IWorldAnalyticsListener() = default;
  virtual Subscription RegisterToWorldEvents(AnalyticsCallback callback) = 0;
};

/// The same for those of the universe.
class IUniverseAnalyticsListener {
 public:
  virtual ~IUniverseAnalyticsListener() = default;
  virtual Subscription RegisterToUniverseEvents(AnalyticsCallback callback) = 0;
  virtual Task<bool> WaitForWorldOpen() = 0;
};

/// Hands a listener's events to the manager for as long as its container lasts.
class WorldAnalyticsWrapper final : public IInitializable, public IDisposable {
 public:
  INJECTED(WorldAnalyticsWrapper, (IAnalyticsManager & manager, IWorldAnalyticsListener& listener))
      : manager_(manager), listener_(listener) {}
  void Initialize() override;
  void Dispose() override { listening_.end(); }

 private:
  IAnalyticsManager& manager_;
  IWorldAnalyticsListener& listener_;
  Subscription listening_;
};

class UniverseAnalyticsWrapper final : public IInitializable, public IDisposable {
 public:
  INJECTED(UniverseAnalyticsWrapper, (IUniverseAnalyticsListener & listener, IAnalyticsManager& manager))
      : manager_(manager), listener_(listener) {}
  void Initialize() override;
  void Dispose() override { listening_.end(); }

 private:
  IAnalyticsManager& manager_;
  IUniverseAnalyticsListener& listener_;
  Subscription listening_;
};

}  // namespace ladle::zeph::inline analytics
