#include <algorithm>
#include <vector>

#include <glm/glm.hpp>

#include "engine/paint/rect.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

/// What lies on a sign in the world, as wide as its ground. Near the screen's edge it moves inwards, and only the tip
/// of a ground that is a box stays behind. Those with `room` keep clear of each other: the lower one stays, the other
/// glides to the nearest free place beside or above it. One that `stays` does so for all others.
class ShiftingSign final : public Component {
  DESCRIBED(ShiftingSign);
  void enabled() override;
  void disabled() override;
  void lateUpdate() override;
  glm::vec2 WayAside(float shift, float left, float right, float half) const;
  std::vector<Rect> RoomsTaken() const;

  Ref<Rectangle> ground_;
  glm::vec2 room_{0};  // from its tip upwards
  bool stays_ = false;
  glm::vec2 aside_{0};
};

FIELDS(ShiftingSign, ground_, room_, stays_)

namespace {

/// Those of a scene that keep clear of each other.
struct SpacedSigns {
  explicit SpacedSigns(Scene&) {}
  std::vector<const ShiftingSign*> all;
};

}  // namespace

void ShiftingSign::enabled() {
  aside_ = {};
  if (room_.x > 0) scene().part<SpacedSigns>().all.push_back(this);
}

void ShiftingSign::disabled() {
  std::erase(scene().part<SpacedSigns>().all, this);
}

void ShiftingSign::lateUpdate() {
  constexpr float margin = 160;  // as wide as the columns of the head-up display, with their tags
  constexpr float pace = 12;     // of what is left of the way, in a second
  const Object& sign = *object().parent();
  const float scale = ground_->object().localScale().x;
  const float half = ground_->size().x * scale / 2;
  const float left = Canvas::toLocal(sign, {0, 0}).x + margin + half;
  const float right = Canvas::toLocal(sign, scene().screen()).x - margin - half;
  const float wanted = left < right ? std::clamp(0.f, left, right) : (left + right) / 2;
  const float shift = std::clamp(wanted, -half - margin, half + margin);  // what lies outside takes its sign along
  if (room_.x > 0 && !stays_) {
    const float share = std::min(pace * float(Loop::current().clock().delta()), 1.f);
    aside_ += (WayAside(shift, left, right, half) - aside_) * share;
  }
  object().setLocalPosition({shift + aside_.x, aside_.y, 0});
  if (Box* box = ground_->object().get<Box>()) box->setTip(-std::clamp(shift + aside_.x, -half, half) / scale);
}

/// Sideways only as far as its tip still reaches its place.
glm::vec2 ShiftingSign::WayAside(float shift, float left, float right, float half) const {
  const std::vector<Rect> taken = RoomsTaken();
  const Rect home{{shift - room_.x / 2, 0}, room_};
  std::vector<glm::vec2> ways{{0, 0}};
  for (const Rect& other : taken) {
    ways.push_back({0, std::max(other.end().y, 0.f)});
    for (float x : {other.corner.x - home.end().x, other.end().x - home.corner.x})
      if (std::abs(shift + x) <= half && left <= shift + x && shift + x <= right) ways.push_back({x, 0});
  }
  std::ranges::sort(ways, {}, [](glm::vec2 way) { return glm::length(way); });
  auto isFree = [&](glm::vec2 way) {
    const Rect there = home.moved(way).inset(0.5f);  // what only touches is free
    return std::ranges::all_of(taken, [&](const Rect& other) { return there.common(other).isEmpty(); });
  };
  const auto found = std::ranges::find_if(ways, isFree);
  return found == ways.end() ? glm::vec2(0) : *found;
}

/// What the signs cover that this one gives way to, with a gap, as seen from it.
std::vector<Rect> ShiftingSign::RoomsTaken() const {
  constexpr float gap = 10;
  const Object& sign = *object().parent();
  std::vector<Rect> rooms;
  for (const ShiftingSign* other : scene().part<SpacedSigns>().all) {
    const Object& otherSign = *other->object().parent();
    const glm::vec2 place = Canvas::toLocal(sign, Canvas::toScreen(otherSign, {0, 0}));
    const bool isLower = std::abs(place.y) < 1 ? otherSign.id() < sign.id() : place.y < 0;
    if (other == this || !(other->stays_ || isLower)) continue;
    const glm::vec2 tip = place + glm::vec2(other->object().localPosition());
    rooms.push_back(Rect{{tip.x - other->room_.x / 2, tip.y}, other->room_}.inset(-gap));
  }
  return rooms;
}

}  // namespace ladle::world
