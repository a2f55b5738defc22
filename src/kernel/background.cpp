/*
 * Runs work away from the caller and hands its `done` to the loop. A loop that is InStep has the
 * work run at once on the calling thread; otherwise it joins one queue, from which the pool's
 * threads take it in order.
 */
#include "kernel/background.hpp"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "kernel/loop.hpp"

namespace ladle::detail {
namespace {

struct Work {
  std::function<void()> work, done;
};

/// Two threads, started when first needed. They finish their queue before the program ends.
class Pool {
 public:
  ~Pool() {
    {
      std::lock_guard lock(mutex_);
      isEnding_ = true;
    }
    wake_.notify_all();
    for (auto& thread : threads_) thread.join();
  }
  void add(Work work) {
    {
      std::lock_guard lock(mutex_);
      queue_.push_back(std::move(work));
      // A thread is added only when the work outnumbers the threads: one busy and one queued give
      // 1 < 1 + 1, one idle gives 1 < 1 + 0.
      if (threads_.size() < 2 && threads_.size() < queue_.size() + busy_) threads_.emplace_back([this] { serve(); });
    }
    wake_.notify_one();
  }

 private:
  void serve() {
    std::unique_lock lock(mutex_);
    for (;;) {
      wake_.wait(lock, [this] { return isEnding_ || !queue_.empty(); });
      if (queue_.empty()) return;
      Work now = std::move(queue_.front());
      queue_.pop_front();
      ++busy_;
      lock.unlock();
      now.work();
      // Drops what the work holds before `done` is posted, so that anything both share is not
      // released last on this thread.
      now.work = nullptr;
      Loop::post(std::move(now.done));
      lock.lock();
      --busy_;
    }
  }
  std::mutex mutex_;
  std::condition_variable wake_;
  std::deque<Work> queue_;
  std::vector<std::thread> threads_;
  std::size_t busy_ = 0;
  bool isEnding_ = false;
};

}  // namespace

void runInBackground(std::function<void()> work, std::function<void()> done) {
  if (Loop::exists() && Loop::current().background() == Loop::Background::InStep) {
    work();
    return Loop::post(std::move(done));
  }
  static Pool pool;
  pool.add({std::move(work), std::move(done)});
}

}  // namespace ladle::detail
