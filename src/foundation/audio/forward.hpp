#pragma once

// The classes of the audio library, for headers that only name them.

namespace ladle::zeph::inline audio {
class IAudioLoader;
class IAudioPlayer;
class ZephAudioPlayer;
class ZephAudioSource;
}  // namespace ladle::zeph::inline audio
