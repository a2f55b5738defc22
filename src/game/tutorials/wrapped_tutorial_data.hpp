#pragma once
#include <string>

#include "game/tutorials/framework/tutorial_services.hpp"
#include "game/tutorials/tutorial_accessor.hpp"

namespace ladle::world::inline tutorials {

/// Notes the player's progress in the world's save. A tutorial that the world lacks is an error in the log.
class WrappedTutorialData final : public ITutorialDataAccess {
 public:
  INJECTED(WrappedTutorialData, (TutorialContextAccessor & tutorials, zeph::IZephLogger& logger))
      : tutorials_(tutorials), logger_(logger) {}

  void SetTutorialComplete(const std::string& tutorialId) override;
  void SetTutorialAttempted(const std::string& tutorialId) override;
  bool IsTutorialAttempted(const std::string& tutorialId) override;
  bool IsTutorialCompleted(const std::string& tutorialId) override;

 private:
  bool IsValid(const std::string& tutorialId, const char* purpose) const;

  TutorialContextAccessor& tutorials_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline tutorials
