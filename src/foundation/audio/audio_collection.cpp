#include "foundation/audio/audio_collection.hpp"

#include <algorithm>

#include "engine/sound/mixer.hpp"
#include "engine/sound/source.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline audio {

CLASS_SPACE("ZephPlugins.ZephAudio")

FIELDS(AudioParameters, volume, pitch, detune, audioMixerGroup)
FIELDS(AudioIndex, identifier, clip, parameters)
FIELDS(AudioCollection, collectionIdentifier, audioMixerGroup, audios)

void AudioParameters::Parse(SoundSource& source, const Mixer& mixer) const {
  source.setVolume(volume);
  source.setPitch(pitch);
  source.setDetune(detune);
  source.setGroup(audioMixerGroup.empty() ? mixer.defaultGroup() : mixer.group(audioMixerGroup));
}

const AudioIndex* AudioCollection::GetAudio(std::string_view identifier) const {
  auto found = std::ranges::find(audios, identifier, &AudioIndex::identifier);
  return found == audios.end() ? nullptr : &*found;
}

void AudioCollection::afterRead() {
  for (AudioIndex& entry : audios) {
    if (entry.clip.empty()) entry.clip = entry.identifier;
    if (entry.parameters.audioMixerGroup.empty()) entry.parameters.audioMixerGroup = audioMixerGroup;
  }
}

std::optional<AudioAddress> AudioAddress::Split(std::string_view address) {
  if (std::ranges::count(address, '/') != 1) return {};
  std::size_t slash = address.find('/');
  return AudioAddress{std::string(address.substr(0, slash)), std::string(address.substr(slash + 1))};
}

}  // namespace ladle::zeph::inline audio
