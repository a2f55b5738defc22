#pragma once
#include <string>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline packs_loader {

/// Tells the bundle system where the cloud has its files. A bucket's address ends with the bundles' folder, which has
/// five letters: "eu-store/packs/".
class CloudStorageBundleHosting final : public Lifetime {
 public:
  INJECTED(CloudStorageBundleHosting,
           (CloudStorage & storage, IAuthenticationManager& authentication, const Device& device))
      : storage_(storage), authentication_(authentication), device_(device) {}

  /// Yields an empty text when the file cannot be had: nobody is signed in after 3 seconds, there is no such file, or
  /// no network. An empty bucket means the last one.
  Task<std::string> ConvertUrl(std::string buildTarget, std::string buildVersion, std::string providedVersion,
                               std::string filePath, std::string bucketUri);

 private:
  DESCRIBED(CloudStorageBundleHosting);
  std::string bucketUri_;
  CloudStorage& storage_;
  IAuthenticationManager& authentication_;
  const Device& device_;
};

}  // namespace ladle::zeph::inline packs_loader
