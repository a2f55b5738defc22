/*
 * Polls an operation once a frame until it reports completion, then stores its outcome and tells
 * those who asked to be called. Check runs from construction and drives this through Look,
 * OnComplete and TellAll, while GetAwaiter waits for isComplete_. Disposal before the end stops
 * the polling and ends the waits, and the callbacks are not called.
 */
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
  sourceEnded_ = sampling_.source.onCancelled([this] { Dispose(); });
}

Task<> AssetProgressTracker<>::Check() {
  if (!co_await nextFrameWhen([this] { return Look(); }, disposal_.token()).quietly()) co_return;
  errorCode_ = BundleErrorCode(Sample(sampling_.error, "GetError"));
  // The result is fetched before the callbacks, which may read it. isComplete_ follows them,
  // because AddCallback turns newcomers away once it is set, and TellAll still accepts those added
  // meanwhile.
  OnComplete();
  TellAll();
  isComplete_ = true;
  success_ = Sample(sampling_.success, "GetSuccess");
  progress_ = 1;
  keptForCallbacks_.end();
}

bool AssetProgressTracker<>::Look() {
  if (Sample(sampling_.completion, "GetComplete")) return true;
  progress_ = Sample(sampling_.progress, "GetProgress");
  return false;
}

Task<> AssetProgressTracker<>::GetAwaiter(CancelToken token) {
  Subscription kept = Keep();
  // Either token ends the wait, so disposing the tracker also frees those who passed no token of
  // their own.
  CancelSource either{token, disposal_.token()};
  co_await nextFrameWhen([this] { return isComplete_; }, either.token());
}

void AssetProgressTracker<>::Cancel() {
  // The count starts at 1 for the first who waits. After one AddWaiting it is 2, so the first
  // Cancel only lowers it to 1 and the second runs the action.
  if (--waiting_ <= 0 && cancelAction_) cancelAction_();
}

void AssetProgressTracker<>::Dispose() {
  if (isComplete_) return;
  errorCode_ = BundleErrorCode::Cancelled;
  auto self = weak_from_this().lock();  // those who are told may be the last who hold it
  disposal_.cancel();
  keptForCallbacks_.end();
}

Subscription AssetProgressTracker<>::Keep() {
  return Loop::current().keep(weak_from_this().lock());
}

void AssetProgressTracker<>::AddOnCompleteCallback(std::function<void()> callback, CancelToken token) {
  AddCallback(Turn::Plain, std::move(callback), std::move(token));
}

void AssetProgressTracker<>::AddCallback(Turn turn, std::function<void()> callback, CancelToken token) {
  if (isComplete_ || disposal_.isCancelled()) return;
  callbacks_[int(turn)].push_back([callback = std::move(callback), token = std::move(token)] {
    if (!token.isCancelled()) callback();
  });
  if (!keptForCallbacks_.isActive()) keptForCallbacks_ = Keep();
}

/// Also those that are added meanwhile. One that throws is logged, and the others are told all the same.
void AssetProgressTracker<>::TellAll() {
  auto& [withResult, plain] = callbacks_;
  while (!withResult.empty() || !plain.empty()) {
    // Each round empties one list before calling from it, so a callback may add others without
    // disturbing the loop; the next round finds them, those with a result first.
    for (auto& callback : std::exchange(withResult.empty() ? plain : withResult, {})) {
      try {
        callback();
      } catch (...) {
        console::report(std::current_exception(), "telling that an asset operation is complete");
      }
    }
  }
}

void AssetProgressTracker<>::LogFailure(std::string_view name, std::exception_ptr failure) {
  console::error("AssetProgressTracker: " + std::string(name) + " <b>failed</b>. ");
  console::error(console::describe(failure));
}

}  // namespace ladle::zeph::inline asset_provider
