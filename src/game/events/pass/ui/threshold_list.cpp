/*
 * Shows the pass as a column of entries, one for each threshold. SetupOnFirstOpen has to come
 * first, because it stores the pass and makes the entries that other methods reach by index.
 * Between opening and closing, a purchase or a claim refreshes entries, and claimed rewards are
 * summed in claimed_ until OnUIClosed queues their flights. ScrollTo and JumpTo both take their
 * offset from GetY.
 */
#include "game/events/pass/ui/threshold_list.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/scroller.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/pass/ui/purchase_popup.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

using enum EventPassRewardGroup;

FIELDS(EventPassThresholdListManager, entry_, scrollRect_, contentTransform_, bannersHolderTransform_, track_,
       scrollToDuration_)

void ZephEventPassUIBase::RegisterToEvents(QuorEventPassAccessor& pass) {
  // Opening again must not leave two sets of subscriptions, or one claim would be added to
  // claimed_ twice.
  UnregisterFromEvents();
  following_ += pass.RegisterToRewardClaimed([this](auto... what) { OnRewardClaimed(what...); });
  following_ += pass.RegisterToThresholdSurpassed([this](auto... what) { OnThresholdSurpassed(what...); });
  following_ += pass.RegisterToPassPurchased([this] { OnEventPassActivated(); });
}

// The entries

void EventPassThresholdListManager::SetupOnFirstOpen(QuorEventPassAccessor& pass) {
  pass_ = &pass;
  for (int threshold : pass.Thresholds()) {
    // Its place in the order of Thresholds(), counted from 0; claims and scrolling find the entry
    // again by this number.
    const int index = int(entries_.size());
    Object& made =
        prefabs_->make(entry_, scene(), contentTransform_.get(), [&](Object& it) { it.setName(toText(threshold)); });
    entries_.emplace_back(made.get<SingleEventPassThresholdUI>());
    entries_.back()->Setup({threshold, index, LooksOf(threshold, Free), LooksOf(threshold, Pass)}, pass);
  }
}

SingleEventPassRewardUIData EventPassThresholdListManager::LooksOf(int threshold, EventPassRewardGroup group) const {
  const EventWorldThresholdRewardData& reward = pass_->GetReward(threshold, group);
  // Only currency can be shown here; another type is logged and leaves that side of the entry with
  // default looks.
  if (reward.Type() != EventPassRewardType::Currency) {
    logger_->E("Couldn't find daily reward type in enums: " + reward.type);
    return {};
  }
  const CurrencyValue& value = reward.currencyValue;
  // The free side takes hoard 1 and the pass side hoard 2 of the same currency.
  return {CurrencyLooks::Of(value.Identifier()).Hoard(group == Free ? 1 : 2),
          AmountPrefix(value, *currencies_) + value.Amount().GetReadableName()};
}

void EventPassThresholdListManager::OnEventPassActivated() {
  for (auto& entry : entries_) entry->Refresh();
}

void EventPassThresholdListManager::OnRewardClaimed(int index, int threshold, EventPassRewardGroup group) {
  entries_.at(std::size_t(index))->Refresh();
  claimed_.Add(pass_->GetReward(threshold, group).currencyValue);
}

void EventPassThresholdListManager::OnUIClosed() {
  UnregisterFromEvents();
  // One flight for each sum; clearing afterwards keeps the next closing from flying them again.
  for (const CurrencyValue& sum : claimed_.Get()) flights_->QueueFlight(sum.Identifier(), sum.Amount());
  claimed_.Clear();
}

// The track

void EventPassThresholdListManager::FillTrack(float entries) {
  // A number sits at the middle of its entry, hence the half. With 10 entries, 3 gives 2.5 / 10 =
  // 0.25, so the track covers the top quarter, from anchor 0.75 to 1.
  const float share = entries > 0.5f ? (entries - 0.5f) / float(entries_.size()) : 0;
  track_->setAnchors({0, 1 - share}, {1, 1});
}

void EventPassThresholdListManager::EndAbove(float height) {
  auto& window = need<Rectangle>(scrollRect_->object());
  window.setOffsets({window.offsetMin().x, height}, window.offsetMax());
}

float EventPassThresholdListManager::GetY(int index) const {
  const float entry = need<Rectangle>(entries_.at(std::size_t(index))->object()).size().y;
  // The middle of the entry, measured from the top of the content. With banners of 200 and entries
  // of 100, index 3 lies at 200 + 350 = 550.
  const float middle = bannersHolderTransform_->size().y + entry * (float(index) + 0.5f);
  // Half a window less puts it in the centre: 550 in a window of 400 gives 350. The clamp holds
  // the first and last entries within the scroll range.
  return std::clamp(middle - need<Rectangle>(scrollRect_->object()).size().y / 2, 0.f, scrollRect_->range().y);
}

void EventPassThresholdListManager::ScrollTo(int index) {
  scrollRect_->scrollTo({0, GetY(index)}, scrollToDuration_);
}

void EventPassThresholdListManager::JumpTo(int index) {
  scrollRect_->setOffset({0, GetY(index)});
}

}  // namespace ladle::world::inline ui
