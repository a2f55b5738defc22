#pragma once
#include <functional>

#include "kernel/event.hpp"

namespace ladle::world::inline ui {

/// The mode in which the player changes how the restaurant looks. Taps mean decorations then, and nothing else.
class IDecorationMode {
 public:
  virtual ~IDecorationMode() = default;
  /// The player is in it now.
  virtual bool Visibility() const = 0;
  virtual Subscription RegisterToVisibilityChange(std::function<void(bool visibility)> listener) = 0;
};

}  // namespace ladle::world::inline ui
