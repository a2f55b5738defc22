// What graphs can ask about the manager, double revenue and advertisements.
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/online/restaurant_ads_accessor.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "kernel/clock.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline tutorials {

// The cast cuts towards zero: 59.9 seconds become 59 and -0.5 becomes 0, so a time that has just
// run out shows as 0 until a full second has passed. The wide count is then brought into an int.
static int WholeSeconds(Utc::duration time) {
  return saturate<int>(std::chrono::duration_cast<std::chrono::seconds>(time).count());
}

class IsManagerBoostActiveNode final : public AnswerFrom<OfflineEarningAccessor> {
  // Asks whether the data holds an event, without comparing any time here; the time left is
  // ManagerBoostTimeLeft's question.
  Value GetValue(std::string_view) override { return source_->HasOfflineManagerEventInData(); }

  zeph::Out result_;
  DESCRIBED(IsManagerBoostActiveNode);
};
FIELDS_OF(IsManagerBoostActiveNode, BaseNode, result_)

/// Negative once her time is over.
class ManagerBoostTimeLeft final : public zeph::BaseNode {
  Value GetValue(std::string_view) override {
    // End minus now: with the end 90 seconds ahead this gives 90, and 10 seconds after it -10.
    return WholeSeconds(offline_->GetInvocationTimeOfOfflineManagerEvent() - clock_->steadyUtc());
  }

  zeph::Out secondsLeft_;
  // Two dependencies are needed, so the node lists them in WANTS instead of taking one source_
  // from AnswerFrom.
  OfflineEarningAccessor* offline_ = nullptr;
  const Clock* clock_ = nullptr;
  DESCRIBED(ManagerBoostTimeLeft);
  WANTS(ManagerBoostTimeLeft, offline_, clock_);
};
FIELDS_OF(ManagerBoostTimeLeft, BaseNode, secondsLeft_)

class IsRevenueBoostActiveNode final : public AnswerFrom<RevenueBoostAccessor> {
  Value GetValue(std::string_view) override { return source_->HasRevenueEventInData(); }

  zeph::Out result_;
  DESCRIBED(IsRevenueBoostActiveNode);
};
FIELDS_OF(IsRevenueBoostActiveNode, BaseNode, result_)

class RevenueBoostTimeLeftNode final : public AnswerFrom<RevenueBoostAccessor> {
  // The accessor supplies the remainder itself, so no clock is wanted here, unlike in
  // ManagerBoostTimeLeft.
  Value GetValue(std::string_view) override { return WholeSeconds(source_->RemainingTime()); }

  zeph::Out secondsLeft_;
  DESCRIBED(RevenueBoostTimeLeftNode);
};
FIELDS_OF(RevenueBoostTimeLeftNode, BaseNode, secondsLeft_)

class RewardedAdWatchCountNode final : public AnswerFrom<RestaurantAdsAccessor> {
  Value GetValue(std::string_view) override { return source_->GetWatchedRewardedAdCount(); }

  zeph::Out watchedAdCount_;
  DESCRIBED(RewardedAdWatchCountNode);
};
FIELDS_OF(RewardedAdWatchCountNode, BaseNode, watchedAdCount_)

}  // namespace ladle::world::inline tutorials
