#include "foundation/assets/asset_progress_tracker.hpp"

namespace ladle::zeph::inline asset_provider {

AssetProgressTracker<>::Sampling AssetProgressTracker<>::Finished() {
  return {[] { return true; }, [] { return 1.0f; }, [] { return true; }, [] { return 0; }};
}

SharedTracker<> AssetProgressTracker<>::Complete() {
  return makeOwned<AssetProgressTracker>(Finished());
}

AssetProgressTracker<>::AssetProgressTracker(Sampling sampling) : sampling_(std::move(sampling)) {
  Check().forget();
}

Task<> AssetProgressTracker<>::Check() {
  if (!co_await nextFrameWhen([this] { return Look(); }, disposal_.token()).quietly()) co_return;
  errorCode_ = BundleErrorCode(Sample(sampling_.error, "GetError"));
  OnComplete();
  for (std::size_t i = 0; i < callbacks_.size(); ++i) Tell(callbacks_[i]);
  isComplete_ = true;
  success_ = Sample(sampling_.success, "GetSuccess");
  progress_ = 1;
}

bool AssetProgressTracker<>::Look() {
  if (Sample(sampling_.completion, "GetComplete")) return true;
  progress_ = Sample(sampling_.progress, "GetProgress");
  return false;
}

Task<> AssetProgressTracker<>::GetAwaiter(CancelToken token) {
  CancelSource either{token, disposal_.token()};
  co_await nextFrameWhen([this] { return isComplete_; }, either.token());
}

void AssetProgressTracker<>::Cancel() {
  if (cancelAction_) cancelAction_();
}

void AssetProgressTracker<>::Dispose() {
  if (isComplete_) return;
  errorCode_ = BundleErrorCode::Cancelled;
  disposal_.cancel();
}

void AssetProgressTracker<>::Tell(const std::function<void()>& callback) {
  try {
    callback();
  } catch (...) {
    console::report(std::current_exception(), "telling that an asset operation is complete");
  }
}

void AssetProgressTracker<>::LogFailure(std::string_view name, std::exception_ptr failure) {
  console::error("AssetProgressTracker: " + std::string(name) + " <b>failed</b>. ");
  console::error(console::describe(failure));
}

}  // namespace ladle::zeph::inline asset_provider
