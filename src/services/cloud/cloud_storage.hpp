#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/downloads.hpp"
#include "engine/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// Stands in for the cloud's file storage: buckets are folders on this device, and a line of its own lies between them
/// and the game, which can be as slow and unreliable as any. An address is the bucket's name with the file's path,
/// "eu-store/packs/1.0/manifest.json".
class CloudStorage final : public Lifetime, public Downloads {
 public:
  /// What the line is like. Without the device's network there is none.
  struct Line {
    double delay = 0;                 // seconds until an answer comes
    double bytesPerSecond = 100e6;    // of each transfer
    std::int64_t bytesUntilCut = -1;  // then it breaks off, once; -1: never
    bool isDown = false;
    DESCRIBED(Line);
  };

  /// Looks for files in all folders, the first one first, and writes there.
  CloudStorage(std::vector<std::filesystem::path> folders, const Device& device);

  Line& line() { return line_; }
  /// All other buckets mirror this one, "eu-store/": what they lack is looked for there.
  void setOrigin(std::string bucket) { origin_ = std::move(bucket); }

  /// Where a file of the bucket can be downloaded. Throws when there is none, or no line.
  Task<std::string> downloadAddress(std::string bucket, std::string address);
  Task<> fetch(std::string address, std::int64_t most, std::filesystem::path to,
               std::function<void(std::int64_t)> received, CancelToken token) override;
  /// A whole small file. Throws for one of more bytes.
  Task<std::string> download(std::string address, std::int64_t maxBytes, CancelToken token);
  Task<> upload(std::string address, std::string bytes);

 private:
  std::filesystem::path find(std::string_view address) const;
  void mustBeUp() const;
  std::int64_t pass(std::int64_t bytes);
  [[noreturn]] void cut();

  std::vector<std::filesystem::path> folders_;
  const Device& device_;
  Line line_;
  std::string origin_;
};

}  // namespace ladle
