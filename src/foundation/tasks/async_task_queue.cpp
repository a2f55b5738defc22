/*
 * Runs queued jobs one after another in a coroutine: preparations, then the waiting jobs, then the
 * clean-up. Start, Continue and Enqueue all go through AttemptStart, which begins a sequence only
 * when none runs, and currentTask_ marks the phase. Each job travels with the Completion that its
 * caller awaits. Run turns failure and cancellation into false, which stops the loop.
 */
#include "foundation/tasks/async_task_queue.hpp"

#include "foundation/logging/logger.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline util {

struct AsyncTaskQueue::QueueTaskWrapper {
  explicit QueueTaskWrapper(AsyncTaskQueue::QueueTask task) : queueTask(std::move(task)) {}
  /// Nobody waits for ever for a job that was dropped.
  ~QueueTaskWrapper() {
    // The end is copied into the posted call because this object is gone when it runs.
    if (!end.isDone()) Loop::post([end = end]() mutable { end.cancel(); });
  }
  QueueTaskWrapper(const QueueTaskWrapper&) = delete;
  QueueTaskWrapper& operator=(const QueueTaskWrapper&) = delete;

  AsyncTaskQueue::QueueTask queueTask;
  Completion<> end;
};

AsyncTaskQueue::AsyncTaskQueue(IZephLogger& logger) : logger_(logger) {}
AsyncTaskQueue::~AsyncTaskQueue() = default;

void AsyncTaskQueue::Start() {
  if (IsRunning()) return;
  isEnabled_ = true;
  AttemptStart();
}

Task<> AsyncTaskQueue::StartWhenAble() {
  co_await nextFrameWhen([this] { return !IsRunning(); });
  Start();
}

Completion<> AsyncTaskQueue::Enqueue(QueueTask task) {
  Completion<> end = taskQueue_.emplace_back(std::make_unique<QueueTaskWrapper>(std::move(task)))->end;
  AttemptStart();
  return end;
}

void AsyncTaskQueue::ClearQueue() {
  taskQueue_.clear();
}

void AsyncTaskQueue::Continue() {
  isPaused_ = false;
  AttemptStart();
}

void AsyncTaskQueue::Kill() {
  isEnabled_ = isPaused_ = false;
  ClearQueue();
  if (cts_) cts_->cancel();
}

void AsyncTaskQueue::AttemptStart() {
  if (isEnabled_ && !isPaused_ && !IsRunning() && !taskQueue_.empty()) EnactQueue().forget();
}

Task<> AsyncTaskQueue::EnactQueue() {
  bool isFine = true;
  if (!prepAction_.empty()) {
    currentTask_ = TaskType::Prep;
    isFine = co_await Run([this] { return Prepare(); });
  }
  currentTask_ = TaskType::Task;
  while (isFine && isEnabled_ && !isPaused_ && !taskQueue_.empty()) {
    auto job = std::move(taskQueue_.front());
    // Taken out before it runs, so ClearQueue and Count deal with waiting jobs only.
    taskQueue_.pop_front();
    cts_.emplace();
    // One token goes to the job and to Run, so Kill reaches both.
    isFine = co_await Run([&job, token = cts_->token()] { return job->queueTask(token); }, cts_->token());
    cts_.reset();
    // Failed and cancelled jobs are completed too, so their callers do not wait on.
    Complete(std::move(job)).forget();
  }
  if (cleanAction_) {
    currentTask_ = TaskType::Clean;
    co_await Run(cleanAction_);
  }
  // Must be None before AttemptStart, which does nothing while IsRunning is true.
  currentTask_ = TaskType::None;
  if (isFine) AttemptStart();  // for what came during the clean-up
}

Task<> AsyncTaskQueue::Prepare() {
  std::optional<Task<>> last;
  for (std::size_t i = 0; i < prepAction_.size(); ++i) last.emplace(prepAction_[i]());
  // There is a last one: EnactQueue calls this only when prepAction_ is not empty.
  co_await std::move(*last);
}

/// Whether it came to its own end. A failure is logged.
Task<bool> AsyncTaskQueue::Run(std::function<Task<>()> action, CancelToken token) {
  try {
    co_return co_await action().endedBy(token).quietly();
  } catch (const OperationCancelled&) {
    co_return false;
  } catch (...) {
    logger_.E("An error has occured while executing a task in AsyncTaskQueue: \n" +
              console::trace(std::current_exception()));
    console::report(std::current_exception(), "running a queued task");
    co_return false;
  }
}

/// Whoever waits for the job goes on in a frame of its own, and not in the middle of the queue's work.
Task<> AsyncTaskQueue::Complete(std::unique_ptr<QueueTaskWrapper> job) {
  co_await nextFrame();
  job->end.set();
}

}  // namespace ladle::zeph::inline util
