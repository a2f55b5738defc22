#include "app/driver/ear.hpp"

#include <filesystem>

#include "engine/sound/clip.hpp"
#include "kernel/clock.hpp"

namespace ladle {

void Ear::start(int, std::shared_ptr<const SoundClip> clip, double, const Voicing&) {
  heard_.push_back({std::filesystem::path(clip->file()).stem(), clock_.time()});
}

}  // namespace ladle
