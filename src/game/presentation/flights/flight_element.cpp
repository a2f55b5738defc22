/*
 * Moves and dresses one flying picture, and animates its frames and its tumbling on each update.
 * The tint and icon found at creation are remembered, and OnDespawn puts both back before the pool
 * lends the element again. StartEffects restarts the age from which update() works out frame and
 * tumble.
 */
#include "game/presentation/flights/flight_element.hpp"

#include <cmath>
#include <numbers>

#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline ui {

FIELDS(FlightElement, image_, background_, trailRenderer_, particleSystemElement_, useSpriteAnimation_, animSprites_,
       animDuration_, tumbles_)

void FlightElement::created() {
  // Later calls use image_ unchecked, so a missing one is logged and replaced by an empty picture.
  if (!image_) {
    console::error(object().path() + " names no image_ that could fly");
    image_ = object().add<ImageView>();
  }
  rectTransform_ = Rectangle::of(object());
  rectTransform_->setPivot({0.5f, 0.5f});
  rectTransform_->setAnchor({0, 0});
  initialColor_ = image_->tint();
  initialSprite_ = image_->icon();
}

void FlightElement::SetPosition(glm::vec2 screenPosition) {
  // Pixels become canvas units: at a scale of 2, pixel 300 is placed at 150.
  rectTransform_->setAnchoredPosition(screenPosition / Canvas::scaleOn(scene().screen()));
}

void FlightElement::SetSprite(std::string icon) {
  image_->setIcon(std::move(icon));
}

void FlightElement::SetBackgroundColor(Colour colour) {
  if (background_) background_->setTint(colour);
}

void FlightElement::SetAlpha(float alpha) {
  Colour tint = image_->tint();
  tint.a = alpha;
  image_->setTint(tint);
}

void FlightElement::ResetColor() {
  image_->setTint(initialColor_);
}

void FlightElement::StartEffects(float phase) {
  age_ = 0;
  phase_ = phase;
  if (trailRenderer_) trailRenderer_->setEnabled(true);
  if (particleSystemElement_) particleSystemElement_->play();
}

void FlightElement::StopEffects() {
  if (trailRenderer_) trailRenderer_->setEnabled(false);
  if (particleSystemElement_) particleSystemElement_->stop();
}

void FlightElement::OnDespawn() {
  StopEffects();
  ResetColor();
  SetSprite(initialSprite_);
}

void FlightElement::update() {
  age_ += float(Loop::current().clock().delta());
  // Four frames over 1 second at age 0.6 give frame 2; the remainder makes them loop.
  if (useSpriteAnimation_ && !animSprites_.empty() && animDuration_ > 0)
    SetSprite(animSprites_[std::size_t(age_ / animDuration_ * float(animSprites_.size())) % animSprites_.size()]);
  if (tumbles_ <= 0) return;
  // The cosine's size repeats with each whole step, so tumbles_ = 2 shows the edge twice a second,
  // never narrower than 0.3.
  float facing = std::abs(std::cos((age_ * tumbles_ + phase_) * std::numbers::pi_v<float>));
  image_->object().setLocalScale({std::lerp(0.3f, 1.f, facing), 1, 1});
}

}  // namespace ladle::world::inline ui
