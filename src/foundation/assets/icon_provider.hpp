#pragma once
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/forward.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/forward.hpp"

namespace ladle::zeph::inline asset_provider {

/// Turns icons' names into sprites. An atlas is loaded once, whoever asks for its icons meanwhile waits for it, and it
/// is given back with the last of them.
class IconProvider final : public Lifetime, public IIconProvider {
 public:
  IconProvider(IZephLogger& logger, IAssetProvider& assets) : logger_(logger), assets_(assets) {}
  /// Gives back what it still holds.
  ~IconProvider() override;

  Task<Asset<Sprite>> LoadIcon(std::string iconName, CancelToken token) override;
  /// While its atlas is loading, this takes back the earliest request for the icon, which then yields nothing.
  void ReleaseIcon(const std::string& iconName) override;

  /// Tells the engine's log which sprites are in use, and how often.
  void Print() const;

  /// A[b]c[d] is the sprite d of the atlas A[b]c. A name without brackets is reported, and both parts are empty.
  static std::pair<std::string, std::string> Split(const std::string& iconName);

 private:
  struct AtlasWrapper;
  class Request;

  Task<> LoadAtlas(std::string address, std::shared_ptr<AtlasWrapper> atlas);
  /// Waits for the atlas that is there or on its way. None when the request was taken back.
  Task<std::shared_ptr<AtlasWrapper>> WaitForAtlas(std::string address, std::string sprite, CancelToken token);
  void DropIfUnused(const std::string& address, const std::shared_ptr<AtlasWrapper>& atlas);
  void Drop(const std::string& address, const std::shared_ptr<AtlasWrapper>& atlas);
  void ReportDestroyed(const std::string& iconName);

  IZephLogger& logger_;
  IAssetProvider& assets_;
  std::map<std::string, std::shared_ptr<AtlasWrapper>> atlases_;  // by address
};

class IconProviderException : public ComponentException {
 public:
  IconProviderException(std::string_view errorMessage, std::int32_t errorCode);
};

}  // namespace ladle::zeph::inline asset_provider
