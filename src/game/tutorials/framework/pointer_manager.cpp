#include "game/tutorials/framework/pointer_manager.hpp"

#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/tutorials/framework/pointer.hpp"

namespace ladle::world::inline tutorials {

static constexpr float referenceHeight = 1792;  // of a screen on which the hand has its own size in pixels
static constexpr float swing = 34;              // how far it moves away from its target

FIELDS(UIPointerManager, pointer_)

void UIPointerManager::Inject(UIPointerManagerWrapper& wrapper) {
  wrapper.realInstance = this;
}

void UIPointerManager::Activate(zeph::UITracker& tracker, UIPointerSettings settings) {
  if (target_) return;
  pointer_->object().setActive(true);
  pointer_->SetPivot(settings.selfPivot);
  pointer_->SetSize(settings.pointerSize);
  pointer_->SetAnimationState(settings.pointerAnimation);
  pointer_->SetDirection(settings.pointDirection);
  latestSettings_ = settings;
  tracking_ = tracker.BindToRect([this](Rect rect) { RectChange(rect); });
}

void UIPointerManager::Deactivate() {
  tracking_ = {};
  target_.reset();
  pointer_->object().setActive(false);
  pointer_->Clear();
}

void UIPointerManager::RectChange(Rect rect) {
  target_ = rect;
  const glm::vec2 screen = scene().screen();
  const float unit = Canvas::scaleOn(screen), scale = screen.y / referenceHeight / unit;
  const glm::vec2 place = (rect.corner + glm::clamp(latestSettings_.rectAnchor, 0.f, 1.f) * rect.size) / unit;
  pointer_->object().setLocalScale(glm::vec3(scale));
  // Beside a target near the screen's edge it would be cut, so it comes nearer.
  const glm::vec2 pivot = latestSettings_.selfPivot, size = pointer_->Size() * scale;
  const glm::vec2 margin = swing * glm::abs(pivot * 2.f - 1.f), least = pivot * size + margin;
  pointer_->SetPosition(glm::clamp(place, least, glm::max(least, screen / unit - (1.f - pivot) * size - margin)));
}

}  // namespace ladle::world::inline tutorials
