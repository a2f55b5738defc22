#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/online/log_sender.hpp"

namespace ladle::zeph::inline feedback {

/// How a player reaches support.
class ZephFeedbackManager final : public Lifetime {
 public:
  INJECTED(ZephFeedbackManager,
           (IZephLogSender & feedbackSender, IZephLogger& logger, IAuthenticationManager& authenticationManager,
            Device& device, std::string mailAddress));

  /// Sends the logs of the last sessions under the player's id. True when all have arrived; false also while an earlier
  /// call is still sending, and for a player who is not signed in.
  Task<bool> SendLogFiles(std::string folderPath, UserIdFirst userIdFirst);
  /// Opens a mail to support in the player's own program. False when there is none.
  bool OpenDefaultMailApplication(const std::string& userId, const std::string& body, const std::string& region);
  const std::string& MailAddress() const { return mailAddress_; }

 private:
  IZephLogSender& feedbackSender_;
  IZephLogger& logger_;
  IAuthenticationManager& authenticationManager_;
  Device& device_;
  std::string mailAddress_;
  bool sendingLogFiles_ = false;
};

class ZephFeedbackInstaller final : public Installer {
 public:
  INJECTED(ZephFeedbackInstaller, (std::string mailAddress)) : mailAddress_(std::move(mailAddress)) {}
  void Install(Container& container) override;

 private:
  std::string mailAddress_;
};

}  // namespace ladle::zeph::inline feedback
