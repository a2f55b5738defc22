/*
 * Describes the fields of a tutorial and its speakers, and looks a speaker up by identifier.
 */
#include "game/tutorials/framework/tutorial_data.hpp"

#include <algorithm>

namespace ladle::world::inline tutorials {

FIELDS(SpeakerData, identifier, sprite, apparentName)
FIELDS(TutorialData, identifier, autoCompleteOnReachedExit, continueAfterRelaunch, graph, speakers)

const SpeakerData* TutorialData::Speaker(const std::string& name) const {
  auto found = std::ranges::find(speakers, name, &SpeakerData::identifier);
  // Points into the speakers list, so it is valid only while that list is unchanged. Of duplicates
  // the first wins.
  return found == speakers.end() ? nullptr : &*found;
}

}  // namespace ladle::world::inline tutorials
