#include "foundation/assets/sequential_asset_loader.hpp"

#include <algorithm>

#include "engine/paint/sprite_atlas.hpp"

namespace ladle::zeph::inline asset_provider {

void SequentialAssetLoader::Append(std::string address, bool isIcon) {
  if (!isLocked_) sequence_.push_back({std::move(address), isIcon});
}
void SequentialAssetLoader::AppendIcons(const std::vector<std::string>& addresses) {
  for (const std::string& address : addresses) Append(address, true);
}
void SequentialAssetLoader::AppendAssets(const std::vector<std::string>& addresses) {
  for (const std::string& address : addresses) Append(address, false);
}

void SequentialAssetLoader::Activate(int initialIndex) {
  if (!std::exchange(isLocked_, true)) SetIndex(initialIndex);
}

void SequentialAssetLoader::SetIndex(int index) {
  index_ = index;
  for (int i = 0; i < int(sequence_.size()); ++i) {
    Wrapper& one = sequence_[std::size_t(i)];
    if (one.IsLoading) continue;  // decides in the end whether it is still wanted
    if (!IsInWindow(i))
      Release(one);
    else if (!one.IsLoaded)
      Load(i).forget();
  }
}

Task<> SequentialAssetLoader::Load(int index) {
  // More may be appended meanwhile, so references to the element would not last.
  auto element = [this, index]() -> Wrapper& { return sequence_[std::size_t(index)]; };
  element().IsLoading = true;
  std::shared_ptr<const AnyAsset> asset;
  try {
    if (!element().IsIcon)
      asset = co_await provider_.LoadAsync<AnyAsset>(element().Address)->GetAwaiter();
    else if (auto sprite = co_await provider_.LoadIcon(element().Address, {}))
      asset = std::make_shared<AnyAsset>(sprite);
  } catch (const std::exception&) {
    console::report(std::current_exception(), "loading \"" + element().Address + '"');
  }
  element().LoadedAsset = std::move(asset);
  element().IsLoading = false;
  element().IsLoaded = true;
  if (!IsInWindow(index)) Release(element());
}

void SequentialAssetLoader::Release(Wrapper& one) {
  if (!one.IsLoaded) return;
  one.IsLoaded = false;
  one.LoadedAsset = nullptr;
  if (one.IsIcon)
    provider_.ReleaseIcon(one.Address);
  else
    provider_.ReleaseAsset(one.Address);
}

Task<> SequentialAssetLoader::WaitUntilLoadingComplete() {
  co_await nextFrameWhen([this] {
    for (int i = std::max(index_, 0); i < int(sequence_.size()) && IsInWindow(i); ++i)
      if (!sequence_[std::size_t(i)].IsLoaded) return false;
    return true;
  });
}

const SequentialAssetLoader::Wrapper* SequentialAssetLoader::Find(std::string_view address) const {
  auto found = std::ranges::find(sequence_, address, &Wrapper::Address);
  return found == sequence_.end() ? nullptr : &*found;
}

}  // namespace ladle::zeph::inline asset_provider
