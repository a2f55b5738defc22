#pragma once
#include <string>
#include <string_view>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// How a character is told what to show. Its animator is the one named, or else the first on or below its object.
class AnimatorManager final : public Component {
 public:
  /// Ignored while locked, when it was the last trigger too, and when a state of its name is playing.
  void SetTrigger(std::string_view trigger);
  /// Lets the last trigger through once more.
  void ResetLastTrigger() { lastTrigger_.clear(); }
  void LockAnimation(bool locker) { isLocked_ = locker; }

  void SetBool(std::string_view name, bool value);
  void SetParameter(std::string_view parameter, float value);
  void SetLayerWeight(int layer, float weight);

  /// Puts a model below the character back in its middle.
  void ResetPosition();
  /// An animator that is switched on again begins anew.
  void EnableAnimator();
  void DisableAnimator();
  Animator& GetAnimator();

 private:
  DESCRIBED(AnimatorManager);

  Ref<Animator> animator_;
  std::string lastTrigger_;
  bool isLocked_ = false;
};

}  // namespace ladle::world
