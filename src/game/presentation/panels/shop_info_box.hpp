#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// A bubble that explains something for a while, one at a time on each canvas. Its object is off in between.
class ShopInfoBox final : public Component {
 public:
  /// One that is open keeps its time; one that is closing opens anew.
  void Open();
  void Close();

 private:
  DESCRIBED(ShopInfoBox);
  void disabled() override;
  Task<> CloseLater(CancelToken token);

  float openDuration_ = 4, disableAnimationDuration_ = 0.14f;
  bool isOpen_ = false;
  CancelSource staying_;
};

}  // namespace ladle::world::inline ui
