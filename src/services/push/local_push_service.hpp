#pragma once
#include <filesystem>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/line/outbox.hpp"
#include "services/push/push_service.hpp"

namespace ladle {

/// Stands in for it: notifies nobody, and remembers for this run what it was told. Tags are written as the player
/// leaves, so they also go to a file of JSON lines, one for each change: {"Idle": "4"}.
class LocalPushService final : public Lifetime, public PushService {
 public:
  struct Known {
    std::string appId, externalUserId;
    bool isEnabled = true, isPermitted = false, opensLinksInApp = true;
    Values tags, triggers;
    DESCRIBED(Known);
  };

  INJECTED(LocalPushService, (const Device& device, std::filesystem::path file))
      : device_(device), outbox_(makeOwned<Outbox>(std::move(file), device)) {}

  ServiceLine& line() { return outbox_->line(); }
  std::vector<JsonNode> posted() const { return outbox_->posted(); }
  const Known& known() const { return known_; }

  void initialize(std::string appId) override { known_.appId = std::move(appId); }
  Task<bool> askForPermission() override;
  void setEnabled(bool isEnabled) override { known_.isEnabled = isEnabled; }
  void setOpensLinksInApp(bool opensInApp) override { known_.opensLinksInApp = opensInApp; }
  Task<bool> setExternalUserId(std::string id) override;
  /// An empty value deletes.
  void setTags(Values tags) override;
  void deleteTag(std::string key) override { setTags({{std::move(key), ""}}); }
  void setTriggers(Values triggers) override;
  Event<const std::string&>& notificationOpened() override { return notificationOpened_; }
  Event<const std::string&>& messageButtonPressed() override { return messageButtonPressed_; }

 private:
  Task<bool> arrives();

  const Device& device_;
  Owned<Outbox> outbox_;
  Known known_;
  Event<const std::string&> notificationOpened_, messageButtonPressed_;
};

}  // namespace ladle
