#pragma once
#include "engine/scene/object.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"

/// Signs in the world grow as the camera zooms out, so that they can still be read.
namespace ladle::world::inline cameras {

class IWorldUIScaler {
 public:
  virtual ~IWorldUIScaler() = default;
  /// 1 at the camera's size 8.
  virtual void ScaleUI(float coeff) = 0;
};

class WorldUICameraSizeFitterSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(WorldUICameraSizeFitterSystem, (ICameraRegistry & cameraRegistry)) : cameraRegistry_(cameraRegistry) {}

  void Initialize() override;
  void Dispose() override { listening_.end(); }
  /// Scales it at once, too.
  Subscription RegisterToCameraSizeChange(IWorldUIScaler& scaler);

 private:
  static constexpr float referenceSize = 8;

  ICameraRegistry& cameraRegistry_;
  float coeff_ = 1 / referenceSize;
  Event<float> scalers_;
  Subscription listening_;
};

/// Scales an object with the zoom, between 0.9 and 1.6 times the scale it was made with, or between its own bounds.
class WorldUICameraZoomScaler final : public Component, public IWorldUIScaler {
 public:
  INJECT(WorldUICameraZoomScaler, (WorldUICameraSizeFitterSystem & sizeFitterSystem));

  void ScaleUI(float coeff) override;

 private:
  DESCRIBED(WorldUICameraZoomScaler);
  void enabled() override;
  void disabled() override { listening_.end(); }

  Ref<Object> transformToScale_;  // its own, if none is named
  bool overrideClamps_ = false;
  float overridenClampMin_ = 1, overridenClampMax_ = 1;

  Ref<WorldUICameraSizeFitterSystem> sizeFitterSystem_;
  glm::vec3 initialScale_{1};
  Subscription listening_;
};

}  // namespace ladle::world::inline cameras
