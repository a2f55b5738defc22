#pragma once
#include <filesystem>
#include <optional>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/json.hpp"
#include "services/config/remote_config.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// Stands in for the service. What it publishes is the object in "remote-config.json" of the cloud's folders, the first
/// one's over the others'; a member that is no text counts as its JSON. Every fetch reads them anew, so that a change
/// can be tried at the very next start.
class LocalRemoteConfig final : public Lifetime, public IRemoteConfig {
 public:
  static constexpr const char* fileName = "remote-config.json";

  INJECTED(LocalRemoteConfig, (std::vector<std::filesystem::path> folders, Preferences& preferences,
                               const Device& device, const Clock& clock));

  ServiceLine& line() { return line_; }
  /// Writes it into the first folder's file; null takes it out. The game has it after its next start.
  void publish(std::string_view key, JsonNode value);
  /// Throws for a file that is no JSON.
  Values published() const;

  ConfigValue value(std::string_view key) const override;
  std::vector<std::string> keys(std::string_view prefix = {}) const override;
  Task<> setDefaults(Values defaults) override;
  Task<> setSettings(Settings settings) override;
  Task<> fetch(std::chrono::seconds cacheExpiration) override;
  Task<bool> activate() override;
  std::string lastFetchFailure() const override { return lastFailure_; }
  Utc fetchTime() const override { return activeFetchedAt_; }

 private:
  std::vector<std::filesystem::path> folders_;
  Preferences& preferences_;
  const Device& device_;
  const Clock& clock_;
  ServiceLine line_;

  Values defaults_, active_;
  std::optional<Values> fetched_;
  Utc fetchedAt_{}, activeFetchedAt_{};
  std::string lastFailure_;
};

}  // namespace ladle
