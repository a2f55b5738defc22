#pragma once

namespace ladle::world::inline controllers {

/// Counts the changes of a world, so that of two saves the one that got further can be told.
class IDataProgressionController {
 public:
  virtual ~IDataProgressionController() = default;
  virtual void IncrementProgressionCounter() = 0;
};

}  // namespace ladle::world::inline controllers
