#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "flow/state_machine/state_machine.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "services/forward.hpp"

namespace ladle::world {
class AccountLinking;
}

namespace ladle::world::inline ui {

class SignInFeedback;

/// The card of the settings on which the player signs in. While it is shown, one machine sees that he has an account in
/// the cloud and offers the device's login, and another follows the link to his social account.
class AccountBlocks final : public Component {
 public:
  INJECT(AccountBlocks, (AccountLinking & linking, zeph::IAuthenticationManager& authentication,
                         zeph::IFacebookAccess& facebook, zeph::ZephStateMachineFactory machines, SignalBus& signals));

  /// For analytics.
  void SetScreenID(int id) { screenSequenceID_ = id; }

  void SignInWithFacebookClicked();
  void UnlinkFacebookClicked();
  void SignInWithApple();

 private:
  DESCRIBED(AccountBlocks);
  class State;
  class CloudNotLoggedInState;
  class CloudLoggedInState;
  class FacebookEntryState;
  class UnlinkedToFacebookState;
  class SignIntoFacebookState;
  class LinkedToFacebookState;
  class UnlinkFromFacebookState;

  void enabled() override;
  void disabled() override;
  void destroyed() override;
  template <class... States>
  Owned<zeph::IZephStateMachine> MakeMachine(zeph::ZephStateMachineFactory& machines);
  template <class First>
  Task<> RunWhileShown(zeph::IZephStateMachine& machine, CancelToken shown);
  Task<> AppleLogin();
  void ShowApple();
  void ReportClick(const char* content);

  Ref<Object> signInButton_, linkedStateParent_, unavailable_, applePart_, appleButton_, appleSignInObj_, explanation_;
  Ref<Label> facebookNameField_;
  Ref<SignInFeedback> feedback_;

  AccountLinking* linking_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  zeph::IFacebookAccess* facebook_ = nullptr;
  SignalBus* signals_ = nullptr;
  Owned<zeph::IZephStateMachine> mainUIStateMachine_, facebookUIStateMachine_;
  CancelSource shown_;
  int screenSequenceID_ = 0;
};

}  // namespace ladle::world::inline ui
