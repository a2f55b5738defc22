#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/online/social/account_linking.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// What the player sees of an attempt to sign in: `screens/accounts/parts/feedback.json`. Nothing else can be touched
/// while it runs, and a notice rises when it has come to nothing.
class SignInFeedback final : public Component {
 public:
  /// Tells the player when there is none.
  bool HasInternet();
  Task<LinkOutcome> Accompany(Task<LinkOutcome> attempt);

 private:
  DESCRIBED(SignInFeedback);
  void Tell(const char* key);

  Ref<Object> chefLoading_;
  Ref<FloatingText> notice_;
  const Device* device_ = nullptr;
  WANTS(SignInFeedback, device_);
};

}  // namespace ladle::world::inline ui
