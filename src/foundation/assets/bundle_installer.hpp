#pragma once
#include <string>

#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline packs_loader {

/// Offers the bundle system, and the makers of all kinds of assets that the game has. Bundles come from the cloud where
/// a CloudStorageBundleHosting and Downloads are bound; otherwise their files lie loose in the content.
class BundleInstaller final : public Installer {
 public:
  /// Folders: of what has been fetched, and of the bundles that the program brings along.
  INJECTED(BundleInstaller, (std::string cache, std::string carried));
  void Install(Container& container) override;

 private:
  std::string cache_, carried_;
};

}  // namespace ladle::zeph::inline packs_loader
