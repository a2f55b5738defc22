#pragma once
#include <string>
#include <utility>

#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline manifests {

/// Offers the ManifestedVersioningManager and the index of the cache, which lies in the folder under this key.
class ZephManifestedVersioningInstaller final : public Installer {
 public:
  INJECTED(ZephManifestedVersioningInstaller, (std::string dataFolder, std::string indexKey))
      : dataFolder_(std::move(dataFolder)), indexKey_(std::move(indexKey)) {}
  void Install(Container& container) override;

 private:
  std::string dataFolder_, indexKey_;
};

}  // namespace ladle::zeph::inline manifests
