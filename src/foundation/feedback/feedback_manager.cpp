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
    : _feedbackSender(feedbackSender),
      _logger(logger),
      _authenticationManager(authenticationManager),
      device_(device),
      mailAddress_(std::move(mailAddress)) {}

Task<bool> ZephFeedbackManager::SendLogFiles(std::string folderPath, UserIdFirst userIdFirst) {
  if (_sendingLogFiles) {
    _logger.W("FeedbackManager: Last Feedback Send Action still not finished");
    co_return false;
  }
  While sending(_sendingLogFiles);
  if (!_authenticationManager.IsLoggedIn()) {
    _logger.W("FeedbackManager: User is not logged in. Can't Send Feedback");
    co_return false;
  }
  try {
    std::string userId = _authenticationManager.GetActiveUser()->userId;
    auto uploads = SendLastLogs(_logger, _feedbackSender, userId, folderPath, token(), userIdFirst);
    bool haveArrived = !uploads.empty();
    for (auto& upload : uploads) haveArrived &= co_await std::move(upload) == TaskResult::Success;
    co_return haveArrived;
  } catch (const std::exception&) {
    _logger.W("FeedbackManager: Something went wrong. " + console::describe(std::current_exception()));
    co_return false;
  }
}

bool ZephFeedbackManager::OpenDefaultMailApplication(const std::string& userId, const std::string& body,
                                                     const std::string& region) {
  return ZephMailSender::SendEmail(device_, mailAddress_, "UserID: " + userId + ", Region: " + region, body);
}

void ZephFeedbackInstaller::Install(Container& container) {
  container.bind<ZephFeedbackManager>().given(mailAddress_).atStart();
}

}  // namespace ladle::zeph::inline feedback
