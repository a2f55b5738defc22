#include "engine/paint/painter.hpp"
#include "engine/ui/button.hpp"
#include "game/world_core/taps/clickable.hpp"

namespace ladle::world {

/// The part of a sign that can be tapped. It gives way as a button does, and hands the tap to the clickable beside or
/// above it, which also says whether tutorials and decorating allow one.
class SignTouch final : public Graphic, public Pressable, public Effect {
 public:
  void paint(Painter&, const Rect&) override {}
  void apply(Painter& painter, const Rect&) const override { painter.scale(glm::vec2(motion_.scale())); }
  bool isInteractable() const override { return Clickable() && Clickable()->isInteractable(); }

 private:
  DESCRIBED(SignTouch);
  Pressable* Clickable() const { return object().getAbove<ClickableMono>(); }
  void pressed(const Pointer&) override { motion_.press(); }
  void released(const Pointer&) override { motion_.release(); }
  void tapped(const Pointer& pointer) override { Clickable()->tapped(pointer); }

  PressMotion motion_;
};

FIELDS_OF(SignTouch, Graphic)

}  // namespace ladle::world
