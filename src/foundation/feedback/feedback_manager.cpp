/*
 * Sends a signed-in player's recent logs to support and opens support mails. SendLogFiles lets one
 * call run at a time, has SendLastLogs begin the uploads and then waits for them. Its refusals,
 * and exceptions derived from std::exception, end as a warning in the log and false.
 */
#include "foundation/feedback/feedback_manager.hpp"

#include "foundation/feedback/last_logs.hpp"
#include "foundation/feedback/mail_sender.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/while.hpp"

namespace ladle::zeph::inline feedback {

CLASS_SPACE("ZephPlugins.ZephFeedbackManager")

ZephFeedbackManager::ZephFeedbackManager(IZephLogSender& feedbackSender, IZephLogger& logger,
                                         IAuthenticationManager& authenticationManager, Device& device,
                                         std::string mailAddress)
    : feedbackSender_(feedbackSender),
      logger_(logger),
      authenticationManager_(authenticationManager),
      device_(device),
      mailAddress_(std::move(mailAddress)) {}

Task<bool> ZephFeedbackManager::SendLogFiles(std::string folderPath, UserIdFirst userIdFirst) {
  if (sendingLogFiles_) {
    logger_.W("FeedbackManager: Last Feedback Send Action still not finished");
    co_return false;
  }
  // Marks the sending as running until this scope is left, by whichever return. It has to come
  // after the check above, or the call would refuse itself.
  While sending(sendingLogFiles_);
  if (!authenticationManager_.IsLoggedIn()) {
    logger_.W("FeedbackManager: User is not logged in. Can't Send Feedback");
    co_return false;
  }
  try {
    std::string userId = authenticationManager_.GetActiveUser()->userId;
    auto uploads = SendLastLogs(logger_, feedbackSender_, userId, folderPath, token(), userIdFirst);
    // When no log has anything in it there are no uploads, and the answer is false although
    // nothing failed.
    bool haveArrived = !uploads.empty();
    // With &= each upload is awaited even after one has failed, where && would skip the rest:
    // success, failure, success waits for all three and gives false. An exception does end the
    // loop early.
    for (auto& upload : uploads) haveArrived &= co_await std::move(upload) == TaskResult::Success;
    co_return haveArrived;
  } catch (const std::exception&) {
    logger_.W("FeedbackManager: Something went wrong. " + console::describe(std::current_exception()));
    co_return false;
  }
}

bool ZephFeedbackManager::OpenDefaultMailApplication(const std::string& userId, const std::string& body,
                                                     const std::string& region) {
  // The id and region stand in the subject, so the body holds the caller's text alone.
  return ZephMailSender::SendEmail(device_, mailAddress_, "UserID: " + userId + ", Region: " + region, body);
}

void ZephFeedbackInstaller::Install(Container& container) {
  // The address is a plain string, so it is handed over here for the manager's last constructor
  // argument.
  container.bind<ZephFeedbackManager>().given(mailAddress_).atStart();
}

}  // namespace ladle::zeph::inline feedback
