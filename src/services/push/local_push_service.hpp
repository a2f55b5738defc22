#pragma once
#include "engine/forward.hpp"
#include "kernel/injected.hpp"
#include "services/line/service_line.hpp"
#include "services/push/push_service.hpp"

namespace ladle {

/// Stands in for it: sends nothing, and remembers for this run what has come over its line.
class LocalPushService final : public Lifetime, public PushService {
 public:
  struct Known {
    std::string appId, externalUserId;
    bool isEnabled = true, isPermitted = false, opensLinksInApp = true;
    Values tags, triggers;
    DESCRIBED(Known);
  };

  INJECTED(LocalPushService, (const Device& device)) : device_(device) {}

  ServiceLine& line() { return line_; }
  const Known& known() const { return known_; }

  void initialize(std::string appId) override { known_.appId = std::move(appId); }
  Task<bool> askForPermission() override;
  void setEnabled(bool isEnabled) override { known_.isEnabled = isEnabled; }
  void setOpensLinksInApp(bool opensInApp) override { known_.opensLinksInApp = opensInApp; }
  Task<bool> setExternalUserId(std::string id) override;
  void setTags(Values tags) override { changeTags(std::move(tags)).forget(); }
  void deleteTag(std::string key) override { changeTags({{std::move(key), ""}}).forget(); }
  void setTriggers(Values triggers) override;
  Event<const std::string&>& notificationOpened() override { return notificationOpened_; }
  Event<const std::string&>& messageButtonPressed() override { return messageButtonPressed_; }

 private:
  Task<bool> arrives();
  /// An empty value deletes.
  Task<> changeTags(Values tags);

  const Device& device_;
  ServiceLine line_;
  Known known_;
  Event<const std::string&> notificationOpened_, messageButtonPressed_;
};

}  // namespace ladle
