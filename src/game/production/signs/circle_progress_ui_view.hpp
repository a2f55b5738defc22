#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/iconed_world_ui_base.hpp"

namespace ladle {
class Ring;
}

namespace ladle::world {

/// Fills the ring beside it as time goes by.
class RadialTimer final : public Component {
 public:
  float FillRate() const;
  /// From empty to full; takes over from a run that is under way.
  void SetTimer(float seconds);
  /// Empties the ring and hides it, until the next timer.
  void Cancel();

 private:
  DESCRIBED(RadialTimer);
  Ring& Dial() const;
  Tween run_;
};

/// A sign whose ring fills while a job is done, such as taking an order.
class CircleProgressUIView : public IconedWorldUIBase {
 public:
  void StartProgressUI(float taskDuration);

 protected:
  DESCRIBED(CircleProgressUIView);

 private:
  Tween OpeningAnim() override { return ScaleUpTween(); }
  Tween OpenAnim() override { return StableDurationTween(currentDuration_); }
  Tween ClosingAnim() override { return ScaleDownTween(); }

  Ref<RadialTimer> radialTimer_;
  float currentDuration_ = 0;
};

/// The same round the dish that is being cooked.
class IconedCircleProgressUIView final : public CircleProgressUIView {
 public:
  using CircleProgressUIView::StartProgressUI;
  void StartProgressUI(float taskDuration, const std::string& recipeId);

 private:
  DESCRIBED(IconedCircleProgressUIView);
  Ref<zeph::AssetIcon> foodSprite_;
  RecipeContextAccessor* recipes_ = nullptr;
  WANTS(IconedCircleProgressUIView, recipes_);
};

}  // namespace ladle::world
