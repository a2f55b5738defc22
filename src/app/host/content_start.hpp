#pragma once
#include "kernel/injected.hpp"
#include "kernel/task.hpp"

namespace ladle {

class Content;
namespace zeph {
inline namespace asset_provider {
class IAssetProvider;
}
inline namespace logging {
class IZephLogger;
}
}  // namespace zeph

/// Brings the content that every session needs to the device, however long that takes.
class ContentStart final : public Lifetime {
 public:
  INJECTED(ContentStart, (zeph::IAssetProvider & assets, Content& content, zeph::IZephLogger& logger))
      : assets_(assets), content_(content), logger_(logger) {}

  Task<> Bring();

 private:
  Task<bool> TryToBring();

  zeph::IAssetProvider& assets_;
  Content& content_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle
