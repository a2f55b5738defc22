#include "game/presentation/audio/camera_distance_low_pass.hpp"

#include "engine/sound/mixer.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world::inline quor_audio {

FIELDS(QuorAudioCameraDistanceLowPassController, lowPassParameterString_, lowPassCurve_)

void QuorAudioCameraDistanceLowPassController::started() {
  state_ = world_->BindToWorldState([this](bool isActive) {
    size_.end();
    if (isActive) size_ = camera_->RegisterToOrtographicSizeChange([this](float size) { Muffle(size); });
  });
}

void QuorAudioCameraDistanceLowPassController::destroyed() {
  state_.end();
  size_.end();
}

void QuorAudioCameraDistanceLowPassController::Muffle(float size) {
  mixer_->setParameter(lowPassParameterString_, lowPassCurve_.at(settings_->ShareOf(size)));
}

}  // namespace ladle::world::inline quor_audio
