#pragma once
#include <concepts>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "kernel/lifetime.hpp"
#include "kernel/loop.hpp"

namespace ladle {

template <class T>
class Task;

namespace detail {

class TaskHold;
class Suspension;
enum class Quiet : bool { No, Yes };

/// The part of a running task that does not depend on its result. It stands in its owner's list, and ends with it.
class Frame : public Link {
 public:
  void resume();
  void destroy() { handle_.destroy(); }

  /// An owner that is ending is refused here, before there is a frame. Were it the constructor that throws, clang's
  /// unoptimised code would keep the exception in the frame that it has just freed.
  template <class... Parameters>
  static void* operator new(std::size_t size, const Lifetime& owner, const Parameters&...) {
    return allocate(size, owner);
  }
  static void operator delete(void* frame) { ::operator delete(frame); }

 protected:
  explicit Frame(const Lifetime& owner);
  ~Frame();

  struct Final {
    bool await_ready() noexcept { return false; }
    void await_resume() noexcept {}
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> handle) noexcept {
      return static_cast<Frame&>(handle.promise()).finish();
    }
  };

 public:
  std::suspend_never initial_suspend() noexcept { return {}; }
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() { failure_ = std::current_exception(); }

 protected:
  std::coroutine_handle<> handle_;
  std::exception_ptr failure_;

 private:
  friend class Suspension;
  friend class TaskHold;
  template <class, Quiet>
  friend class TaskAwaiter;
  static void* allocate(std::size_t size, const Lifetime& owner);
  void enter();
  void leave();
  std::coroutine_handle<> finish() noexcept;

  const Lifetime* owner_;
  TaskHold* holder_ = nullptr;
  Suspension* awaiter_ = nullptr;
  std::weak_ptr<CancelState> answered_;  // the token whose cancellation a quiet wait has told already
  bool isRunning_ = false;
};

/// What a coroutine stands in while it waits: it lives in the coroutine's frame, in the list of whatever resumes it,
/// and in the list of the token that may end the wait.
class Suspension : public Poll {
 public:
  bool isDue() override { return true; }
  void go() final;
  /// Resumes in the next update, with OperationCancelled.
  void cancelSoon();
  /// Leaves all lists; whoever calls this resumes the handle at once.
  std::coroutine_handle<> takeUp();

 protected:
  Suspension(CancelToken token, Quiet quiet) : token_(std::move(token)), quiet_(quiet) {}
  ~Suspension() = default;
  /// False when the token is cancelled already: then the coroutine goes straight on to settle().
  bool begin(Frame& frame);
  /// For await_resume: throws what ended the wait. False when it was cancelled and asked to be quiet.
  bool settle();
  void fail(std::exception_ptr failure) { failure_ = std::move(failure); }

 private:
  friend class TaskHold;
  struct Tie final : Cancellable {
    Suspension* wait = nullptr;
    void cancelled() override;
  };
  Tie tie_;
  CancelToken token_;
  Frame* frame_ = nullptr;
  std::exception_ptr failure_;
  Quiet quiet_;
  bool isCancelled_ = false;
};

/// What a Task<T> is to its frame: the one who may await it.
class TaskHold {
 public:
  TaskHold(TaskHold&& other) noexcept;
  TaskHold& operator=(TaskHold&&) = delete;
  bool isDone() const { return !frame_ || frame_->handle_.done(); }

 protected:
  explicit TaskHold(Frame& frame) : frame_(&frame) { frame.holder_ = this; }
  ~TaskHold();
  void setAwaiter(Suspension* awaiter) {
    if (frame_) frame_->awaiter_ = awaiter;
  }
  /// Throws the task's failure, or OperationCancelled if its owner has ended.
  Frame& finished();

  Frame* frame_;  // none once its owner has ended it

