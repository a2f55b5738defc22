#pragma once
#include <optional>
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/events/world/state/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class FloatingText;

enum class ClaimableState { NotPurchased = 0, NotSurpassed = 10, Surpassed = 20, Claimed = 30 };

/// Both are empty for a reward that cannot be shown.
struct SingleEventPassRewardUIData {
  std::string RewardIcon, RewardString;
};

struct SingleEventPassThresholdUIData {
  int Threshold = 0, Index = 0;
  SingleEventPassRewardUIData FreeRewardUIData, PassRewardUIData;
};

/// One reward of the pass. A tap claims it, offers the pass, or says what it takes.
class SingleEventPassRewardUI final : public Component {
 public:
  void SetReward(EventPassRewardGroup group, int threshold, QuorEventPassAccessor& pass,
                 const SingleEventPassRewardUIData& looks);
  /// A change that is seen lets it swell.
  void ChangeState(ClaimableState state);

  void OnClaimClicked();
  void OnIconClicked();

 private:
  DESCRIBED(SingleEventPassRewardUI);
  Ref<ImageView> rewardIconImage_;
  Ref<Label> rewardInfoText_, claimInfoText_;  // the second makes room for the button
  Ref<Object> tickIcon_, claimButtonObject_, lockIcon_, claimedGround_;
  Ref<CanvasGroup> reward_;
  Ref<FloatingText> floatingText_;

  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  QuorEventPassAccessor* pass_ = nullptr;
  int threshold_ = 0;
  EventPassRewardGroup group_{};
  std::optional<ClaimableState> state_;
  WANTS(SingleEventPassRewardUI, canvases_, screens_);
};

/// One threshold: its number on the track, between its two rewards.
class SingleEventPassThresholdUI final : public Component {
 public:
  void Setup(const SingleEventPassThresholdUIData& data, QuorEventPassAccessor& pass);
  /// Until it is told so it looks ahead of the player, whatever the pass says.
  void OnThresholdSurpassed();
  /// After a claim, and when the pass is bought.
  void Refresh();

 private:
  DESCRIBED(SingleEventPassThresholdUI);
  ClaimableState StateOf(EventPassRewardGroup group) const;

  Ref<SingleEventPassRewardUI> freeRewardUI_, passRewardUI_;
  Ref<Label> thresholdText_;
  Ref<Object> number_;
  Ref<CanvasGroup> greenThresholdImage_, thresholdNotSurpassedTints_;
  float colorAnimDuration_ = 0.25f;

  const QuorEventPassAccessor* pass_ = nullptr;
  int threshold_ = 0;
  bool isSurpassed_ = false;
};

}  // namespace ladle::world::inline ui
