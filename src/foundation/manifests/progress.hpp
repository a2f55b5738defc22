#pragma once
#include <exception>
#include <string>
#include <utility>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline manifests {

enum class LoadState { NotStarted, Pending, Error, Exception, Successful, Cancelled };
ENUM(LoadState, NotStarted, Pending, Error, Exception, Successful, Cancelled)

/// How a load or a write has ended. The library's tasks answer with one and throw nothing, not even when they are
/// cancelled, so that a failed source is just a reason to try the next.
struct Progress {
  LoadState State = LoadState::NotStarted;
  std::string ErrorMessage{};            // of an Error
  std::exception_ptr ThrownException{};  // of an Exception

  bool IsOver() const { return State > LoadState::Pending; }
  bool Successful() const { return State == LoadState::Successful; }
  bool IsCancelled() const { return State == LoadState::Cancelled; }

  static Progress Success() { return {LoadState::Successful}; }
  static Progress Error(std::string message) { return {LoadState::Error, std::move(message)}; }
  static Progress Cancel() { return {LoadState::Cancelled}; }
  /// In a `catch`: what was caught, be it a cancellation.
  static Progress Caught();
};

/// The same with what was loaded. It is made from that, or from the failure that is passed on.
template <class T>
struct ProgressOf : Progress {
  ProgressOf(T result) : Progress(Success()), Result(std::move(result)) {}
  ProgressOf(Progress failure) : Progress(std::move(failure)) {}
  T Result{};
};

using GenericProgress = Progress;
using StringProgress = ProgressOf<std::string>;

}  // namespace ladle::zeph::inline manifests
