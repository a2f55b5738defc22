#pragma once
#include <functional>
#include <initializer_list>
#include <memory>

#include "kernel/event.hpp"
#include "kernel/link.hpp"

namespace ladle {

class Loop;

/// What a cancelled wait throws. It is no std::exception, so that "catch, log, go on" lets it pass; a `catch (...)`
/// must throw it again.
struct OperationCancelled {};

namespace detail {
class Suspension;

/// Something that a cancelled token ends at once. Stands in the token's list.
class Cancellable : public Link {
 public:
  /// Called after it has left the list.
  virtual void cancelled() = 0;

 protected:
  ~Cancellable() = default;
};

struct CancelState {
  Link waiting;
  Event<> callbacks;
  bool isCancelled = false;
  void cancel();
};

}  // namespace detail

/// Tells an operation that it should end. Copies mean the same source. One made without a source is never cancelled.
class CancelToken {
 public:
  CancelToken() = default;
  bool isCancelled() const { return state_ && state_->isCancelled; }
  void throwIfCancelled() const {
    if (isCancelled()) throw OperationCancelled{};
  }
  /// Calls back inside the call that cancels; at once when that has happened already.
  Subscription onCancelled(std::function<void()> callback) const;

  bool operator==(const CancelToken&) const = default;

 private:
  friend class CancelSource;
  friend class Lifetime;
  friend class detail::Suspension;
  explicit CancelToken(std::shared_ptr<detail::CancelState> state) : state_(std::move(state)) {}
  std::shared_ptr<detail::CancelState> state_;
};

enum class TimeKind { Game, Real };

/// Ends operations. Those that wait on its token are resumed, with OperationCancelled, inside the call of cancel().
/// The end of a source does not cancel; an owner that must not leave operations behind cancels it, or hands out its
/// own Lifetime's token.
class CancelSource {
 public:
  CancelSource();
  /// Its token is cancelled with any of these too, also when this source has gone.
  explicit CancelSource(std::initializer_list<CancelToken> parents);
  CancelSource(CancelSource&&) = default;
  CancelSource& operator=(CancelSource&&) = default;

  void cancel();
  /// Cancels in so many seconds, in an update; calling again sets the time anew.
  void cancelAfter(double seconds, TimeKind kind = TimeKind::Game);
  bool isCancelled() const { return state_->isCancelled; }
  CancelToken token() const { return CancelToken(state_); }

 private:
  std::shared_ptr<detail::CancelState> state_;
  Subscription timer_;
};

}  // namespace ladle
