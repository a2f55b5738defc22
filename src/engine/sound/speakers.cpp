#include "engine/sound/speakers.hpp"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include <sys/mman.h>
#include <unistd.h>

#include "engine/sound/openal.hpp"

namespace ladle {
namespace {

/// Hands everything on to the real speakers on their own thread. Opening a device can take a second, reading a long
/// clip some milliseconds, and the device itself lets callers wait while it mixes.
class ServedSpeakers final : public Speakers {
 public:
  ServedSpeakers() : thread_([this] { serve(); }) {}
  ~ServedSpeakers() override {
    {
      std::lock_guard lock(mutex_);
      isEnding_ = true;
    }
    wake_.notify_one();
    thread_.join();
  }

  State state() override { return state_; }
  void start(int voice, std::shared_ptr<const SoundClip> clip, double position, const Voicing& how) override {
    asked_.push_back([=](Speakers& speakers) { speakers.start(voice, clip, position, how); });
  }
  void change(int voice, const Voicing& how) override {
    asked_.push_back([=](Speakers& speakers) { speakers.change(voice, how); });
  }
  void end(int voice, Ending ending) override {
    asked_.push_back([=](Speakers& speakers) { speakers.end(voice, ending); });
  }
  void setResting(bool isResting) override {
    asked_.push_back([=](Speakers& speakers) { speakers.setResting(isResting); });
    update();  // there may be no next frame for long
  }
  void update() override {
    if (asked_.empty()) return;
    {
      std::lock_guard lock(mutex_);
      for (Request& request : asked_) waiting_.push_back(std::move(request));
    }
    asked_.clear();
    wake_.notify_one();
  }
  std::vector<float> render(double) override { return {}; }

 private:
  using Request = std::function<void(Speakers&)>;

  void serve() {
    std::unique_ptr<Speakers> speakers = openAlDevice();
    std::vector<Request> now;
    std::unique_lock lock(mutex_);
    while (!isEnding_) {
      lock.unlock();
      for (Request& request : now) request(*speakers);
      now.clear();
      speakers->update();
      state_ = speakers->state();
      lock.lock();
      if (state_ == State::Gone) return;
      wake_.wait_for(lock, std::chrono::milliseconds(100), [this] { return isEnding_ || !waiting_.empty(); });
      now.swap(waiting_);
    }
  }

  std::vector<Request> asked_;  // on the game's thread
  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<Request> waiting_;
  bool isEnding_ = false;
  std::atomic<State> state_ = State::Opening;
  std::thread thread_;  // last, for it uses the others
};

/// Older releases of the library pin a sound to the device on which it began, and can only be told by a file to let it
/// follow the player, from his speakers to his headphones.
void letSoundMove() {
  constexpr std::string_view settings = "[pulse]\nallow-moves = true\n";
  static const int file = memfd_create("sound settings", MFD_CLOEXEC);
  if (file >= 0 && pwrite(file, settings.data(), settings.size(), 0) == ssize_t(settings.size()))
    setenv("ALSOFT_CONF", ("/proc/self/fd/" + std::to_string(file)).c_str(), 0);
}

}  // namespace

std::unique_ptr<Speakers> Speakers::open() {
  // Both are read on the other thread, where setting them would not be safe.
  setenv("ALSOFT_LOGLEVEL", "0", 0);  // the library complains in its own words
  letSoundMove();
  return std::make_unique<ServedSpeakers>();
}

std::unique_ptr<Speakers> Speakers::toMemory() {
  return openAlMemory();
}

}  // namespace ladle
