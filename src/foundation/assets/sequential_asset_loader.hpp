#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/assets/asset_provider.hpp"

namespace ladle::zeph::inline asset_provider {

/// Keeps a few neighbours of a long row loaded, such as the picture of the star that is earned next and the one after
/// it: from the current index on, as many as may be alive. What it still holds in the end stays with the provider.
class SequentialAssetLoader final : public Lifetime {
 public:
  SequentialAssetLoader(ITrackableAssetProvider& provider, int maximumAssetsAlive)
      : provider_(provider), maximumAssetsAlive_(maximumAssetsAlive) {}

  // Filling it, which only works while it is not active
  void Append(std::string address, bool isIcon);
  void AppendIcons(const std::vector<std::string>& addresses);
  void AppendAssets(const std::vector<std::string>& addresses);

  void Activate(int initialIndex);
  /// Nothing is released.
  void Deactivate() { isLocked_ = false; }
  bool IsActive() const { return isLocked_; }

  /// Loads what is needed now and releases what is not, in the background.
  void SetIndex(int index);
  Task<> WaitUntilLoadingComplete();

  /// Whether it has been loaded. What could not be found is loaded, and no asset. Throws std::bad_cast when the asset
  /// is no T.
  template <class T>
  bool Get(int index, Asset<T>& value) const {
    return Get(&sequence_.at(std::size_t(index)), value);
  }
  /// The first one of that address.
  template <class T>
  bool Get(std::string_view address, Asset<T>& value) const {
    return Get(Find(address), value);
  }

 private:
  struct Wrapper {
    std::string Address;
    bool IsIcon;
    bool IsLoading = false, IsLoaded = false;
    std::shared_ptr<const AnyAsset> LoadedAsset{};
  };
  template <class T>
  static bool Get(const Wrapper* one, Asset<T>& value) {
    value = one && one->LoadedAsset ? one->LoadedAsset->template as<T>() : nullptr;
    return one && one->IsLoaded;
  }
  const Wrapper* Find(std::string_view address) const;
  bool IsInWindow(int index) const { return index >= index_ && index < index_ + maximumAssetsAlive_; }
  void Release(Wrapper& one);
  Task<> Load(int index);

  ITrackableAssetProvider& provider_;
  std::vector<Wrapper> sequence_;
  bool isLocked_ = false;
  int maximumAssetsAlive_, index_ = 0;
};

}  // namespace ladle::zeph::inline asset_provider
