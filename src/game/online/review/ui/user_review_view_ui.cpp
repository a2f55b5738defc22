/*
 * Runs the rating popup from the first star to its closing. A press of the button either sends the
 * rating or, for a low one, first switches to the comment layout and sends at the second press.
 * Sending fires an analytics event, then launches the store's dialog for a high rating, then
 * closes after a delay. Three flags steer this: which layout is shown, whether input counts, and
 * whether the player may close it yet.
 */
#include <algorithm>

#include "engine/controls/text_field.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/logging/logger.hpp"
#include "game/online/review/user_review_manager.hpp"
#include "game/online/review/user_review_prompter_system.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "kernel/characters.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The rating popup. Four stars or five lead to the store's dialog; with fewer it asks what could be better.
class UserReviewViewUI final : public UICanvasBase<UserReviewCanvasData> {
 public:
  void SendReviewClicked();
  void CloseWithAnimation();

 private:
  DESCRIBED(UserReviewViewUI);
  // In characters; longer comments are cut, not refused.
  static constexpr std::size_t longestReview = 99;

  void OnAwake() override {
    // Starts from the stars that are lit in the scene, so the button has a rating to send even if
    // no star is tapped.
    starRating_ = int(std::ranges::count_if(starRatingList_, [](auto& star) { return star->isOn(); }));
  }
  void OnUIOpened(const UserReviewCanvasData&) override;
  UserReviewCanvasData Sample() override { return {}; }
  void OnDismissed() override { CloseWithAnimation(); }

  bool ShouldOpenNativeStoreDialogue() const { return starRating_ > 3; }
  void OnStarChanged(int index, bool isOn);
  void ShowLayout();
  void SendReview();
  // The token is that of the current opening, so closing the popup ends the wait.
  Task<> WaitForAnim(CancelToken opening);
  Task<> OpenNativeStoreDialogue();
  Task<> StartClosingAnim(CancelToken opening);

  std::vector<Ref<Toggle>> starRatingList_;
  Ref<TextField> reviewField_;
  Ref<Object> rateLayout_, commentArea_, sendImage_;
  Ref<ImageView> headlineImage_;
  std::string rateIcon_, reviewIcon_;
  Ref<Rectangle> panel_;
  Ref<Label> headline_, buttonText_;
  std::string headlineTextOnRateLayout_, buttonTextOnRateLayout_, headlineTextOnReviewLayout_,
      buttonTextOnReviewLayout_;
  // The times are in seconds and run in real time.
  float heightOnRateLayout_ = 0, heightOnReviewLayout_ = 0, animTime_ = 0, closeDelayTime_ = 0;

  zeph::IZephUserReviewManager* reviewManager_ = nullptr;
  int starRating_ = 0;
  // interactable_ guards both buttons; closeable_ is needed for closing only.
  bool ratingSent_ = false, interactable_ = false, closeable_ = false;
  WANTS(UserReviewViewUI, reviewManager_);
};

FIELDS_OF(UserReviewViewUI, CanvasUI, starRatingList_, reviewField_, rateLayout_, commentArea_, sendImage_,
          headlineImage_, rateIcon_, reviewIcon_, panel_, headline_, buttonText_, headlineTextOnRateLayout_,
          buttonTextOnRateLayout_, headlineTextOnReviewLayout_, buttonTextOnReviewLayout_, heightOnRateLayout_,
          heightOnReviewLayout_, animTime_, closeDelayTime_)
METHODS(UserReviewViewUI, SendReviewClicked, CloseWithAnimation)

void UserReviewViewUI::OnUIOpened(const UserReviewCanvasData&) {
  // All three are cleared, since the same object may be opened again after a review was sent.
  ratingSent_ = interactable_ = closeable_ = false;
  reviewField_->setText({});
  ShowLayout();
  for (int star = 0; star < std::ssize(starRatingList_); ++star)
    whileOpen_ += starRatingList_[star]->changed().add([=, this](bool isOn) { OnStarChanged(star, isOn); });
  // Started after the flags are cleared, since it is what sets two of them again.
  WaitForAnim(CloseCancellationToken()).forget();
}

