#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/bundles/bundle_error_code.hpp"
#include "kernel/cancel.hpp"
#include "kernel/console.hpp"
#include "kernel/lifetime.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline asset_provider {

template <class Result = void>
class AssetProgressTracker;

/// Trackers are shared. One that is awaited, or has callbacks, lives until it is complete or disposed, even if
/// nobody holds it.
template <class Result = void>
using SharedTracker = std::shared_ptr<AssetProgressTracker<Result>>;

/// Follows something that the asset layer does, by asking four small functions once a frame, first in the next one.
/// Whoever is interested polls it, awaits it, or is called back:
///
///   SharedTracker<> tracker = assets.EnsureBundleGroupIsLoaded("USWorld", {});
///   co_await tracker->GetAwaiter(token);
///   if (!tracker->Success()) ...
template <>
class AssetProgressTracker<void> : public Lifetime, public std::enable_shared_from_this<AssetProgressTracker<>> {
 public:
  struct Sampling {
    std::function<bool()> completion;
    std::function<float()> progress;
    std::function<bool()> success;
    std::function<int()> error;
    CancelToken source = {};  // ends with what these functions ask, and disposes the tracker
  };
  /// What is complete from the start; its trackers notice in the next frame.
  static Sampling Finished();

  explicit AssetProgressTracker(Sampling sampling);
  virtual ~AssetProgressTracker() = default;
  static SharedTracker<> Complete();

  /// 0 to 1, which it only is in the end.
  float Progress() const { return progress_; }
  bool IsComplete() const { return isComplete_; }
  bool Success() const { return success_; }
  BundleErrorCode ErrorCode() const { return errorCode_; }

  void SetErrorCode(int code) { errorCode_ = BundleErrorCode(code); }
  void AssignCancelAction(std::function<void()> action) { cancelAction_ = std::move(action); }
  /// Asks the operation to end; the tracker then tells how it ended. Where several wait for it, only the last one ends
  /// it.
  void Cancel();
  /// One more waits, who may call Cancel() as well.
  void AddWaiting() { ++waiting_; }

  /// Called once, while IsComplete() is still false. Whoever may end before passes his token, and is not called after.
  void AddOnCompleteCallback(std::function<void()> callback, CancelToken token = {});
  /// Ends cancelled with the token, or when the tracker is disposed before its operation has completed.
  Task<> GetAwaiter(CancelToken token = {});

  /// Follows no further. What has not completed counts as cancelled.
  void Dispose();

 protected:
  virtual void OnComplete() {}
  /// Answers with the type's default if the function throws, and logs that.
  template <class Value>
  static Value Sample(const std::function<Value()>& function, std::string_view name) {
    try {
      return function();
    } catch (...) {
      LogFailure(name, std::current_exception());
      return Value();
    }
  }
  /// Those that take the result are called first.
  enum class Turn { WithResult, Plain };
  void AddCallback(Turn turn, std::function<void()> callback, CancelToken token);
  /// The tracker lives at least as long as the answer.
  Subscription Keep();

 private:
  static void LogFailure(std::string_view name, std::exception_ptr failure);
  Task<> Check();
  bool Look();
  void TellAll();

  Sampling sampling_;
  std::function<void()> cancelAction_;
  std::vector<std::function<void()>> callbacks_[2];  // by turn
  float progress_ = 0;
  int waiting_ = 1;
  bool isComplete_ = false, success_ = false;
  BundleErrorCode errorCode_ = BundleErrorCode::Success;
  CancelSource disposal_;
  Subscription sourceEnded_, keptForCallbacks_;
};

/// A tracker that also brings what the operation made.
template <class T>
class AssetProgressTracker final : public AssetProgressTracker<> {
 public:
  AssetProgressTracker(Sampling sampling, std::function<T()> result)
      : AssetProgressTracker<>(std::move(sampling)), find_(std::move(result)) {}
  static SharedTracker<T> CompleteTracker(T result) {
    return makeOwned<AssetProgressTracker>(Finished(), [result = std::move(result)] { return result; });
  }

  /// The type's default until it has completed.
  const T& Result() const { return result_; }

  using AssetProgressTracker<>::AddOnCompleteCallback;
  void AddOnCompleteCallback(std::function<void(const T&)> callback, CancelToken token = {}) {
    AddCallback(Turn::WithResult, [this, callback = std::move(callback)] { callback(result_); }, std::move(token));
  }

  /// Yields the result, for which it waits a few frames more if it comes late; the type's default if cancelled.
  Task<T> GetAwaiter(CancelToken token = {}) {
    Subscription kept = Keep();
    if (!co_await AssetProgressTracker<>::GetAwaiter(token).quietly()) co_return T();
    for (int attempt = 0; attempt < 5 && !IsPresent(); ++attempt) {
      Find();
      if (!IsPresent() && !co_await nextFrame(token).quietly()) co_return T();
    }
    co_return result_;
  }

 private:
  void OnComplete() override { Find(); }
  void Find() { result_ = Sample(find_, "GetResult"); }
  bool IsPresent() const {
    if constexpr (requires { result_ != nullptr; })
      return result_ != nullptr;
    else
      return true;
  }

  std::function<T()> find_;
  T result_{};
};

}  // namespace ladle::zeph::inline asset_provider
