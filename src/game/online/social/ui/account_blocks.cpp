/*
 * Runs the sign-in card with two state machines side by side: one gets the player signed in to the
 * cloud and then shows the Apple part, the other moves the Facebook part between unlinked, signing
 * in, linked and unlinking. The states keep nothing but their card, through which they call
 * AccountLinking and show or hide objects. Both machines start a frame after the card is enabled
 * and are asked to exit when it is disabled. A Facebook click switches its machine, while an Apple
 * click calls the linking directly.
 */
#include "game/online/social/ui/account_blocks.hpp"

#include "engine/paint/markup.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "flow/state_machine/state.hpp"
#include "game/online/authentication/facebook_access.hpp"
#include "game/online/social/ui/sign_in_feedback.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/class.hpp"
#include "kernel/completion.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(AccountBlocks, signInButton_, linkedStateParent_, unavailable_, applePart_, appleButton_, appleSignInObj_,
       explanation_, facebookNameField_, feedback_)
METHODS(AccountBlocks, SignInWithFacebookClicked, UnlinkFacebookClicked, SignInWithApple)

class AccountBlocks::State : public zeph::ZephStateBase<> {
 public:
  explicit State(AccountBlocks& blocks) : blocks_(blocks) {}

 protected:
  /// Unless the card has gone meanwhile.
  template <class Next>
  void GoOnTo() {
    // A login can outlast the card. Once disabled() has cancelled shown_, the switch is dropped,
    // and FacebookEntryState chooses afresh when the card is enabled again.
    if (!blocks_->shown_.isCancelled()) StateMachine().SwitchToState<Next>();
  }
  Ref<AccountBlocks> blocks_;

 private:
  void Setup() override {}
  Task<> Exit(CancelToken) override { co_return; }
  void CleanUp() override {}
};

// The cloud's account

class AccountBlocks::CloudLoggedInState final : public State {
  using State::State;
  Task<> Entry(CancelToken) override { co_return blocks_->ShowApple(); }
};

// First state at each showing. A player who is already signed in passes straight through; after a
// failed sign-in the machine rests here, with the Apple part hidden as enabled() left it.
class AccountBlocks::CloudNotLoggedInState final : public State {
  using State::State;
  Task<> Entry(CancelToken) override {
    if (co_await blocks_->linking_->SignInAnonymously()) GoOnTo<CloudLoggedInState>();
  }
};

// The social account

class AccountBlocks::UnlinkedToFacebookState final : public State {
  using State::State;
  Task<> Entry(CancelToken) override { co_return blocks_->signInButton_->setActive(true); }
};

class AccountBlocks::LinkedToFacebookState final : public State {
  using State::State;
  Task<> Entry(CancelToken) override {
    const zeph::AuthUserInfo* user = blocks_->authentication_->GetActiveUser();
    // The name comes from the player's profile, so markup is taken out before the label gets it.
    // Without a user the label is empty.
    blocks_->facebookNameField_->setText(withoutMarkup(user ? user->profile.displayName : ""));
    blocks_->signInButton_->setActive(false);
    co_return blocks_->linkedStateParent_->setActive(true);
  }
  Task<> Exit(CancelToken) override { co_return blocks_->linkedStateParent_->setActive(false); }
};

class AccountBlocks::FacebookEntryState final : public State {
  using State::State;
  Task<> Entry(CancelToken) override {
    zeph::IFacebookAccess& facebook = *blocks_->facebook_;
    blocks_->signInButton_->setActive(false);
    // The notice stands while Facebook initializes. If that throws or changes nothing, the machine
    // rests here with the notice on and the sign-in button off.
    blocks_->unavailable_->setActive(!facebook.IsFacebookAvailable());
    try {
      if (!facebook.IsFacebookAvailable()) co_await facebook.InitializeFacebook();
    } catch (const std::exception&) {  // the card says so
    }
    if (!facebook.IsFacebookAvailable()) co_return;
    blocks_->unavailable_->setActive(false);
    blocks_->linking_->IsFacebookConnected() ? GoOnTo<LinkedToFacebookState>() : GoOnTo<UnlinkedToFacebookState>();
  }
};

// Switched has no branch, because the session is then being reloaded. During the attempt further
// sign-in clicks do nothing, as they count only in UnlinkedToFacebookState.
class AccountBlocks::SignIntoFacebookState final : public State {
  using State::State;
  Task<> Entry(CancelToken) override {
    const LinkOutcome outcome = co_await blocks_->feedback_->Accompany(blocks_->linking_->ConnectFacebook());
    if (outcome == LinkOutcome::Linked) GoOnTo<LinkedToFacebookState>();
    if (outcome == LinkOutcome::Failed) GoOnTo<UnlinkedToFacebookState>();
  }
};