/// It comes unasked, so a tap that was meant for the restaurant must not answer it.
Task<> UserReviewViewUI::WaitForAnim(CancelToken opening) {
  // With an animTime_ of 0.5 and a closeDelayTime_ of 2, the button works after 0.5 seconds and
  // closing after 2.5.
  co_await seconds(animTime_, TimeKind::Real, opening);
  interactable_ = true;
  co_await seconds(closeDelayTime_, TimeKind::Real, opening);
  closeable_ = true;
}

/// The rating is the star that was tapped, also when that has put it out.
void UserReviewViewUI::OnStarChanged(int index, bool isOn) {
  starRating_ = index + 1;
  const int lit = isOn ? index + 1 : index;
  for (int star = 0; star < std::ssize(starRatingList_); ++star) starRatingList_[star]->setQuietly(star < lit);
}

void UserReviewViewUI::ShowLayout() {
  // The two layouts exclude each other, and ratingSent_ alone decides between them. It must be set
  // before this is called.
  rateLayout_->setActive(!ratingSent_);
  commentArea_->setActive(ratingSent_);
  sendImage_->setActive(ratingSent_);
  headlineImage_->setIcon(ratingSent_ ? reviewIcon_ : rateIcon_);
  headline_->setKey(ratingSent_ ? headlineTextOnReviewLayout_ : headlineTextOnRateLayout_);
  buttonText_->setKey(ratingSent_ ? buttonTextOnReviewLayout_ : buttonTextOnRateLayout_);
  panel_->setSize({panel_->size().x, ratingSent_ ? heightOnReviewLayout_ : heightOnRateLayout_});
}

void UserReviewViewUI::SendReviewClicked() {
  if (!interactable_) return;
  // With 3 stars the first press stops here and shows the comment field; the second finds
  // ratingSent_ set and goes on. With 5 stars the first press goes on at once.
  if (!ratingSent_ && !ShouldOpenNativeStoreDialogue()) {
    ratingSent_ = true;
    return ShowLayout();
  }
  // This also blocks CloseWithAnimation, so from here on the popup is closed by StartClosingAnim.
  interactable_ = false;  // it is sent once
  SendReview();
  // Works only if RequestReviewFlow has brought its data before, as OpenUserReviewUI sees to
  // before it shows the popup.
  if (ShouldOpenNativeStoreDialogue()) OpenNativeStoreDialogue().forget();
  StartClosingAnim(CloseCancellationToken()).forget();
}

void UserReviewViewUI::SendReview() {
  const std::string& comment = reviewField_->text();
  std::string review(characters::first(comment, longestReview));
  // An empty comment is replaced by a marker that tells the two routes apart, so the event always
  // carries some text.
  if (review.empty()) review = ShouldOpenNativeStoreDialogue() ? "N#" : "E#";
  // The text is moved into the event, so the log below takes the comment from the field.
  Signals().fire(universe::UserReviewSentEvent{"Player_Sent_Review", std::move(review), starRating_});
  Logger().I("UserReviewUI: Analytics event fired with params Review: {0} Rating: {1}", {comment, starRating_});
}

Task<> UserReviewViewUI::OpenNativeStoreDialogue() {
  try {
    if (!co_await reviewManager_->LaunchReviewFlow()) co_return Logger().I("UserReviewUI: Launch user review failed.");
    Logger().I("UserReviewUI: User Review Native Dialogue has been successfully launched.");
    // Fired only after a successful launch, because UserReviewPrompterSystem takes it as the
    // reason not to ask again.
    Signals().fire(universe::NativeUserReviewOpenedSuccessfully{});
  } catch (const std::exception&) {
    // The caller forgets this task, so a failure has to be logged here.
    zeph::LogReviewFailure(Logger(), "UserReviewViewUI.OpenNativeStoreDialogue", "LaunchingNativeDialogue");
  }
}

void UserReviewViewUI::CloseWithAnimation() {
  if (interactable_ && closeable_) RequestClose();
}

Task<> UserReviewViewUI::StartClosingAnim(CancelToken opening) {
  // Goes to RequestClose directly, since CloseWithAnimation would refuse while interactable_ is
  // false.
  co_await seconds(animTime_, TimeKind::Real, opening);
  RequestClose();
}

}  // namespace ladle::world::inline ui
