#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/localisation/download_ui.hpp"
#include "kernel/completion.hpp"
#include "kernel/forward.hpp"
#include "services/forward.hpp"

namespace ladle::inline localisation {

/// The popup for it. What breaks off can be tried again. Closing it is declining, also while it downloads: a slow line
/// holds nobody back from his restaurant.
class GenericDownloadUI final : public Component, public IDownloadUI {
 public:
  void StartDownload(Request request) override;
  Task<bool> WaitUntilDownloadComplete() override;

  void OnDownloadClicked();
  void OnRejectClicked();
  void PromptNoInternet();
  void CloseUI();
  /// It waits for the player's answer.
  bool IsAsking() const;
  /// It asks once more, since the last attempt came to nothing.
  bool HasFailed() const { return hasFailed_; }

 private:
  DESCRIBED(GenericDownloadUI);
  void created() override;
  void ShowQuestion(bool isAsking);
  void OnProgressChanged(float progress);
  void TellOfFailure();
  void Finish(bool hasSucceeded);

  Task<> DownloadProgressAsync();
  Task<bool> SignIn(CancelToken token);
  Task<bool> ConnectToCloud(CancelToken token);
  Task<> Fetch(CancelToken token);

  Ref<Frame> frame_;
  Ref<Object> askToDownloadPanel_, downloadProgressPanel_;
  Ref<Label> questionLabel_, sliderInfo_;
  Ref<ImageView> image_;
  Ref<Bar> slider_;
  Ref<CanvasGroup> noInternetText_;
  float connectToInternetFloatDuration_ = 2, connectToInternetFloatHeight_ = 60;
  Ease connectToInternetFloatEase_ = Ease::InCubic;

  zeph::IZephLogger* logger_ = nullptr;
  zeph::IAssetProvider* assets_ = nullptr;
  zeph::IErrorHandler* errors_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  zeph::BucketRegionProvider* regions_ = nullptr;
  const Device* device_ = nullptr;
  SignalBus* signals_ = nullptr;

  Request request_;
  Completion<bool> outcome_;
  CancelSource downloading_;
  bool hasFailed_ = false;
  float hintHeight_ = 0;
  Tween hint_;
  Subscription dismissal_;
  WANTS(GenericDownloadUI, logger_, assets_, errors_, authentication_, regions_, device_, signals_);
};

}  // namespace ladle::inline localisation
