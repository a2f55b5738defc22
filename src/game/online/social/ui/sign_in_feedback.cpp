/*
 * Shows the player how an attempt to sign in fares. Accompany covers the screen while the attempt
 * runs, and Tell lets a translated notice rise when it fails or the device is offline.
 */
#include "game/online/social/ui/sign_in_feedback.hpp"

#include "engine/device/device.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/presentation/widgets/floating_text.hpp"

namespace ladle::world::inline ui {

FIELDS(SignInFeedback, chefLoading_, notice_)

bool SignInFeedback::HasInternet() {
  if (!device_->isOnline()) Tell("Common/accountOffline");
  return device_->isOnline();
}

Task<LinkOutcome> SignInFeedback::Accompany(Task<LinkOutcome> attempt) {
  chefLoading_->setActive(true);
  // An attempt that ends without a value counts as Failed, so the cover is lifted then too. Only
  // Switched leaves it up.
  const LinkOutcome outcome = (co_await std::move(attempt).quietly()).value_or(LinkOutcome::Failed);
  if (outcome != LinkOutcome::Switched) chefLoading_->setActive(false);
  if (outcome == LinkOutcome::Failed) Tell("Common/accountFailed");
  co_return outcome;
}

void SignInFeedback::Tell(const char* key) {
  notice_->Text().setKey(key);
  notice_->Float();
}

}  // namespace ladle::world::inline ui
