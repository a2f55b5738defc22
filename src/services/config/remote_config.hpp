#pragma once
#include <chrono>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/clock.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// A value of the remote configuration: a text, which can be read as something else. What is no such thing reads as
/// false or 0.
struct ConfigValue {
  enum class Source { None, Default, Remote };

  std::string text{};
  Source source = Source::None;

  bool exists() const { return source != Source::None; }
  /// "1", "true", "t", "yes", "y" and "on", in any letter case.
  bool truth() const;
  std::int64_t integer() const;
  double number() const;
};

/// Switches and texts that the makers can change without a new release. The start fetches and activates them; what is
/// active stays so across runs, until something newer is activated.
///
///   isTipLimited_ = config.value("limit_tip").truth();
class IRemoteConfig {
 public:
  using Values = std::map<std::string, std::string, std::less<>>;
  struct Settings {
    std::chrono::milliseconds fetchTimeout{60'000}, minimumFetchInterval{0};
  };

  virtual ~IRemoteConfig() = default;

  /// The active one, else the default.
  virtual ConfigValue value(std::string_view key) const = 0;
  /// Of all values, in the order of the alphabet.
  virtual std::vector<std::string> keys(std::string_view prefix = {}) const = 0;
  /// Adds to those that are there.
  virtual Task<> setDefaults(Values defaults) = 0;

  // For the start
  virtual Task<> setSettings(Settings settings) = 0;
  /// What was fetched more recently than that may be used again. Throws when it fails.
  virtual Task<> fetch(std::chrono::seconds cacheExpiration) = 0;
  /// Whether that has changed anything.
  virtual Task<bool> activate() = 0;
  virtual std::string lastFetchFailure() const = 0;
  /// When the active values were fetched.
  virtual Utc fetchTime() const = 0;
};

}  // namespace ladle
