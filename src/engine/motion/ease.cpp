/*
 * Turns the share of time that has passed into a share of change, through named eases, drawn
 * curves and a damped follower. Apart from Linear and the flashes, the named eases rest on inward
 * shapes alone: out() turns one round and both() joins two halves. A Curve is only keys with
 * slopes, and at() reads a cubic between them. Eases and JSON data are both turned into such keys,
 * so at() knows no other form. The only state kept between calls is the velocity that the caller
 * of smoothDamp holds.
 */
#include "engine/motion/ease.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "kernel/json.hpp"

namespace ladle {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

// Time and value are both turned round, so the parabolas are those of a ball coming to rest,
// played backwards. The result is 0 wherever two of them meet, and in between it reaches 0.015625,
// 0.0625, 0.25 and at last 1.
float inBounce(float t) {
  t = 1 - t;
  constexpr float steep = 7.5625f, span = 2.75f;
  if (t < 1 / span) return 1 - steep * t * t;
  if (t < 2 / span) return 1 - (steep * (t - 1.5f / span) * (t - 1.5f / span) + 0.75f);
  if (t < 2.5f / span) return 1 - (steep * (t - 2.25f / span) * (t - 2.25f / span) + 0.9375f);
  return 1 - (steep * (t - 2.625f / span) * (t - 2.625f / span) + 0.984375f);
}

float inElastic(float t) {
  // The wave does not quite start at 0: without this, t = 0 would give about -0.0005.
  if (t <= 0 || t >= 1) return t;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * pi / 0.3f);
}

float in(Ease ease, float t) {
  constexpr float overshoot = 1.70158f;
  switch (ease) {
    case Ease::InSine:
      return 1 - std::cos(t * pi / 2);
    case Ease::InQuad:
      return t * t;
    case Ease::InCubic:
      return t * t * t;
    case Ease::InBack:
      // Dips below 0 before it rises: t = 0.5 gives 0.25 * (1.35079 - 1.70158), about -0.088.
      return t * t * ((overshoot + 1) * t - overshoot);
    case Ease::InElastic:
      return inElastic(t);
    case Ease::InBounce:
      return inBounce(t);
    default:
      return t;
  }
}

// Mirrors time and value: OutQuad at 0.25 is 1 - 0.75 * 0.75 = 0.4375.
float out(Ease way, float t) {
  return 1 - in(way, 1 - t);
}
// Each half runs at double speed over half the way: InOutQuad at 0.75 is 0.5 + 0.75 / 2 = 0.875.
float both(Ease way, float t) {
  return t < 0.5f ? in(way, t * 2) / 2 : 0.5f + out(way, t * 2 - 1) / 2;
}
float flash(float t) {
  return t < 0.5f ? t * 2 : 2 - t * 2;
}

}  // namespace

float ease(Ease way, float t) {
  switch (way) {
    case Ease::Linear:
      return t;
    case Ease::OutSine:
      return out(Ease::InSine, t);
    case Ease::OutQuad:
      return out(Ease::InQuad, t);
    case Ease::OutCubic:
      return out(Ease::InCubic, t);
    case Ease::OutBack:
      return out(Ease::InBack, t);
    case Ease::OutElastic:
      return out(Ease::InElastic, t);
    case Ease::OutBounce:
      return out(Ease::InBounce, t);
    case Ease::InOutSine:
      return both(Ease::InSine, t);
    case Ease::InOutQuad:
      return both(Ease::InQuad, t);
    case Ease::InOutCubic:
      return both(Ease::InCubic, t);
    case Ease::InOutBack:
      return both(Ease::InBack, t);
    case Ease::InOutElastic:
      return both(Ease::InElastic, t);
    case Ease::InOutBounce:
      return both(Ease::InBounce, t);
    case Ease::Flash:
      return flash(t);
    case Ease::InFlash:
      // Squared time brings the peak late, at about 0.71; OutFlash has it early, at about 0.29.
      // Both end at 0 again.
      return flash(t * t);
    case Ease::OutFlash:
      return flash(1 - (1 - t) * (1 - t));
    default:
      return in(way, t);
  }
}

