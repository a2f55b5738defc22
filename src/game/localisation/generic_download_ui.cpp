/*
 * Asks whether a bundle group may be fetched, loads it while a bar shows the progress, and settles
 * one outcome for each request. StartDownload resets the panel and must come before the wait,
 * since it puts a fresh outcome in place. The download then starts from the button, or at once if
 * no question is wanted: it signs in, connects to the cloud where needed, and fetches. Success and
 * rejection both end in Finish. A failure settles nothing but brings the question back, so the
 * player can try again or decline.
 */
#include "game/localisation/generic_download_ui.hpp"

#include "engine/device/device.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/region/remote_manifest.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "services/online/authentication.hpp"

namespace ladle::inline localisation {

FIELDS(LanguageDownloadAnalyticsEvent, State, Lang)
FIELDS(GenericDownloadUI, frame_, askToDownloadPanel_, downloadProgressPanel_, questionLabel_, sliderInfo_, image_,
       slider_, noInternetText_, connectToInternetFloatDuration_, connectToInternetFloatHeight_,
       connectToInternetFloatEase_)
METHODS(GenericDownloadUI, OnDownloadClicked, OnRejectClicked)

void GenericDownloadUI::created() {
  // Noted once, before anything moves the text, as the hint's rise is measured from here.
  hintHeight_ = need<Rectangle>(noInternetText_->object()).anchoredPosition().y;
  dismissal_ = frame_->dismissed().add([this] { OnRejectClicked(); });
}

// The panel

void GenericDownloadUI::StartDownload(Request request) {
  downloading_.cancel();
  // The new outcome is in place before the old one is set, so whoever reacts to that false already
  // finds the new request's.
  std::exchange(outcome_, Completion<bool>()).set(false);
  request_ = std::move(request);
  hasFailed_ = false;

  // Stopped before the text is made invisible, or the running animation would bring it back.
  hint_.kill();
  noInternetText_->setAlpha(0);
  image_->object().setActive(!request_.downloadSprite.empty());
  if (!request_.downloadSprite.empty()) image_->setIcon(request_.downloadSprite);
  Label::setLocale(object(), request_.isInitialDownload ? request_.locale : "");
  if (!request_.questionLabelString.empty()) questionLabel_->setText(request_.questionLabelString);
  ShowQuestion(true);
  frame_->open().forget();
  if (!request_.askToDownload) DownloadProgressAsync().forget();
}

Task<bool> GenericDownloadUI::WaitUntilDownloadComplete() {
  // Waits on a copy, so that a waiter stays with its own request when StartDownload replaces the
  // member.
  co_return co_await Completion(outcome_);
}

bool GenericDownloadUI::IsAsking() const {
  return frame_->isOpen() && askToDownloadPanel_->isActive();
}

void GenericDownloadUI::OnDownloadClicked() {
  // A second click finds the progress panel in place of the question and starts no second
  // download.
  if (!IsAsking()) return;
  if (!device_->isOnline()) return PromptNoInternet();
  DownloadProgressAsync().forget();
}

void GenericDownloadUI::OnRejectClicked() {
  // Dismissing the frame leads here too, possibly in the middle of a download, and the token then
  // cancels the tracker in Fetch.
  downloading_.cancel();
  Finish(false);
}

void GenericDownloadUI::PromptNoInternet() {
  hasFailed_ = true;
  // Runs from 0 to 1 while the text climbs and fades: at 0.25 it has done a quarter of the height
  // and has an alpha of 0.75.
  auto rise = [this](float way) {
    need<Rectangle>(noInternetText_->object())
        .setAnchoredPosition({0, hintHeight_ + connectToInternetFloatHeight_ * way});
    noInternetText_->setAlpha(1 - way);
  };
  hint_.kill();
  // Puts the text back at once, so a repeated click restarts the hint from the bottom.
  rise(0);
  hint_ = scene().part<Tweens>().run(*this, connectToInternetFloatDuration_, rise);
  hint_.ease(connectToInternetFloatEase_).realTime();
}

void GenericDownloadUI::CloseUI() {
  frame_->close().forget();
}

void GenericDownloadUI::ShowQuestion(bool isAsking) {
  askToDownloadPanel_->setActive(isAsking);
  downloadProgressPanel_->setActive(!isAsking);
}

void GenericDownloadUI::OnProgressChanged(float progress) {
  // Whole percents keep label and bar in agreement: 0.5 gives 50 and a share of 0.5. The bar is
  // sent off only when that share differs from its own, not on every frame.
  const int percent = saturate<int>(progress * 100);
  sliderInfo_->setArguments({{"0", toText(percent)}});
  if (const float share = float(percent) / 100; share != slider_->share()) slider_->glideTo(share, 0.1);
}

void GenericDownloadUI::TellOfFailure() {
  hasFailed_ = true;
  questionLabel_->setKey("Universal UI Table/DL_Failed");
  ShowQuestion(true);
}

void GenericDownloadUI::Finish(bool hasSucceeded) {
  CloseUI();
  outcome_.set(hasSucceeded);
}

// The download

Task<> GenericDownloadUI::DownloadProgressAsync() {
  downloading_ = CancelSource{this->token()};
  // Kept as a copy, since a later download replaces the source. The source itself hangs on this
  // component's token.
  const CancelToken token = downloading_.token();
  hasFailed_ = false;
  ShowQuestion(false);
  slider_->setShare(0);
  OnProgressChanged(0);
  try {
    // Failing to sign in counts as having no internet: the question returns with the hint instead
    // of the message of failure.
    if (!co_await SignIn(token)) {
      ShowQuestion(true);
      co_return PromptNoInternet();
    }
    if (assets_->IsUsingLocalManifest() && !co_await ConnectToCloud(token)) co_return TellOfFailure();
    co_await Fetch(token);
  } catch (const std::exception& failure) {
    logger_->E(std::string("Exception at GenericDownloadUI.DownloadBundle: ") + failure.what());
    co_return TellOfFailure();
  }
  // Fired only when the group has loaded, so attempts that failed are not counted.
  signals_->fire(LanguageDownloadAnalyticsEvent{request_.isInitialDownload ? 0 : 1, request_.locale});
  Finish(true);
}

Task<bool> GenericDownloadUI::SignIn(CancelToken token) {
  if (!authentication_->IsLoggedIn()) co_await authentication_->SignInAnonymously(token, zeph::PushLocal::Yes);
  // Sign-in may return although the player has declined meanwhile, and the download must not go on
  // then.
  token.throwIfCancelled();
  co_return authentication_->IsLoggedIn();
}

Task<bool> GenericDownloadUI::ConnectToCloud(CancelToken token) {
  assets_->SetRemoteConnection(true);
  if (co_await zeph::FetchRemoteManifest(*this, *assets_, *regions_, *logger_, {}, token)) co_return true;
  const char* text = zeph::AssetProviderFailedText;
  // Reported here and answered with false, so the caller shows the failure without logging it a
  // second time.
  errors_->FromException(std::make_exception_ptr(zeph::AssetProviderException(text, 0)),
                         {.crashMessage = text, .worldId = ""});
  co_return false;
}

Task<> GenericDownloadUI::Fetch(CancelToken token) {
  assets_->PutBundleGroupFirst(request_.bundleId);
  auto tracker = assets_->EnsureBundleGroupIsLoaded(request_.bundleId, {});
  // Lasts as long as this coroutine and holds the tracker by value, so cancelling also stops the
  // load itself.
  Subscription stopping = token.onCancelled([tracker] { tracker->Cancel(); });
  while (!tracker->IsComplete()) {
    // The wait comes before the update, so the last round still shows the final progress. A group
    // that is already loaded skips the loop.
    co_await endOfFrame(token);
    OnProgressChanged(tracker->Progress());
  }
  // Complete only means that it has ended. The exception goes to DownloadProgressAsync, which logs
  // it and asks again.
  if (!tracker->Success()) {
    throw FontException(FontExceptionCode::DownloadProblem,
                        "Download Tracker of " + request_.bundleId + " completed unsuccessful.");
  }
}

}  // namespace ladle::inline localisation
