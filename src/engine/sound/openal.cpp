#include "engine/sound/openal.hpp"

#include <cmath>
#include <cstdlib>
#include <map>
#include <mutex>
#include <utility>

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <dlfcn.h>

#include "engine/sound/clip.hpp"
#include "engine/sound/speakers.hpp"

namespace ladle {
namespace {

constexpr float filterPitch = 5000;  // hertz

class OpenAl final : public Speakers {
 public:
  enum class Kind { Device, Memory };

  OpenAl(ALCdevice* device, Kind kind) : device_(device), kind_(kind) {
    std::vector<ALCint> attributes = {ALC_HRTF_SOFT, ALC_FALSE};
    if (kind == Kind::Memory) {
      attributes.insert(attributes.end(), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                           ALC_FLOAT_SOFT, ALC_FREQUENCY, memoryRate});
    }
    attributes.push_back(0);
    if (device_) context_ = alcCreateContext(device_, attributes.data());
    if (!context_) return;
    alcMakeContextCurrent(context_);
    makeFilter();
  }

  ~OpenAl() override {
    if (context_ && alcGetCurrentContext() == context_) alcMakeContextCurrent(nullptr);
    if (context_) alcDestroyContext(context_);  // with all its sources
    if (device_) alcCloseDevice(device_);       // with all its buffers and filters
  }

  State state() override {
    ALCint isConnected = ALC_TRUE;
    if (context_) alcGetIntegerv(device_, ALC_CONNECTED, 1, &isConnected);
    return context_ && isConnected ? State::Ready : State::Gone;
  }

  void start(int voice, std::shared_ptr<const SoundClip> clip, double position, const Voicing& how) override {
    ALuint source = freeSource();
    if (!source) return;
    voices_[voice] = source;
    alSourcei(source, AL_BUFFER, ALint(bufferOf(clip)));
    alSourcef(source, AL_SEC_OFFSET, float(position));
    change(voice, how);
    alSourcePlay(source);
  }

  void change(int voice, const Voicing& how) override {
    auto found = voices_.find(voice);
    if (found == voices_.end()) return;
    alSourcef(found->second, AL_GAIN, how.volume);
    alSourcef(found->second, AL_PITCH, how.pitch);
    alSourcei(found->second, AL_LOOPING, how.loops);
    muffle(found->second, how.lowPass);
  }

  void end(int voice, Ending ending) override {
    auto found = voices_.find(voice);
    if (found == voices_.end()) return;
    ALuint source = found->second;
    voices_.erase(found);
    alSourcei(source, AL_LOOPING, AL_FALSE);
    if (ending == Ending::Cut) alSourcef(source, AL_GAIN, 0);
    ending_.push_back({source, ending, offset(source)});
  }

  void setResting(bool isResting) override {
    auto set = function<void (*)(ALCdevice*)>(isResting ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT");
    if (set) set(device_);
  }

  void update() override {
    if (!context_) return;
    std::erase_if(ending_, [this](const EndingSource& one) {
      // A cut one goes when the device has played its way down to silence.
      bool isOver = state(one.source) != AL_PLAYING ||
                    (one.ending == Ending::Cut && std::abs(offset(one.source) - one.since) > 0.05f);
      if (isOver) retire(one.source);
      return isOver;
    });
    std::erase_if(buffers_, [](auto& entry) {
      auto& [clip, buffer] = entry;
      if (!clip.expired()) return false;
      alDeleteBuffers(1, &buffer);
      return alGetError() == AL_NO_ERROR;  // it stays as long as one of its last sounds rings
    });
  }

  std::vector<float> render(double seconds) override {
    auto render = function<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    if (!render || kind_ != Kind::Memory) return {};
    std::vector<float> samples(std::size_t(seconds * memoryRate) * 2);
    render(device_, samples.data(), ALCsizei(samples.size() / 2));
    return samples;
  }

 private:
  struct EndingSource {
    ALuint source;
    Ending ending;
    float since;
  };

  template <class Function>
  Function function(const char* name) {
    return reinterpret_cast<Function>(alcGetProcAddress(device_, name));
  }

  void makeFilter() {
    auto make = reinterpret_cast<LPALGENFILTERS>(alGetProcAddress("alGenFilters"));
    auto setKind = reinterpret_cast<LPALFILTERI>(alGetProcAddress("alFilteri"));
    setFilter_ = reinterpret_cast<LPALFILTERF>(alGetProcAddress("alFilterf"));
    if (!make || !setKind || !setFilter_) return;
    make(1, &filter_);
    setKind(filter_, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
  }
  /// The library's filter has no cutoff, only a gain at one high pitch: it gets what the cutoff would leave there.
  /// A source takes a copy of the filter, so one serves all.
  void muffle(ALuint source, float cutoff) {
    if (!filter_) return;
    setFilter_(filter_, AL_LOWPASS_GAINHF, 1 / std::sqrt(1 + std::pow(filterPitch / cutoff, 4.f)));
    alSourcei(source, AL_DIRECT_FILTER, cutoff < Voicing::open ? ALint(filter_) : AL_FILTER_NULL);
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

  ALuint bufferOf(const std::shared_ptr<const SoundClip>& clip) {
    ALuint& buffer = buffers_[clip];
    if (buffer) return buffer;
    std::vector<std::int16_t> samples = clip->samples();
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), ALsizei(samples.size() * 2), clip->rate());
    return buffer;
  }

  ALuint freeSource() {
    ALuint source = 0;
    if (!free_.empty()) {
      source = free_.back();
      free_.pop_back();
      return source;
    }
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

  ALCdevice* device_;
  ALCcontext* context_ = nullptr;
  Kind kind_;
  ALuint filter_ = 0;
  LPALFILTERF setFilter_ = nullptr;
  std::map<std::weak_ptr<const SoundClip>, ALuint, std::owner_less<>> buffers_;
  std::map<int, ALuint> voices_;
  std::vector<EndingSource> ending_;
  std::vector<ALuint> free_;
};

void sayNothing(const char*, int, const char*, int, const char*, ...) {}

/// Libraries below print a page when there is no device. One line of ours says it better.
void quietLibraries() {
  void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
  void* set = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
  if (set) reinterpret_cast<int (*)(decltype(&sayNothing))>(set)(&sayNothing);
}

}  // namespace

std::unique_ptr<Speakers> openAlDevice() {
  static std::once_flag once;
  std::call_once(once, quietLibraries);
  return std::make_unique<OpenAl>(alcOpenDevice(nullptr), OpenAl::Kind::Device);
}

std::unique_ptr<Speakers> openAlMemory() {
  auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
  return std::make_unique<OpenAl>(open ? open(nullptr) : nullptr, OpenAl::Kind::Memory);
}

}  // namespace ladle