float Curve::at(float time) const {
  if (keys.empty()) return 0;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // The first key later than `time`. The two returns above rule out the first key and the end, so
  // next[-1] exists and the span is above zero for keys in order.
  auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  const Key &a = next[-1], &b = *next;
  float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  // The cubic Hermite form. Slopes are per unit of time, hence times the span. Keys [0, 0, 0, 2]
  // and [1, 1, 0, 0] give 0.125 * 2 + 0.5 * 1 = 0.75 at 0.5.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.in;
}

Curve Curve::of(Ease shape) {
  constexpr int pieces = 48;
  constexpr float near = 0.002f;
  Curve curve;
  for (int i = 0; i <= pieces; ++i) {
    float time = float(i) / pieces, before = std::max(time - near, 0.f), after = std::min(time + near, 1.f);
    // Measured across a small step to both sides, or to one side at the ends. Since a key gets the
    // same slope before and after, a sharp turn such as the peak of Flash comes out rounded.
    float slope = (ease(shape, after) - ease(shape, before)) / (after - before);
    curve.keys.push_back({time, ease(shape, time), slope, slope});
  }
  return curve;
}

// Writes four numbers per key, whatever form was read: 0.5 comes back as [[0, 0.5, 0, 0]], and an
// ease's name as its 49 keys.
void Curve::toNode(JsonNode& node) const {
  node = JsonNode::list();
  for (const Key& key : keys) {
    JsonNode numbers;
    for (double number : {key.time, key.value, key.in, key.out}) numbers.add(number);
    node.add(std::move(numbers));
  }
}

void Curve::fromNode(const JsonNode& node) {
  if (node.kind() != JsonNode::Kind::List) {
    auto named = parseEnum<Ease>(node.text());
    if (!named && node.kind() != JsonNode::Kind::Number)
      throw std::invalid_argument("a number, the name of an ease or a list of keys expected");
    *this = named ? of(*named) : level(float(node.number()));
    return;
  }
  // Gathered apart, so that a bad key throws with the curve still as it was.
  std::vector<Key> read;
  bool wasCorner = false;
  for (const JsonNode& written : node.items()) {
    auto numbers = written.items();
    bool isCorner = numbers.size() == 2;
    if (!isCorner && numbers.size() != 4) throw std::invalid_argument("a key of a curve has two or four numbers");
    Key key{float(numbers[0].number()), float(numbers[1].number())};
    if (!isCorner) {
      key.in = float(numbers[2].number());
      key.out = float(numbers[3].number());
    }
    if (!read.empty()) {
      Key& last = read.back();
      // Equal times are refused too, as the slope below divides by the difference.
      if (key.time <= last.time) throw std::invalid_argument("the times of a curve must rise");
      float straight = (key.value - last.value) / (key.time - last.time);
      // Between two corners both slopes equal that of the line, which makes the cubic straight.
      // For [0, 0], [0.3, 1], [1, 0] they are about 3.33 and then -1.43. A key with four numbers
      // keeps its own slopes.
      if (wasCorner) last.out = straight;
      if (isCorner) key.in = straight;
    }
    read.push_back(key);
    wasCorner = isCorner;
  }
  keys = std::move(read);
}

// A critically damped spring, with the exponential approximated so that every frame rate behaves alike.
float smoothDamp(float current, float target, float& velocity, float seconds, float delta) {
  if (delta <= 0) return current;
  // The lower limit keeps a time of zero from dividing by zero; the follower then all but jumps to
  // the target.
  float omega = 2 / std::max(seconds, 0.0001f), x = omega * delta;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  float change = current - target, step = (velocity + omega * change) * delta;
  velocity = (velocity - omega * step) * decay;
  float result = target + (change + step) * decay;
  // True while the result is still on the near side of the target. Once it has reached or passed
  // it, the value lands there and the velocity is dropped, or the next call would carry on beyond.
  if ((target > current) != (result > target)) return result;
  velocity = 0;
  return target;
}

}  // namespace ladle
