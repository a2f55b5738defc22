#pragma once
#include <functional>

#include "engine/world/box_collider.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/event.hpp"

namespace ladle::world {

/// The mouse as something to catch: while it is let loose, and not in a zone tagged "Outside".
class RestaurantMouse final : public ClickableMono, public ZoneListener {
 public:
  Subscription SubscribeToOnClickEvent(std::function<void()> listener) {
    return onMouseClicked_.add(std::move(listener));
  }
  void SetLoose(bool isLoose) { isLoose_ = isLoose; }
  bool IsTouchable() const { return isLoose_ && (dontUseOutsideColliders_ || outsideCounter_ < 1); }

 private:
  DESCRIBED(RestaurantMouse);
  void OnObjectClicked() override { onMouseClicked_(); }
  void disabled() override { outsideCounter_ = 0; }
  void entered(BoxCollider& zone) override;
  void left(BoxCollider& zone) override;

  bool dontUseOutsideColliders_ = false;

  bool isLoose_ = false;
  int outsideCounter_ = 0;
  Event<> onMouseClicked_;
};

}  // namespace ladle::world
