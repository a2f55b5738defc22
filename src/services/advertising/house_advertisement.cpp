/*
 * Runs an advertisement's countdown until its frame is dismissed, then tells whether the full time
 * had passed. play() keeps the time and loops once a frame, handing it to showTime() for the ring,
 * the number and the close button's face, and to move() for the idle swaying.
 */
#include "services/advertising/house_advertisement.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle {

FIELDS(HouseAdvertisement, frame_, ring_, count_, done_, hero_, seal_, closeFace_)

Task<bool> HouseAdvertisement::play(float seconds) {
  bool isDismissed = false;
  Subscription listening = frame_->dismissed().add([&] { isDismissed = true; });
  float time = 0;
  while (!isDismissed) {
    showTime(std::max(seconds - time, 0.f), seconds);
    move(time);
    co_await nextFrame();
    time += float(Loop::current().clock().unscaledDelta());
  }
  co_await frame_->close();
  co_return time >= seconds;
}

void HouseAdvertisement::showTime(float left, float seconds) {
  const bool isOver = left <= 0;
  // The first case also covers a `seconds` of 0, which must not reach the division.
  ring_->setShare(isOver ? 1 : 1 - left / seconds);
  // Rounded up: 4.2 seconds left show as 5, and 1 stands until the time is over.
  count_->setText(isOver ? "" : toText(saturate<int>(std::ceil(left))));
  done_->setActive(isOver);
  closeFace_->setStyle(isOver ? Box::Style::Close : Box::Style::TooDear);
}

void HouseAdvertisement::move(float time) {
  const float breath = 0.018f * std::sin(time * 5);
  hero_->setLocalScale({1 - breath, 1 + breath, 1});
  seal_->setLocalScale(glm::vec3(1 + 0.05f * std::sin(time * 3)));
}

}  // namespace ladle
