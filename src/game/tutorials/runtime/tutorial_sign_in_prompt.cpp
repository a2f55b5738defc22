/*
 * Offers account sign-in on the tutorial canvas during the listed tutorials. SetUpCanvas sets
 * which buttons show for the coming tutorial; a login method then starts an attempt if there is
 * internet, and HideOnceLinked removes the button on success.
 */
#include "engine/scene/object.hpp"
#include "game/online/authentication/facebook_access.hpp"
#include "game/online/social/ui/sign_in_feedback.hpp"
#include "game/tutorials/runtime/tutorial_canvas.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"

namespace ladle::world::inline ui {

/// Lets a player who has a restaurant elsewhere fetch it, without going through the first tutorials again.
class TutorialSignInPrompt final : public Component, public ITutorialCanvasPart {
 public:
  void SetUpCanvas(const std::string& identifier) override {
    // Governs both buttons: a player already logged into Facebook is not offered Apple either.
    const bool isOffered = contains(facebookTutorialIdentifiers_, identifier) && !facebook_->IsUserLoggedIntoFacebook();
    facebookButton_->setActive(isOffered);
    appleButton_->setActive(isOffered && linking_->OffersApple() && !linking_->IsAppleConnected());
  }
  void LoginFacebook() {
    if (feedback_->HasInternet()) HideOnceLinked(facebookButton_, linking_->ConnectFacebook()).forget();
  }
  void LoginApple() {
    if (feedback_->HasInternet()) HideOnceLinked(appleButton_, linking_->ConnectApple()).forget();
  }

 private:
  DESCRIBED(TutorialSignInPrompt);
  // Both arguments are taken by value, because the coroutine goes on after the login method has
  // returned.
  Task<> HideOnceLinked(Ref<Object> button, Task<LinkOutcome> attempt) {
    // Any outcome but Linked leaves the button in place for another try.
    if (co_await feedback_->Accompany(std::move(attempt)) == LinkOutcome::Linked) button->setActive(false);
  }

  std::vector<std::string> facebookTutorialIdentifiers_;
  Ref<Object> facebookButton_, appleButton_;
  Ref<SignInFeedback> feedback_;

  AccountLinking* linking_ = nullptr;
  zeph::IFacebookAccess* facebook_ = nullptr;
  WANTS(TutorialSignInPrompt, linking_, facebook_);
};

FIELDS(TutorialSignInPrompt, facebookTutorialIdentifiers_, facebookButton_, appleButton_, feedback_)
METHODS(TutorialSignInPrompt, LoginFacebook, LoginApple)

}  // namespace ladle::world::inline ui
