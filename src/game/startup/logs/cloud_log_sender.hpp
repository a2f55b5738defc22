#pragma once
#include "engine/forward.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/online/log_sender.hpp"

namespace ladle::inline startup {

struct CloudLogSenderException : zeph::ComponentException {
  CloudLogSenderException(std::string_view text, int errorCode)
      : ComponentException("CloudLogSender", text, errorCode) {}
};

/// Puts log files into the region's bucket, under "log-files/" unless the path is another. They wait until the start
/// has chosen the region; an upload is given up after six seconds.
class CloudLogSender final : public Lifetime, public zeph::IZephLogSender, public IInitializable {
 public:
  INJECTED(CloudLogSender, (CloudStorage & storage, zeph::BucketRegionProvider& regions, const Device& device,
                            zeph::IZephLogger& logger));

  /// Asks for the region early, for everybody.
  void Initialize() override;
  void ProvideRegionExternally(std::string bucket) { region_ = std::move(bucket); }

  Task<zeph::TaskResult> SendLogFiles(std::string userId, std::string filePath, std::string fileName, std::string value,
                                      CancelToken token, zeph::UserIdFirst userIdFirst,
                                      std::optional<std::string> pathOverride = {}) override;

 private:
  void LogFailure(const std::exception& failure);

  CloudStorage& storage_;
  zeph::BucketRegionProvider& regions_;
  const Device& device_;
  zeph::IZephLogger& logger_;
  std::string region_;
  int failures_ = 0;
};

}  // namespace ladle::inline startup
