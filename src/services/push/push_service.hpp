#pragma once
#include <map>
#include <string>

#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// Sends notifications to players who are away, chosen by their id or their tags, and shows messages in the game when
/// its triggers fit.
class PushService {
 public:
  using Values = std::map<std::string, std::string>;

  virtual ~PushService() = default;

  virtual void initialize(std::string appId) = 0;
  /// Whether the player allows notifications.
  virtual Task<bool> askForPermission() = 0;
  virtual void setEnabled(bool isEnabled) = 0;
  virtual void setOpensLinksInApp(bool opensInApp) = 0;
  /// Whether the service has taken it.
  virtual Task<bool> setExternalUserId(std::string id) = 0;

  /// They join those that are there.
  virtual void setTags(Values tags) = 0;
  virtual void deleteTag(std::string key) = 0;
  virtual void setTriggers(Values triggers) = 0;

  /// The player has come by the notification with this id.
  virtual Event<const std::string&>& notificationOpened() = 0;
  /// He has pressed the button of a message that bears this name.
  virtual Event<const std::string&>& messageButtonPressed() = 0;
};

}  // namespace ladle