class AccountBlocks::UnlinkFromFacebookState final : public State {
  using State::State;
  // Nothing to wait for: unlinking only sets a preference on this device.
  Task<> Entry(CancelToken) override {
    blocks_->linking_->UnlinkFacebook();
    co_return GoOnTo<UnlinkedToFacebookState>();
  }
};

// The card

void AccountBlocks::Inject(AccountLinking& linking, zeph::IAuthenticationManager& authentication,
                           zeph::IFacebookAccess& facebook, zeph::ZephStateMachineFactory machines,
                           SignalBus& signals) {
  linking_ = &linking;
  authentication_ = &authentication;
  facebook_ = &facebook;
  signals_ = &signals;
  mainUIStateMachine_ = MakeMachine<CloudNotLoggedInState, CloudLoggedInState>(machines);
  facebookUIStateMachine_ = MakeMachine<UnlinkedToFacebookState, SignIntoFacebookState, LinkedToFacebookState,
                                        FacebookEntryState, UnlinkFromFacebookState>(machines);
}

// Registers one instance of each listed state. A state that is to be switched to must therefore be
// in its machine's list in Inject.
template <class... States>
Owned<zeph::IZephStateMachine> AccountBlocks::MakeMachine(zeph::ZephStateMachineFactory& machines) {
  Owned<zeph::IZephStateMachine> machine = machines();
  machine->SetSettings({.dontSwitchToSameState = true});
  (machine->RegisterUniqueState(makeOwned<States>(*this)), ...);
  return machine;
}

void AccountBlocks::enabled() {
  applePart_->setActive(false);
  explanation_->setActive(true);
  // A cancelled source stays cancelled, so each showing needs a new one before the two runs take
  // their tokens.
  shown_ = CancelSource();
  RunWhileShown<CloudNotLoggedInState>(*mainUIStateMachine_, shown_.token()).forget();
  RunWhileShown<FacebookEntryState>(*facebookUIStateMachine_, shown_.token()).forget();
}

void AccountBlocks::disabled() {
  shown_.cancel();
}

void AccountBlocks::destroyed() {
  for (auto* machine : {facebookUIStateMachine_.get(), mainUIStateMachine_.get()})
    if (machine) machine->Dispose();
}

template <class First>
Task<> AccountBlocks::RunWhileShown(zeph::IZephStateMachine& machine, CancelToken shown) {
  co_await nextFrame(shown);  // a screen is also on for a moment when it is made
  // The run of an earlier showing may still be exiting, so this one waits for it before it starts
  // the machine again.
  co_await machine.WaitUntilMachineExit().endedBy(shown);
  machine.StartStateMachine<First>();
  // Nobody sets this completion, so only the token ends the wait. Quietly, so that the
  // cancellation doesn't throw past RequestExit.
  co_await Completion<>().endedBy(shown).quietly();
  machine.RequestExit();
}

void AccountBlocks::SignInWithFacebookClicked() {
  if (!facebookUIStateMachine_->CheckCurrentState<UnlinkedToFacebookState>() || !feedback_->HasInternet()) return;
  ReportClick("on");
  facebookUIStateMachine_->SwitchToState<SignIntoFacebookState>();
}

void AccountBlocks::UnlinkFacebookClicked() {
  ReportClick("off");
  facebookUIStateMachine_->SwitchToState<UnlinkFromFacebookState>();
}

void AccountBlocks::ReportClick(const char* content) {
  signals_->fire(UIClickAnalyticsEvent{"Visual_ClickUI_SettingsFbLogin", content, screenSequenceID_});
}

void AccountBlocks::SignInWithApple() {
  if (feedback_->HasInternet()) AppleLogin().forget();
}

Task<> AccountBlocks::AppleLogin() {
  // Only Linked changes what the card shows: a failure leaves all as it was, and a switch reloads
  // the session.
  if (co_await feedback_->Accompany(linking_->ConnectApple()) == LinkOutcome::Linked) ShowApple();
}

// For example, where Apple is offered but not connected, the part and its button are on, the
// explanation and the signed-in object off.
void AccountBlocks::ShowApple() {
  applePart_->setActive(linking_->OffersApple());
  explanation_->setActive(!linking_->OffersApple());
  appleButton_->setActive(!linking_->IsAppleConnected());
  appleSignInObj_->setActive(linking_->IsAppleConnected());
}

}  // namespace ladle::world::inline ui
