#include "services/online/log_sender.hpp"

#include "engine/device/device.hpp"
#include "kernel/console.hpp"
#include "services/cloud/cloud_storage.hpp"

namespace ladle::zeph::inline feedback {

Task<TaskResult> LocalLogSender::SendLogFiles(std::string userId, std::string filePath, std::string fileName,
                                              std::string value, CancelToken token, UserIdFirst userIdFirst,
                                              std::optional<std::string> pathOverride) {
  if (!device_.isOnline()) co_return TaskResult::Fail;
  if (userIdFirst == UserIdFirst::Yes) std::swap(userId, filePath);
  std::string address = bucket_ + "/" + pathOverride.value_or("log-files");
  for (auto& part : {filePath, userId, fileName}) address += "/" + part;
  CancelSource end{std::move(token)};
  end.cancelAfter(6, TimeKind::Real);
  try {
    auto upload = cloud_.upload(std::move(address), std::move(value));
    bool isThere = co_await std::move(upload).endedBy(end.token()).quietly();
    co_return isThere ? TaskResult::Success : TaskResult::Cancel;
  } catch (const std::exception& failure) {
    console::warn(std::string("a log file could not be sent: ") + failure.what());
    co_return TaskResult::Fail;
  }
}

}  // namespace ladle::zeph::inline feedback
