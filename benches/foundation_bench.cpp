/*
 * Measures logging, the task queue and AES encryption. logLine and queuedJob use Logged, a
 * container with a logger that is given a temporary folder, which is removed when the benchmark
 * ends. queuedJob runs one frame of the loop after each hundred jobs, and counts jobs rather than
 * frames.
 */
#include <filesystem>

#include <benchmark/benchmark.h>

#include "foundation/files/crypto.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/logging/logger_installer.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

struct Folder {
  std::string path = std::filesystem::temp_directory_path() / "ladle-bench";
  ~Folder() { std::filesystem::remove_all(path); }
};

struct Logged {
  Logged() { container.install<ZephLoggerInstaller>(LoggerSettings(), folder.path); }
  // Stands before the container, so it is destroyed after it: the logger is gone when the folder
  // is removed.
  Folder folder;
  Container container;
};

/// What the caller pays; the disk's part is another thread's.
void logLine(benchmark::State& state) {
  Logged logged;
  auto& log = logged.container.get<IZephLogger>();
  int line = 0;
  for (auto _ : state) log.I("{0} guests wait at the {1}", {++line, "bar"});
}
BENCHMARK(logLine);

struct Cook : Lifetime {
  Task<> cook(CancelToken, int) { co_return; }
};

void queuedJob(benchmark::State& state) {
  Loop loop(std::make_unique<VirtualClock>());
  Logged logged;
  auto queue = makeOwned<AsyncTaskQueue>(logged.container.get<IZephLogger>());
  auto cook = makeOwned<Cook>();
  queue->Start();
  auto job = [&](CancelToken token, int order) { return cook->cook(token, order); };
  constexpr int perFrame = 100;
  for (auto _ : state) {
    for (int order = 0; order < perFrame; ++order) queue->Enqueue(job, order);
    loop.frame();
  }
  state.SetItemsProcessed(state.iterations() * perFrame);
}
BENCHMARK(queuedJob);

void encrypt300Kilobytes(benchmark::State& state) {
  // The key has 32 bytes and the vector 16, the length of one AES block. Round brackets make these
  // numbers sizes; braces would list values.
  Bytes save(300'000, 'x'), key(32, 1), vector(16, 2);
  for (auto _ : state) benchmark::DoNotOptimize(Crypto::EncryptAes(save, key, vector));
}
BENCHMARK(encrypt300Kilobytes)->Unit(benchmark::kMicrosecond);

}  // namespace
