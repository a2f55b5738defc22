#pragma once
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// Opens and closes by the triggers "Open" and "Close" of the Animator beside it.
class MiniPopup final : public Component {
 public:
  void OnButtonAction() { isOpen_ ? Close() : Open(closeTimer_); }
  /// Closes by itself after so many seconds, if they are more than 0.
  void Open(float closeTimer);
  void Close();
  bool IsOpen() const { return isOpen_; }

 private:
  DESCRIBED(MiniPopup);
  void disabled() override;
  void Turn(bool isOpen);
  Task<> CloseAfter(float time);

  float closeTimer_ = 0;
  bool isOpen_ = false;
  CancelSource closing_;
};

}  // namespace ladle::world::inline ui
