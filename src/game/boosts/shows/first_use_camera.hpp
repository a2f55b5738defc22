#pragma once
#include "engine/scene/object.hpp"
#include "game/economy/boosts/boost_data.hpp"
#include "game/presentation/camera/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}

/// The first time that a player has a boost, the camera shows it to him, until he touches the screen.
class FirstUseCamera final {
 public:
  INJECTED(FirstUseCamera, (CameraManager & camera, BoostContextAccessor& boosts)) : camera_(camera), boosts_(boosts) {}

  /// Nothing when he has had that boost before, or a screen holds the camera.
  void Follow(BoostId boost, Object& star);
  /// These two leave the camera alone when the player or a screen has taken it meanwhile.
  void HandOver(Object& next);
  void Release();

 private:
  bool WasUsed(BoostId boost) const;
  bool IsFollowing() const;
  void Lock(Object& star);

  CameraManager& camera_;
  BoostContextAccessor& boosts_;
  Ref<Object> followed_;
};

}  // namespace ladle::world
