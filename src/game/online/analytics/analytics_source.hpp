#pragma once
#include <string>
#include <vector>

#include "foundation/analytics/analytics_wrappers.hpp"
#include "kernel/event.hpp"
#include "kernel/signals.hpp"

namespace ladle {

/// What an event says besides its own parameters.
enum class Beside { Nothing, Currency, WorldId, CurrencyAndWorldId };

struct AnalyticsEvent {
  std::string name;
  Beside beside = Beside::Nothing;
  std::vector<zeph::AnalyticsParameter> parameters{};
};

/// Makes analytics events of the signals of one bus, for whoever has registered. Without anybody they are dropped.
class AnalyticsSource final {
 public:
  explicit AnalyticsSource(SignalBus& signals) : signals_(signals) {}

  Subscription Register(zeph::AnalyticsCallback callback) { return sent_.add(std::move(callback)); }
  void Send(const AnalyticsEvent& event);

  /// Sends what `describe` answers for each such signal, until Stop().
  template <class Signal, class Describe>
  void Report(Describe describe) {
    listening_ += signals_.on<Signal>([this, describe](const Signal& signal) { Send(describe(signal)); });
  }
  void Stop() { listening_.clear(); }

 private:
  SignalBus& signals_;
  Event<std::string, zeph::WithCurrency, zeph::WithWorldId, std::vector<zeph::AnalyticsParameter>> sent_;
  Subscriptions listening_;
};

}  // namespace ladle
