#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle {

class Ring;

/// The screen of the stand-in's advertisement. It counts down, and can be closed at any time.
class HouseAdvertisement final : public Component {
 public:
  /// Ends when it has gone, and answers whether the time was over when the player closed it.
  Task<bool> play(float seconds);

 private:
  DESCRIBED(HouseAdvertisement);
  void showTime(float left, float seconds);
  void move(float time);

  Ref<Frame> frame_;
  Ref<Ring> ring_;
  Ref<Label> count_;
  Ref<Object> done_, hero_, seal_;
  Ref<Box> closeFace_;
};

}  // namespace ladle
