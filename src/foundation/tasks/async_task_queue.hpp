#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/forward.hpp"
#include "kernel/completion.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::zeph::inline util {

/// Runs jobs strictly one after another. Each owner has a queue of its own; it runs nothing before Start().
///
///   queue->AddBeforeEachSequencePrepAction([this] { return LoadCanvas(); });
///   queue->Start();
///   queue->Enqueue([this](CancelToken token, Reward reward) { return Show(token, reward); }, reward);
///
/// A sequence is what runs without a break: the preparations, the jobs that wait, the clean-up. It also ends after a
/// job that failed or was cancelled; the jobs behind that one wait until the next call that starts something.
class AsyncTaskQueue final : public Lifetime {
 public:
  using QueueTask = std::function<Task<>(CancelToken token)>;
  using PrepAction = std::function<Task<>()>;
  using CleanAction = std::function<Task<>()>;

  INJECTED(AsyncTaskQueue, (IZephLogger & logger));
  ~AsyncTaskQueue();

  bool IsEnabled() const { return isEnabled_; }
  bool IsPaused() const { return isPaused_; }
  bool IsRunning() const { return currentTask_ != TaskType::None; }
  bool IsRunningPrepAction() const { return currentTask_ == TaskType::Prep; }
  bool IsRunningTaskAction() const { return currentTask_ == TaskType::Task; }
  bool IsRunningCleanAction() const { return currentTask_ == TaskType::Clean; }
  /// Jobs that wait.
  std::size_t Count() const { return taskQueue_.size(); }
  std::size_t CountWithActiveTask() const { return Count() + (IsRunningTaskAction() ? 1 : 0); }

  /// Does nothing while a sequence runs.
  void Start();
  /// Starts when no sequence runs, in the next frame at the earliest.
  Task<> StartWhenAble();

  /// All of them are called, in this order; the first job waits for the last one.
  void AddBeforeEachSequencePrepAction(PrepAction action) { prepAction_.push_back(std::move(action)); }
  /// Replaces the one before.
  void AddAfterSequenceOverAction(CleanAction action) { cleanAction_ = std::move(action); }

  /// Whoever awaits the answer goes on in the frame after the job's end, also when it has failed. For a job that was
  /// dropped before it ran, that is a cancellation.
  Completion<> Enqueue(QueueTask task);
  /// With arguments that are kept until the job runs.
  template <class Function, class First, class... More>
  Completion<> Enqueue(Function task, First first, More... more) {
    return Enqueue([task = std::move(task), first = std::move(first), ... more = std::move(more)](CancelToken token) {
      return task(std::move(token), first, more...);
    });
  }

  /// The running job goes on.
  void ClearQueue();
  /// The sequence ends after the running job.
  void Pause() { isPaused_ = true; }
  void Continue();
  /// Drops all jobs, also the running one, until the next Start().
  void Kill();

 private:
  enum class TaskType { None, Prep, Task, Clean };
  struct QueueTaskWrapper;

  void AttemptStart();
  Task<> EnactQueue();
  Task<> Prepare();
  Task<bool> Run(std::function<Task<>()> action, CancelToken token = {});
  Task<> Complete(std::unique_ptr<QueueTaskWrapper> job);

  std::deque<std::unique_ptr<QueueTaskWrapper>> taskQueue_;
  bool isEnabled_ = false, isPaused_ = false;
  std::optional<CancelSource> cts_;  // of the running job
  IZephLogger& logger_;
  TaskType currentTask_ = TaskType::None;
  std::vector<PrepAction> prepAction_;
  CleanAction cleanAction_;
};

}  // namespace ladle::zeph::inline util
