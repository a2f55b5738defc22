/*
 * Forks a process for a given piece of work and controls it with signals, while shared mappings
 * made before the fork carry data between the two.
 */
#include "app/power_cuts/victim.hpp"

#include <chrono>
#include <csignal>
#include <ctime>
#include <stdexcept>
#include <thread>

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "kernel/console.hpp"

namespace ladle {

Victim::Victim(const std::function<void()>& life) : process_(fork()) {
  if (process_ < 0) throw std::runtime_error("no game could be started");
  if (process_ > 0) return;
  // If the parent dies, the child goes with it.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  console::setEcho(console::Echo::Off);
  life();
  // Leaves without the destructors and exit handlers that the child has copied from its parent.
  _exit(1);
}

bool Victim::hasEnded() {
  // Also collects the dead child, after which its number must not be used again; hence the 0.
  if (process_ && waitpid(process_, nullptr, WNOHANG) != 0) process_ = 0;
  return !process_;
}

double Victim::work() const {
  clockid_t clock;
  timespec time{};
  if (clock_getcpuclockid(process_, &clock) == 0) clock_gettime(clock, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

void Victim::stop() {
  kill(process_, SIGSTOP);
  // The signal may take effect later, so wait until the child really stands still.
  waitpid(process_, nullptr, WUNTRACED);
}

void Victim::goOn() {
  kill(process_, SIGCONT);
}

void Victim::cut() {
  if (hasEnded()) return;
  kill(process_, SIGKILL);
  waitpid(process_, nullptr, 0);
  process_ = 0;
}

void* sharedMemory(std::size_t size) {
  void* place = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (place == MAP_FAILED) throw std::runtime_error("no memory to share");
  return place;
}

void freeSharedMemory(void* place, std::size_t size) {
  munmap(place, size);
}

void sleepFor(double seconds) {
  std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

}  // namespace ladle
