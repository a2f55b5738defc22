#include "game/production/signs/rising_amounts.hpp"

#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/presence.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/label.hpp"

namespace ladle::world {

FIELDS(RisingAmount, text_, face_, group_, height_, duration_)
FIELDS(RisingAmounts, sign_)

void RisingAmount::Rise(zeph::BigNum amount, const glm::vec3& from) {
  text_->setText("<sprite name=Coin> " + amount.GetReadableName());
  auto show = [this, from](float way) {
    object().setPosition(from + glm::vec3(0, height_ * way, 0));
    group_->setAlpha(1 - way * way * way * way);  // it can be read for most of its way
    face_->setLocalScale(glm::vec3(std::min(0.6f + way * 2, 1.f)));
  };
  show(0);
  object().setActive(true);
  rising_ =
      tweenValue(*this, 0, 1, duration_, show).ease(Ease::OutSine).onComplete([this] { object().setActive(false); });
}

void RisingAmounts::Rise(zeph::BigNum amount, const glm::vec3& from) {
  if (!scene().part<Presence>().isShown) return;
  auto idle = std::ranges::find_if(signs_, [](auto& sign) { return !sign->object().isOn(); });
  if (idle == signs_.end()) idle = signs_.emplace(idle, prefabs_->make(sign_, scene(), &object()).get<RisingAmount>());
  (*idle)->Rise(amount, from);
}

}  // namespace ladle::world
