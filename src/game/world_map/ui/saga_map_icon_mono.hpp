#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle {
class CanvasParticles;
class Mask;
}  // namespace ladle
namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

/// A preference: 0 from a world's unlocking until the map has shown it.
inline constexpr const char* UnlockAnimationSeen = "UnlockAnimationSeen";

enum class SagaMapIconState { Locked, UnlockedNext, Unlocking, Current, Finishing, Finished };

/// A world's house on the map, with its panel beside it. Houses take turns at the left and the right of the road. It
/// tells the map of taps and of the ends of its animations by signals.
class SagaMapIconMono final : public Component {
 public:
  /// `house` is a prefab. While it is locked, `shape` takes the place of its picture; without one it is grey.
  void Initialize(const std::string& world, const std::string& house, const std::string& shape);
  /// The player can see it now: a world that is finished gets its cup, and then the next one its colours.
  void Celebrate();
  void CleanUp();
  void OnButtonClicked();

  const std::string& WorldId() const { return worldId_; }
  SagaMapIconState State() const { return state_; }
  SagaMapWorldInfoSmallUI& Panel() const;
  /// The middle of the house.
  glm::vec3 Centre() const;
  Object& LocationIconTarget() const { return *locationIconTarget_; }

 private:
  DESCRIBED(SagaMapIconMono);
  SagaMapIconState ChooseState() const;
  void SetState(SagaMapIconState state);
  void Reveal(float share);
  Task<> PlayFinishingAnimation(CancelToken token);
  Task<> PlayUnlockingAnimation(CancelToken token);

  Ref<Box> base_;
  Ref<Object> darkHouse_, house_;  // the prefab is made below them
  Ref<Mask> reveal_;
  Ref<Rectangle> revealLine_;
  Ref<Object> lock_, tick_, glow_, sparkles_, centre_, locationIconTarget_;
  Ref<CanvasGroup> finishIcon_;
  Ref<CanvasParticles> unlockParticles_;
  Ref<zeph::ZephAudioPlayer> finishAudio_, unlockAudio_;
  Ref<SagaMapWorldInfoSmallUI> panel_;
  float fromRoad_ = 250, panelDistance_ = 536;
  float finishAnimationScaleDuration_ = 0.8f, finishAnimationDisappearDuration_ = 0.4f, finishAnimationStartScale_ = 3;
  float unlockAnimationDuration_ = 1.6f, particleWaitSeconds_ = 0.3f;

  const WorldUnlockAccessor* worlds_ = nullptr;
  SignalBus* signals_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  const Preferences* preferences_ = nullptr;
  std::string worldId_;
  SagaMapIconState state_ = SagaMapIconState::Locked;
  CancelSource animation_;
  WANTS(SagaMapIconMono, worlds_, signals_, prefabs_, preferences_);
};

}  // namespace ladle::world::inline ui
