#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/pass/ui/threshold_entry.hpp"
#include "game/presentation/flights/forward.hpp"
#include "kernel/event.hpp"

namespace ladle {
class Prefabs;
class ScrollView;
}  // namespace ladle

namespace ladle::world::inline ui {

/// Base of what shows a pass and follows it.
class ZephEventPassUIBase : public Component {
 protected:
  void RegisterToEvents(QuorEventPassAccessor& pass);
  void UnregisterFromEvents() { following_.clear(); }

 private:
  virtual void OnEventPassActivated() {}
  virtual void OnThresholdSurpassed(int /*index*/, int /*threshold*/) {}
  virtual void OnRewardClaimed(int /*index*/, int /*threshold*/, EventPassRewardGroup) {}
  Subscriptions following_;
};

/// The scrolling track of the pass, with an entry for each threshold. What is claimed on it is paid at once, and flies
/// when the screen closes.
class EventPassThresholdListManager final : public ZephEventPassUIBase {
 public:
  void SetupOnFirstOpen(QuorEventPassAccessor& pass);
  void OnUIOpened() { RegisterToEvents(*pass_); }
  void OnUIClosed();
  /// What is paid along with the pass.
  void AddToFlight(const CurrencyValue& prize) { claimed_.Add(prize); }

  /// Its lower edge, over that of the page.
  void EndAbove(float height);
  /// Brings that entry as near to the middle as it can come.
  void ScrollTo(int index);
  void JumpTo(int index);
  void SetThresholdSurpassed(int index) { entries_.at(std::size_t(index))->OnThresholdSurpassed(); }
  /// Fills the track down to the number of so many entries; parts of one are on the way there.
  void FillTrack(float entries);

 private:
  DESCRIBED(EventPassThresholdListManager);
  void enabled() override { OnEventPassActivated(); }  // it may have been paid for while the screen was closed
  void OnEventPassActivated() override;
  void OnRewardClaimed(int index, int threshold, EventPassRewardGroup group) override;
  SingleEventPassRewardUIData LooksOf(int threshold, EventPassRewardGroup group) const;
  float GetY(int index) const;

  std::string entry_;  // the prefab
  Ref<ScrollView> scrollRect_;
  Ref<Object> contentTransform_;
  Ref<Rectangle> bannersHolderTransform_, track_;
  float scrollToDuration_ = 0.4f;

  Prefabs* prefabs_ = nullptr;
  const CurrencyDefinitionAccessor* currencies_ = nullptr;
  SingleFlightManager* flights_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  QuorEventPassAccessor* pass_ = nullptr;
  std::vector<Ref<SingleEventPassThresholdUI>> entries_;
  AggregateCurrencyRewardsHolder claimed_;
  WANTS(EventPassThresholdListManager, prefabs_, currencies_, flights_, logger_);
};

}  // namespace ladle::world::inline ui
