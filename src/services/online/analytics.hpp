#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "kernel/text.hpp"

namespace ladle::zeph::inline analytics {

enum class ParameterType { String, Long, Double };

class AnalyticsParameter {
 public:
  AnalyticsParameter(std::string name, std::string value) : name_(std::move(name)), value_(std::move(value)) {}
  AnalyticsParameter(std::string name, std::int64_t value)
      : name_(std::move(name)), value_(toText(value)), type_(ParameterType::Long) {}
  AnalyticsParameter(std::string name, int value) : AnalyticsParameter(std::move(name), std::int64_t(value)) {}
  AnalyticsParameter(std::string name, double value)
      : name_(std::move(name)), value_(toText(value)), type_(ParameterType::Double) {}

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

/// Tells the makers of the game what players do. There is one for the whole game. Until it is initialized, reports
/// wait in their order, with the values of their own moment. foundation/analytics/vocabulary.hpp has the usual words.
class IAnalyticsManager {
 public:
  virtual ~IAnalyticsManager() = default;

  // What later events say
  /// They belong to a new session.
  virtual void ReinitializeAnalyticsManager() = 0;
  virtual void SetWorldIdentifier(std::string worldId) = 0;
  virtual void SetUserLevel(int level) = 0;
  virtual void SetSoftCurrency(std::string balance) = 0;
  virtual void SetHardCurrency(std::string balance) = 0;

  virtual void Initialize() = 0;

  // Events that go out as they are
  virtual void TrackCustomAnalyticsEvent(std::string eventName) = 0;
  virtual void TrackCustomAnalyticsEvent(std::string eventName, AnalyticsParameter parameter) = 0;
  /// The full form. It adds the session, joins "prog_id" and "content" with the world, writes the exponents of "cost"
  /// and "amount" as "E+", and cuts the name to 39 letters.
  virtual void TrackCustomAnalyticsEvent(std::string eventName, WithCurrency withCurrency, WithWorldId withWorldId,
                                         std::vector<AnalyticsParameter> parameters) = 0;

  // Events that the service knows by itself
  virtual void TrackSplashLoaded() = 0;
  virtual void TrackSceneLoaded() = 0;
  virtual void TrackTutorialBegin() = 0;
  virtual void TrackTutorialComplete() = 0;
  virtual void TrackLevelUp(int newLevel) = 0;
  virtual void TrackUIChange(std::string screenName) = 0;
  virtual void TrackSelectContent(std::string contentType, std::string itemName) = 0;
  virtual void TrackEarnVirtualCurrency(std::string currencyName, std::string value) = 0;
  virtual void TrackSpendVirtualCurrency(std::string itemName, std::string currencyName, std::string value) = 0;

  virtual bool IsInitialized() const = 0;
  /// Only kept; nothing depends on it.
  virtual bool IsEnabled() const = 0;
  virtual void SetIsEnabled(bool isEnabled) = 0;
  bool IsInitializedAndEnabled() const { return IsInitialized(); }
};

}  // namespace ladle::zeph::inline analytics
