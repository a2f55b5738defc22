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

using Request = std::function<void(Speakers&)>;

/// What the game's thread shares with the one that serves the device.
struct Service {
  void run() {
    std::unique_ptr<Speakers> speakers = openAlDevice();
    std::vector<Request> now;
    std::unique_lock lock(mutex);
    while (!isEnding && state != Speakers::State::Gone) {
      lock.unlock();
      for (Request& request : now) request(*speakers);
      now.clear();
      speakers->update();
      state = speakers->state();
      lock.lock();
      wake.wait_for(lock, std::chrono::milliseconds(100), [this] { return isEnding || !waiting.empty(); });
      now.swap(waiting);
    }
    lock.unlock();
    speakers = nullptr;
    lock.lock();
    hasEnded = true;
    wake.notify_one();
  }

  std::mutex mutex;
  std::condition_variable wake;
  std::vector<Request> waiting;
  bool isEnding = false, hasEnded = false;
  std::atomic<Speakers::State> state = Speakers::State::Opening;
};

/// Hands everything on to the real speakers on their own thread. Opening a device can take a second, reading a long
/// clip some milliseconds, and the device itself lets callers wait while it mixes.
class ServedSpeakers final : public Speakers {
 public:
  ServedSpeakers() : thread_([service = service_] { service->run(); }) {}
  /// Where the system's sound has hung itself up, the thread is left to it, or the game would never end.
  ~ServedSpeakers() override {
    std::unique_lock lock(service_->mutex);
    service_->isEnding = true;
    service_->wake.notify_one();
    const bool hasEnded = service_->wake.wait_for(lock, std::chrono::seconds(1), [this] { return service_->hasEnded; });
    lock.unlock();
    hasEnded ? thread_.join() : thread_.detach();
  }

  State state() override { return service_->state; }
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
      std::lock_guard lock(service_->mutex);
      for (Request& request : asked_) service_->waiting.push_back(std::move(request));
    }
    asked_.clear();
    service_->wake.notify_one();
  }
  std::vector<float> render(double) override { return {}; }

 private:
  std::vector<Request> asked_;
  const std::shared_ptr<Service> service_ = std::make_shared<Service>();
  std::thread thread_;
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
