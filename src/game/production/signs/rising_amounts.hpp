#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "foundation/numbers/big_num.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// What somebody has paid, as it rises over the place and fades. Its object is off in between, and costs nothing then.
class RisingAmount final : public Component {
 public:
  void Rise(zeph::BigNum amount, const glm::vec3& from);

 private:
  DESCRIBED(RisingAmount);
  Ref<Label> text_;
  Ref<Object> face_;  // pops up
  Ref<CanvasGroup> group_;
  float height_ = 1.6f, duration_ = 1.2f;
  Tween rising_;
};

/// Lends each payment one of its signs; there are as many as have ever been seen at a time.
class RisingAmounts final : public Component {
 public:
  void Rise(zeph::BigNum amount, const glm::vec3& from);

 private:
  DESCRIBED(RisingAmounts);
  std::string sign_;  // a prefab with a RisingAmount
  Prefabs* prefabs_ = nullptr;
  std::vector<Ref<RisingAmount>> signs_;
  WANTS(RisingAmounts, prefabs_);
};

}  // namespace ladle::world
