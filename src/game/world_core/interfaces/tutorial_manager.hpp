#pragma once

namespace ladle::world {

/// Leads the player through what is new.
class ITutorialManager {
 public:
  virtual ~ITutorialManager() = default;
  virtual bool ActiveTutorialExists() const = 0;
};

}  // namespace ladle::world
