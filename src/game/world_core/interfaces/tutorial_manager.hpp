#pragma once
#include <memory>

#include "kernel/task.hpp"

namespace ladle::world {

inline namespace tutorials {
struct TutorialData;
}

/// Leads the player through what is new.
class ITutorialManager {
 public:
  virtual ~ITutorialManager() = default;
  /// False at once while another runs; true when this one has ended, also by the token. Throws ZephTutorialException
  /// when its graph is broken. Only the TutorialStarter calls it.
  virtual Task<bool> StartTutorial(CancelToken token, std::shared_ptr<const TutorialData> data) = 0;
  virtual bool ActiveTutorialExists() const = 0;
};

}  // namespace ladle::world
