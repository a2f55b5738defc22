#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/ui/graphics/box.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "kernel/event.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline ui {

/// Asks for an advertisement; its owner shows it. While none is ready it is grey, and a tap floats the reason. It looks
/// anew when it is switched on, after a tap, and when the manager has news, which also switches it on: to hide it, hide
/// its parent.
class RewardedAdButton final : public Component {
 public:
  enum class RewardedAdButtonState { NoInternet, Loading, Available };

  /// Tapped while one is ready.
  Event<>& RewardedAdClicked() { return rewardedAdClicked_; }
  RewardedAdButtonState State() const { return state_; }
  void OnButtonClicked();
  void NoInternetFloat() { ActivateFloatingText(noInternetKey_); }
  void LoadingFloat() { ActivateFloatingText(loadingKey_); }

 private:
  DESCRIBED(RewardedAdButton);
  void created() override;
  void enabled() override { ChangeAdButton(); }
  void ChangeAdButton();
  void ActivateFloatingText(const std::string& key);

  Box::Style availableBackground_ = Box::Style::Buy;
  Box::Style loadingBackground_ = Box::Style::TooDear, noInternetBackground_ = Box::Style::TooDear;
  Ref<Box> backgroundImage_;
  Ref<Object> loadingVideoState_, videoText_;  // while it loads, the first stands for the second
  Ref<Button> button_;
  Ref<FloatingText> floatingText_;
  std::string localizationTableName_ = "Universal UI Table";
  std::string noInternetKey_ = "SET_NoInternet", loadingKey_ = "CUI_Loading";

  zeph::IAdManager* adManager_ = nullptr;
  Device* device_ = nullptr;
  RewardedAdButtonState state_ = RewardedAdButtonState::NoInternet;
  Subscription listening_;
  Event<> rewardedAdClicked_;
  WANTS(RewardedAdButton, adManager_, device_);
};

/// Moves while it is on.
class RewardedAdLoadingVideoState final : public Component {
  DESCRIBED(RewardedAdLoadingVideoState);
  void enabled() override;
  void disabled() override;

  Ref<Animator> loadingAnimator_;
};

}  // namespace ladle::world::inline ui
