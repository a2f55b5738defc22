/*
 * Moves a ListenableTransform on request, and puts its own object at the position which that one
 * reports. The subscription lasts from enabled to disabled, so moves made in between two such
 * spells are not followed.
 */
#include "foundation/scenes/listenable_transform.hpp"
#include "game/presentation/development/development_script.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline development {

/// Moves a ListenableTransform, and follows it by what that tells.
class ListenableTransformTester final : public DevelopmentScript {
 public:
  // Its own object is not touched here: it moves when OnUpdatePosition is called.
  void ChangePosition(const glm::vec3& newPos) { LTransform->UpdatePosition(newPos); }
  void OnUpdatePosition(Object& moved) { object().setPosition(moved.position()); }

 private:
  DESCRIBED(ListenableTransformTester);
  void enabled() override {
    listening_ = LTransform->SubscribeToOnChange(this, &ListenableTransformTester::OnUpdatePosition);
  }
  void disabled() override { listening_.end(); }

  Ref<zeph::ListenableTransform> LTransform;
  Subscription listening_;
};

FIELDS(ListenableTransformTester, LTransform)
METHODS(ListenableTransformTester, ChangePosition)

}  // namespace ladle::world::inline development
