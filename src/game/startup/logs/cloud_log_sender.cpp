/*
 * Uploads log texts to the cloud storage under a path built from region, folder, user and file
 * name. An upload waits until ProvideRegionExternally() has filled region_, and until then only
 * its token can end it. Cancellation, timeout and failure all come back as a TaskResult.
 */
#include "game/startup/logs/cloud_log_sender.hpp"

#include "engine/device/device.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"
#include "services/cloud/cloud_storage.hpp"

namespace ladle::inline startup {

using zeph::TaskResult;

CloudLogSender::CloudLogSender(CloudStorage& storage, zeph::BucketRegionProvider& regions, const Device& device,
                               zeph::IZephLogger& logger)
    : storage_(storage), regions_(regions), device_(device), logger_(logger) {}

void CloudLogSender::Initialize() {
  // The answer is dropped here; region_ is filled only by ProvideRegionExternally().
  regions_.GetAsync().forget();
}

Task<TaskResult> CloudLogSender::SendLogFiles(std::string userId, std::string filePath, std::string fileName,
                                              std::string value, CancelToken token, zeph::UserIdFirst userIdFirst,
                                              std::optional<std::string> pathOverride) {
  if (token.isCancelled()) co_return TaskResult::Cancel;
  if (!device_.isOnline()) co_return TaskResult::Fail;
  if (!co_await when([this] { return !region_.empty(); }, token).quietly()) co_return TaskResult::Cancel;

  // The usual order is folder, user, file; the swap turns it into user, folder, file.
  if (userIdFirst == zeph::UserIdFirst::Yes) std::swap(userId, filePath);
  std::string path = join({pathOverride.value_or("log-files"), filePath, userId, fileName}, "/");
  // The caller's token and the six seconds now end the upload through one source, so both lead to
  // Cancel; Fail is left for exceptions.
  CancelSource end{std::move(token)};
  end.cancelAfter(6, TimeKind::Real);
  try {
    // The region goes in front without a separator, so it has to bring its own.
    auto upload = storage_.upload(region_ + replaceAll(std::move(path), "\\", "/"), std::move(value));
    bool isThere = co_await std::move(upload).endedBy(end.token()).quietly();
    co_return isThere ? TaskResult::Success : TaskResult::Cancel;
  } catch (const std::exception& failure) {
    LogFailure(failure);
    co_return TaskResult::Fail;
  }
}

/// One in eleven: these lines would be the next upload.
void CloudLogSender::LogFailure(const std::exception& failure) {
  // Logs the 1st, 12th, 23rd failure and so on.
  if (failures_++ % 11 != 0) return;
  std::string text = "CloudLogSender: Failed to push document.\n Message: " + std::string(failure.what()) +
                     "\n StackTrace: " + console::trace(std::current_exception());
  logger_.E(text, {}, std::make_exception_ptr(CloudLogSenderException(text, 149)));
}

}  // namespace ladle::inline startup