 private:
  friend class Frame;
};

template <class T>
struct Outcome {
  std::optional<T> value;
  template <class U>
  void return_value(U&& result) {
    value.emplace(std::forward<U>(result));
  }
};
template <>
struct Outcome<void> {
  void return_void() {}
};

template <class T>
struct QuietAnswer {
  using type = std::optional<T>;
};
template <>
struct QuietAnswer<void> {
  using type = bool;
};
/// A quiet wait answers whether it came through: with an optional value, or with true where there is none.
template <class T, Quiet quiet>
using Answer = std::conditional_t<quiet == Quiet::No, T, typename QuietAnswer<T>::type>;

template <class T, Quiet quiet>
class TaskAwaiter final : public Suspension {
 public:
  TaskAwaiter(Task<T> task, CancelToken token) : Suspension(std::move(token), quiet), task_(std::move(task)) {}
  bool await_ready() const { return task_.isDone(); }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> handle) {
    if (!begin(handle.promise())) return false;
    task_.setAwaiter(this);
    return true;
  }
  Answer<T, quiet> await_resume() {
    task_.setAwaiter(nullptr);
    if constexpr (quiet == Quiet::No) {
      settle();
      return result();
    } else {
      if (!settle()) return {};
      try {
        if constexpr (std::is_void_v<T>) {
          result();
          return true;
        } else {
          return result();
        }
      } catch (const OperationCancelled&) {
        return {};
      }
    }
  }

 private:
  T result() {
    Frame& frame = task_.finished();
    if constexpr (!std::is_void_v<T>) return std::move(*static_cast<typename Task<T>::promise_type&>(frame).value);
  }
  Task<T> task_;
};

template <class T, Quiet quiet>
struct TaskWait {
  Task<T> task;
  CancelToken token;
  TaskAwaiter<T, quiet> operator co_await() && { return {std::move(task), std::move(token)}; }
  [[nodiscard]] TaskWait<T, Quiet::Yes> quietly() && { return {std::move(task), std::move(token)}; }
};

}  // namespace detail

/// A long action: a coroutine that is a member function of an object with a Lifetime (or whose first parameter is
/// one), and that ends with it. It starts at once and runs to its first real wait, on the main thread.
///
///   Task<> Waiter::serve(Order order) {            // parameters by value: references dangle after the first wait
///     co_await walker_.goTo(order.place);          // a task that is done already does not yield
///     co_await seconds(0.5);
///   }
///
/// One awaits it, `co_await std::move(task)`; several would wait on a Completion. Or nobody does: `forget()`, and a
/// failure goes to the console. A task whose object is ending cannot start: the call throws OperationCancelled.
template <class T = void>
class [[nodiscard]] Task : private detail::TaskHold {
 public:
  struct promise_type final : detail::Frame, detail::Outcome<T> {
    template <std::derived_from<Lifetime> Owner, class... Parameters>
    explicit promise_type(const Owner& owner, const Parameters&...) : Frame(owner) {}
    Task get_return_object() {
      handle_ = std::coroutine_handle<promise_type>::from_promise(*this);
      return Task(*this);
    }
  };

  Task(Task&&) noexcept = default;

  using TaskHold::isDone;
  /// Lets it run on by itself.
  void forget() && {}

  detail::TaskAwaiter<T, detail::Quiet::No> operator co_await() && { return {std::move(*this), CancelToken()}; }
  /// Awaited so, the wait ends when the token is cancelled, while the task itself runs on.
  [[nodiscard]] detail::TaskWait<T, detail::Quiet::No> endedBy(CancelToken token) && {
    return {std::move(*this), std::move(token)};
  }
  /// Awaited so, a cancellation is an answer (false, or an empty optional) and no exception.
  [[nodiscard]] detail::TaskWait<T, detail::Quiet::Yes> quietly() && { return {std::move(*this), CancelToken()}; }

 private:
  template <class, detail::Quiet>
  friend class detail::TaskAwaiter;
  explicit Task(detail::Frame& frame) : TaskHold(frame) {}
};

}  // namespace ladle
