#include "engine/sound/mixer_settings.hpp"

namespace ladle {

FIELDS(SoundGroupSettings, name, parent, volume, parameter)
FIELDS(MixerSettings, groups, voices)

}  // namespace ladle
