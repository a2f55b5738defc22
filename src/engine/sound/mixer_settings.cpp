#include "engine/sound/mixer_settings.hpp"

#include <algorithm>

namespace ladle {

FIELDS(SoundGroupSettings, name, parent, volume, parameter)
FIELDS(MixerSettings, groups, voices)

std::vector<std::string> MixerSettings::prepare() {
  std::vector<std::string> problems;
  for (auto group = groups.begin(); group != groups.end(); ++group) {
    auto isParent = [&](const SoundGroupSettings& other) { return other.name == group->parent; };
    if (!group->parent.empty() && std::none_of(groups.begin(), group, isParent))
      problems.push_back("sound group " + group->name + ": no group " + group->parent + " stands before it");
  }
  return problems;
}

}  // namespace ladle
