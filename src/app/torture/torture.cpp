/*
 * Starts the game in a child process again and again, kills it after a random wait, and reads from
 * a diary in shared memory what it did and what it had loaded. A fault in the diary, or a game
 * that ends by itself, becomes an exception. The seed fixes the waits, but not how far the game
 * gets in them.
 */
#include "app/torture/torture.hpp"

#include <chrono>
#include <csignal>
#include <new>
#include <stdexcept>
#include <thread>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/torture/subject.hpp"
#include "kernel/console.hpp"
#include "kernel/random.hpp"

namespace ladle {
namespace {

/// A diary in memory that this process shares with those it starts.
class SharedDiary {
 public:
  // Mapped as shared before any fork, so that what a child writes is seen here and outlasts its
  // death.
  SharedDiary() : place_(mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) {
    if (place_ == MAP_FAILED) throw std::runtime_error("no memory to share");
    new (place_) Diary;
  }
  ~SharedDiary() { munmap(place_, sizeof(Diary)); }
  SharedDiary(const SharedDiary&) = delete;
  SharedDiary& operator=(const SharedDiary&) = delete;
  Diary* operator->() { return static_cast<Diary*>(place_); }
  Diary& operator*() { return *static_cast<Diary*>(place_); }

 private:
  void* place_;
};

void sleep(double seconds) {
  std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

/// False when it has ended by itself, which it never should.
bool isAlive(pid_t game) {
  // Zero means that it still runs. Once it has ended, the first call collects it and later ones
  // fail with -1, which is false as well.
  return waitpid(game, nullptr, WNOHANG) == 0;
}

}  // namespace

TortureFigures torture(const Torment& torment) {
  TortureFigures figures;
  SharedDiary diary;
  Random random(torment.seed);
  // One game more than there are kills: each shows what the kill before it left behind, and the
  // last is there for the final kill.
  for (; figures.kills <= torment.kills; ++figures.kills) {
    diary->isSaving = diary->usedBackup = false;
    diary->loaded = -1;
    pid_t game = fork();
    if (game < 0) throw std::runtime_error("no game could be started");
    if (game == 0) {
      console::setEcho(console::Echo::Off);
      saveForEver(torment, *diary);
      // The child must never go on with the parent's loop, nor run its destructors.
      _exit(1);
    }
    // More saves begun than done means that the game before was killed in the middle of one.
    bool wasHit = diary->begun > diary->done;
    const long done = diary->done;
    // Never the last game, which has to get as far as loading.
    bool isKilledEarly = figures.kills < torment.kills && random.chance(0.1);  // maybe while it still loads
    while (!isKilledEarly && isAlive(game) && !diary->isSaving) sleep(0.0002);
    sleep(random.between(0.f, 0.05f));
    if (!isAlive(game))
      throw std::runtime_error("after " + std::to_string(figures.kills) +
                               " kills: " + (diary->fault[0] ? diary->fault : "the game has crashed"));
    kill(game, SIGKILL);
    // Waits until it is really gone, so that it no longer writes when the diary is read and reset.
    waitpid(game, nullptr, 0);
    figures.duringSaves += wasHit;
    figures.fromBackups += diary->usedBackup;
    // The interrupted save did not count, and the game came up with the one finished before it.
    figures.oneSaveOld += wasHit && diary->loaded == done;
  }
  --figures.kills;  // the last game only looked
  figures.saves = diary->done;
  figures.cloudSaves = diary->cloudDone / 3;
  return figures;
}

}  // namespace ladle
