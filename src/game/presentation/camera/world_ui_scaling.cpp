/*
 * Turns the camera's size into a coefficient and passes it on to registered scalers; the zoom
 * scaler applies it to one object. That scaler registers when it is enabled and is handed the
 * stored coefficient at once, without waiting for the next change of size.
 */
#include "game/presentation/camera/world_ui_scaling.hpp"

#include <glm/common.hpp>

namespace ladle::world::inline cameras {

void WorldUICameraSizeFitterSystem::Initialize() {
  listening_ = cameraRegistry_.RegisterToOrtographicSizeChange([this](float size) {
    coeff_ = size / referenceSize;
    scalers_(coeff_);
  });
}

Subscription WorldUICameraSizeFitterSystem::RegisterToCameraSizeChange(IWorldUIScaler& scaler) {
  scaler.ScaleUI(coeff_);
  return scalers_.add(&scaler, &IWorldUIScaler::ScaleUI);
}

FIELDS(WorldUICameraZoomScaler, transformToScale_, overrideClamps_, overridenClampMin_, overridenClampMax_)

void WorldUICameraZoomScaler::Inject(WorldUICameraSizeFitterSystem& sizeFitterSystem) {
  sizeFitterSystem_ = sizeFitterSystem;
  if (!transformToScale_) transformToScale_ = object();
  initialScale_ = transformToScale_->localScale();
}

void WorldUICameraZoomScaler::enabled() {
  if (sizeFitterSystem_) listening_ = sizeFitterSystem_->RegisterToCameraSizeChange(*this);
}

void WorldUICameraZoomScaler::ScaleUI(float coeff) {
  float least = overrideClamps_ ? overridenClampMin_ : 0.9f, most = overrideClamps_ ? overridenClampMax_ : 1.6f;
  // Multiplies the scale kept at injection, so repeated calls do not add up. By default size 12
  // gives 1.5, while size 16 gives 2 and is cut to 1.6.
  if (transformToScale_) transformToScale_->setLocalScale(initialScale_ * glm::clamp(coeff, least, most));
}

}  // namespace ladle::world::inline cameras
