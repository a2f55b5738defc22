#pragma once
#include <string>

#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphic.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class OpenableUIElement;

/// Keeps parts of the interface closed until the player has been taught them.
class IUIElementGate {
 public:
  virtual ~IUIElementGate() = default;
  /// Sets its state, now and later. Hold a Ref to it.
  virtual void RegisterUIElement(OpenableUIElement& element) = 0;
  /// Whether elements of that name still wait.
  virtual bool IsHeldBack(const std::string& identifier) const = 0;
};

/// A part of the interface that slides into sight when its feature opens. Only its picture moves, so it may stand in a
/// layout. Closed, it is not seen or touched, and leaves no gap if it has a LayoutItem; but it stays switched on.
class OpenableUIElement final : public Component, public Effect {
 public:
  const std::string& UniqueIdentifier() const { return uniqueIdentifier_; }
  bool State() const { return state_; }
  /// In `speed` seconds, or with `force` at once.
  void SetVisualState(bool state, float speed, bool force);
  /// Closed, it comes into sight for some seconds, as when something flies there. It has its place at once.
  void Peek();
  Subscription RegisterToStateChange(std::function<void(bool)> listener) {
    return stateChanged_.add(std::move(listener));
  }

  void apply(Painter& painter, const Rect& room) const override;

 private:
  DESCRIBED(OpenableUIElement);
  void created() override;
  void Show(float way);

  std::string uniqueIdentifier_;
  glm::vec2 closedOffset_{0, 0};
  IUIElementGate* gate_ = nullptr;
  bool state_ = true;
  float way_ = 1;  // 0 is closed
  Tween motion_;
  Event<bool> stateChanged_;
  WANTS(OpenableUIElement, maybe(gate_));
};

}  // namespace ladle::world::inline ui
