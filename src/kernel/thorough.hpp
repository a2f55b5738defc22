#pragma once

namespace ladle {

/// While it is on, a DeviceClock leaves nothing out: its frames are short, and what one does not last for is left to
/// the next. So everything goes at its pace however seldom frames come, if more of them make up for it. Otherwise
/// people would be seen to leap after a hitch.
class Thorough {
 public:
  static constexpr double frame = 1.0 / 60;  // seconds
  static bool isOn() { return isOn_; }
  static void set(bool isOn) { isOn_ = isOn; }

 private:
  static inline bool isOn_ = false;
};

}  // namespace ladle
