/*
 * Passes reads and writes of tutorial progress on to the accessors once the id has proved valid.
 * For an invalid id a write does nothing and a read gives false.
 */
#include "game/tutorials/wrapped_tutorial_data.hpp"

#include "foundation/logging/logger.hpp"

namespace ladle::world {

// Asked before Get, which would make and keep an accessor even for an unknown id. The purpose
// completes the log's sentence, as in "Tried to complete an invalid tutorial id".
bool WrappedTutorialData::IsValid(const std::string& tutorialId, const char* purpose) const {
  if (tutorials_.IsTutorialAddressValid(tutorialId)) return true;
  logger_.E("WrappedTutorialDataAccessor: Tried to {0} an invalid tutorial id : {1}", {purpose, tutorialId});
  return false;
}

void WrappedTutorialData::SetTutorialComplete(const std::string& tutorialId) {
  if (IsValid(tutorialId, "complete")) tutorials_.Get(tutorialId).TryComplete();
}
void WrappedTutorialData::SetTutorialAttempted(const std::string& tutorialId) {
  if (IsValid(tutorialId, "set attempt of")) tutorials_.Get(tutorialId).TryAttempt();
}
bool WrappedTutorialData::IsTutorialAttempted(const std::string& tutorialId) {
  return IsValid(tutorialId, "get attempt of") && tutorials_.Get(tutorialId).Attempted();
}
bool WrappedTutorialData::IsTutorialCompleted(const std::string& tutorialId) {
  return IsValid(tutorialId, "get completion of") && tutorials_.Get(tutorialId).Completed();
}

}  // namespace ladle::world
