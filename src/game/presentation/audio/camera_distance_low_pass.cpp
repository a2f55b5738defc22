/*
 * Sets a low-pass parameter of the mixer from the size of the camera's view. The subscription to
 * the world's state lasts as long as the component, and the one to the camera's size only while
 * that world is active. Each reported size goes through Muffle to the mixer.
 */
#include <string>

#include "engine/scene/component.hpp"
#include "engine/sound/mixer.hpp"
#include "game/presentation/camera/camera_settings.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world::inline quor_audio {

/// From afar the restaurant sounds muffled. Only the world that the player is in has a say.
class QuorAudioCameraDistanceLowPassController final : public Component {
  DESCRIBED(QuorAudioCameraDistanceLowPassController);
  void started() override;
  void destroyed() override;
  void Muffle(float size);

  std::string lowPassParameterString_;
  Curve lowPassCurve_;  // hertz, from the smallest size (0) to the largest (1)

  const CameraControllerSettings* settings_ = nullptr;
  ICameraRegistry* camera_ = nullptr;
  Mixer* mixer_ = nullptr;
  universe::IWorldManager* world_ = nullptr;
  Subscription state_, size_;
  WANTS(QuorAudioCameraDistanceLowPassController, settings_, camera_, mixer_, world_);
};

FIELDS(QuorAudioCameraDistanceLowPassController, lowPassParameterString_, lowPassCurve_)

void QuorAudioCameraDistanceLowPassController::started() {
  state_ = world_->BindToWorldState([this](bool isActive) {
    // Ended first in either case, so a repeated report of an active world leaves one subscription,
    // and an inactive world none.
    size_.end();
    if (isActive) size_ = camera_->RegisterToOrtographicSizeChange([this](float size) { Muffle(size); });
  });
}

void QuorAudioCameraDistanceLowPassController::destroyed() {
  state_.end();
  size_.end();
}

// The settings turn the size into a share, and the curve turns that share into the frequency.
void QuorAudioCameraDistanceLowPassController::Muffle(float size) {
  mixer_->setParameter(lowPassParameterString_, lowPassCurve_.at(settings_->ShareOf(size)));
}

}  // namespace ladle::world::inline quor_audio
