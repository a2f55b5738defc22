#pragma once
#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

/// What the pieces of a visible order are known by.
namespace ladle::world {

/// Carries one plate with its dish.
class TrayModel final : public Component {
 public:
  Object& PlatePoint() const { return *platePoint_; }
  /// Its dish has come.
  void Sparkle();

 private:
  DESCRIBED(TrayModel);
  Ref<Object> platePoint_;
  Ref<ParticleView> ps_;
};

class PlateModel final : public Component {
 public:
  void OpenShadow() { shadow_->setActive(true); }
  void CloseShadow() { shadow_->setActive(false); }

 private:
  DESCRIBED(PlateModel);
  Ref<Object> shadow_;
};

class FoodModel final : public Component {
  DESCRIBED(FoodModel);
};

class DeliveryPackModel final : public Component {
  DESCRIBED(DeliveryPackModel);
};

}  // namespace ladle::world
