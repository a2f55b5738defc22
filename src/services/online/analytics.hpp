#pragma once
#include <cstdint>
#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "kernel/clock.hpp"
#include "kernel/injected.hpp"

namespace ladle::zeph::inline analytics {

enum class ParameterType { String, Long, Double };

class AnalyticsParameter {
 public:
  AnalyticsParameter(std::string name, std::string value) : name_(std::move(name)), value_(std::move(value)) {}
  AnalyticsParameter(std::string name, std::int64_t value)
      : name_(std::move(name)), value_(std::to_string(value)), type_(ParameterType::Long) {}

  const std::string& Name() const { return name_; }
  const std::string& Value() const { return value_; }
  ParameterType Type() const { return type_; }
  bool operator==(const AnalyticsParameter&) const = default;

 private:
  std::string name_, value_;
  ParameterType type_ = ParameterType::String;
};

/// Whether an event also says how much the player owns, and where he plays.
enum class WithCurrency : bool { No, Yes };
enum class WithWorldId : bool { No, Yes };

/// Tells the makers of the game what players do.
class IAnalyticsManager {
 public:
  virtual ~IAnalyticsManager() = default;
  /// Later events belong to a new session.
  virtual void ReinitializeAnalyticsManager() = 0;
  virtual void TrackCustomAnalyticsEvent(std::string eventName, WithCurrency withCurrency, WithWorldId withWorldId,
                                         std::vector<AnalyticsParameter> parameters) = 0;
  /// What later events say of the player's progress.
  virtual void SetUserLevel(int level) = 0;
};

/// Stands in for it: sends nothing, and remembers the latest events.
class LocalAnalytics final : public IAnalyticsManager {
 public:
  struct Event {
    std::string name;
    std::vector<AnalyticsParameter> parameters;
    std::int64_t session;  // when it began, in seconds since 2001
  };

  INJECTED(LocalAnalytics, (const Clock& clock)) : clock_(clock) { ReinitializeAnalyticsManager(); }

  const std::deque<Event>& latest() const { return latest_; }
  int userLevel() const { return userLevel_; }

  void ReinitializeAnalyticsManager() override;
  void TrackCustomAnalyticsEvent(std::string eventName, WithCurrency withCurrency, WithWorldId withWorldId,
                                 std::vector<AnalyticsParameter> parameters) override;
  void SetUserLevel(int level) override { userLevel_ = level; }

 private:
  const Clock& clock_;
  std::int64_t session_ = 0;
  int userLevel_ = 0;
  std::deque<Event> latest_;
};

}  // namespace ladle::zeph::inline analytics
