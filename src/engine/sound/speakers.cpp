#include "engine/sound/speakers.hpp"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <future>
#include <map>
#include <mutex>

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include "engine/sound/clip.hpp"

namespace ladle {
namespace {

constexpr int memoryRate = 48000;
constexpr double longClip = 2;  // seconds; longer ones are read on another thread
// The library holds a lock while it takes samples in, and the main thread would wait for it. So a clip goes there in
// pieces of 64 KB, which a source plays in one go.
constexpr std::size_t pieceSize = 32768;

/// The device and its one context; nothing where there is none.
struct Opened {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;

  Opened() = default;
  Opened(ALCdevice* device, std::vector<ALCint> attributes) : device(device) {
    attributes.insert(attributes.end(), {ALC_HRTF_SOFT, ALC_FALSE, 0});
    if (device) context = alcCreateContext(device, attributes.data());
    if (context) alcMakeContextCurrent(context);
  }
  void close() {
    if (context && alcGetCurrentContext() == context) alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);  // with all its sources
    if (device) alcCloseDevice(device);       // with all its buffers
  }
};

class OpenAl final : public Speakers {
 public:
  explicit OpenAl(std::future<Opened> opening) : opening_(std::move(opening)) {}
  explicit OpenAl(Opened memory) : opened_(memory), isMemory_(true) {}

  ~OpenAl() override {
    if (opening_.valid()) opened_ = opening_.get();
    for (auto& [clip, buffer] : buffers_)
      if (buffer.reading.valid()) buffer.reading.wait();
    opened_.close();
  }

  State state() override {
    if (opening_.valid()) {
      if (!isReady(opening_)) return State::Opening;
      opened_ = opening_.get();
    }
    ALCint isConnected = ALC_TRUE;
    if (opened_.context) alcGetIntegerv(opened_.device, ALC_CONNECTED, 1, &isConnected);
    return opened_.context && isConnected ? State::Ready : State::Gone;
  }

  int start(const std::shared_ptr<const SoundClip>& clip, double position, const Voicing& how) override {
    const std::vector<ALuint>* pieces = piecesOf(clip);
    ALuint source = pieces ? freeSource() : 0;
    if (!source) return 0;
    alSourceQueueBuffers(source, ALsizei(pieces->size()), pieces->data());
    alSourcef(source, AL_SEC_OFFSET, float(position));
    change(int(source), how);
    alSourcePlay(source);
    return int(source);
  }

  void change(int voice, const Voicing& how) override {
    auto source = ALuint(voice);
    alSourcef(source, AL_GAIN, how.volume);
    alSourcef(source, AL_PITCH, how.pitch);
    alSourcei(source, AL_LOOPING, how.loops);
  }

  void end(int voice, Ending ending) override {
    auto source = ALuint(voice);
    alSourcei(source, AL_LOOPING, AL_FALSE);
    if (ending == Ending::Cut) alSourcef(source, AL_GAIN, 0);
    ending_.push_back({source, ending, offset(source)});
  }

  void setResting(bool isResting) override {
    auto set = function<void (*)(ALCdevice*)>(isResting ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT");
    if (set) set(opened_.device);
  }

  void update() override {
    std::erase_if(ending_, [this](const EndingSource& one) {
      // A cut one goes when the device has played its way down to silence.
      bool isOver = state(one.source) != AL_PLAYING ||
                    (one.ending == Ending::Cut && std::abs(offset(one.source) - one.since) > 0.05f);
      if (isOver) retire(one.source);
      return isOver;
    });
    for (auto& [clip, buffer] : buffers_)
      if (buffer.reading.valid() && isReady(buffer.reading)) buffer.pieces = buffer.reading.get();
    std::erase_if(buffers_, [](auto& entry) {
      auto& [clip, buffer] = entry;
      if (!clip.expired()) return false;
      alDeleteBuffers(ALsizei(buffer.pieces.size()), buffer.pieces.data());
      return alGetError() == AL_NO_ERROR;  // it stays as long as one of its last sounds rings
    });
  }

  std::vector<float> render(double seconds) override {
    auto render = function<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    if (!render || !isMemory_) return {};
    std::vector<float> samples(std::size_t(seconds * memoryRate) * 2);
    render(opened_.device, samples.data(), ALCsizei(samples.size() / 2));
    return samples;
  }

 private:
  struct Buffer {
    std::vector<ALuint> pieces;
    std::future<std::vector<ALuint>> reading;
  };
  struct EndingSource {
    ALuint source;
    Ending ending;
    float since;
  };

  template <class Result>
  static bool isReady(const std::future<Result>& future) {
    return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  }
  template <class Function>
  Function function(const char* name) {
    return reinterpret_cast<Function>(alcGetProcAddress(opened_.device, name));
  }

  static float offset(ALuint source) {
    float seconds = 0;
    alGetSourcef(source, AL_SEC_OFFSET, &seconds);
    return seconds;
  }
  static ALint state(ALuint source) {
    ALint state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state;
  }

  static std::vector<ALuint> read(const SoundClip& clip) {
    std::vector<std::int16_t> samples = clip.samples();
    std::vector<ALuint> pieces((samples.size() + pieceSize - 1) / pieceSize);
    alGenBuffers(ALsizei(pieces.size()), pieces.data());
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      std::size_t start = i * pieceSize, size = std::min(pieceSize, samples.size() - start);
      alBufferData(pieces[i], AL_FORMAT_STEREO16, &samples[start], ALsizei(size * 2), clip.rate());
    }
    return pieces;
  }

  const std::vector<ALuint>* piecesOf(const std::shared_ptr<const SoundClip>& clip) {
    Buffer& buffer = buffers_[clip];
    if (!buffer.pieces.empty()) return &buffer.pieces;
    if (clip->length() <= longClip)
      buffer.pieces = read(*clip);
    else if (!buffer.reading.valid())
      buffer.reading = std::async(std::launch::async, [clip] { return read(*clip); });
    return buffer.pieces.empty() ? nullptr : &buffer.pieces;
  }

  ALuint freeSource() {
    if (!free_.empty()) {
      ALuint source = free_.back();
      free_.pop_back();
      return source;
    }
    ALuint source = 0;
    alGenSources(1, &source);
    if (!source) return 0;
    alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);  // left is left, whatever the device likes to do
    alSourcef(source, AL_MAX_GAIN, 16);
    return source;
  }
  void retire(ALuint source) {
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    free_.push_back(source);
  }

  std::future<Opened> opening_;
  Opened opened_;
  bool isMemory_ = false;
  std::map<std::weak_ptr<const SoundClip>, Buffer, std::owner_less<>> buffers_;
  std::vector<ALuint> free_;
  std::vector<EndingSource> ending_;
};

void sayNothing(const char*, int, const char*, int, const char*, ...) {}

/// Libraries below print a page when there is no device. One line of ours says it better.
void quietLibraries() {
  setenv("ALSOFT_LOGLEVEL", "0", 0);
  void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
  void* set = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
  if (set) reinterpret_cast<int (*)(decltype(&sayNothing))>(set)(&sayNothing);
}

}  // namespace

std::unique_ptr<Speakers> Speakers::open() {
  static std::once_flag once;
  std::call_once(once, quietLibraries);
  return std::make_unique<OpenAl>(std::async(std::launch::async, [] { return Opened(alcOpenDevice(nullptr), {}); }));
}

std::unique_ptr<Speakers> Speakers::toMemory() {
  auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
  return std::make_unique<OpenAl>(Opened(
      open ? open(nullptr) : nullptr,
      {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, memoryRate}));
}

}  // namespace ladle
