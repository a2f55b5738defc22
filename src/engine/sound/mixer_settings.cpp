#include "engine/sound/mixer_settings.hpp"

#include <algorithm>

namespace ladle {

FIELDS(SoundGroupSettings, name, parent, volume, parameter, lowPassParameter)
FIELDS(MixerSnapshot, name, volumes)
FIELDS(MixerSettings, groups, defaultGroup, snapshots, voices)

bool MixerSettings::hasGroup(std::string_view name) const {
  return std::ranges::find(groups, name, &SoundGroupSettings::name) != groups.end();
}

std::vector<std::string> MixerSettings::prepare() {
  std::vector<std::string> problems;
  for (auto group = groups.begin(); group != groups.end(); ++group) {
    auto isParent = [&](const SoundGroupSettings& other) { return other.name == group->parent; };
    if (!group->parent.empty() && std::none_of(groups.begin(), group, isParent))
      problems.push_back("sound group " + group->name + ": no group " + group->parent + " stands before it");
  }
  if (!defaultGroup.empty() && !hasGroup(defaultGroup)) problems.push_back("there is no sound group " + defaultGroup);
  for (const MixerSnapshot& snapshot : snapshots)
    for (auto& [group, volume] : snapshot.volumes)
      if (!hasGroup(group)) problems.push_back("snapshot " + snapshot.name + ": there is no sound group " + group);
  return problems;
}

}  // namespace ladle
