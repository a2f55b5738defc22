#pragma once

namespace ladle::world::inline ui {

/// The mode in which the player changes how the restaurant looks. Taps mean decorations then, and nothing else.
class DecorationModeUIManager final {
 public:
  bool Visibility() const { return isVisible_; }
  void SetVisibility(bool isVisible) { isVisible_ = isVisible; }

 private:
  bool isVisible_ = false;
};

}  // namespace ladle::world::inline ui
