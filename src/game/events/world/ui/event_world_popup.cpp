/*
 * Offers an event world before and during its event, and pays out its pass afterwards. The layout
 * follows the state, which is reported at once on opening and again at each change, and is also
 * redone when the pass is bought. A press before the end starts an attempt: a fetch and a progress
 * loop that share one cancel token, with the world's page opened on success and a message shown on
 * failure. After the end, both the button and a dismissal lead to the same claim.
 */
#include "engine/device/device.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/assets/download_room.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/world/event_world_bundle_ensurer_system.hpp"
#include "game/events/world/event_world_screen_data.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

using enum EventWorldState;

/// A row of what is to be had, in cells of which those that are not needed go.
class EventWorldUIRewardsShower final : public Component {
 public:
  // With 2 rewards and 5 cells, the first two are filled and the other three hidden. An empty list
  // hides the whole row, which is how the popup clears it before the end.
  void Setup(const std::vector<CurrencyValue>& rewards) {
    for (std::size_t i = 0; i < rewardCells_.size(); ++i) {
      rewardCells_[i]->object().setActive(i < rewards.size());
      if (i < rewards.size()) rewardCells_[i]->SetCurrencyValue(rewards[i]);
    }
  }

 private:
  DESCRIBED(EventWorldUIRewardsShower);
  std::vector<Ref<CurrencyRewardVisualizer>> rewardCells_;
};
FIELDS(EventWorldUIRewardsShower, rewardCells_)

/// Invites to an event world: fetches it if need be, and opens its page. When the event is over it pays what is left
/// of the pass, however it is dismissed.
class EventWorldPopupUI final : public UICanvasBase<EventWorldPopupCanvasData> {
 public:
  void OnGoButtonClicked();

 private:
  DESCRIBED(EventWorldPopupUI);
  EventWorldPopupCanvasData Sample() override { return {events_->GetAllIdentifiers().at(0)}; }
  void OnUIOpened(const EventWorldPopupCanvasData& data) override;
  void OnDismissed() override;
  void SetUILayout(EventWorldState state);
  Task<> CheckEnsureSystem(CancelToken token);
  Task<> WorldTransitionProgressChecker(CancelToken token);
  void ShowFetching(bool isFetching);
  void TellWhyNot();
  std::vector<CurrencyValue> ClaimableSums() const;
  void ClaimAllRewardsOnEventEnd();

  Ref<Rectangle> panel_;
  // The panel's height without and with the row of rewards; SetUILayout picks one and leaves the
  // width alone.
  float panelHeight_ = 0, heightWithRewards_ = 0;
  Ref<Label> titleText_, buttonText_, descriptionText_;
  Ref<ImageView> titleIcon_;
  Ref<Object> sceneries_;  // each has the name of its world
  Ref<Rectangle> button_;
  Ref<Bar> downloadBar_;
  Ref<EventWorldUIRewardsShower> rewardsShower_;
  Ref<FloatingText> noInternetText_;
  std::string goLocKey_, newEventLocKey_, comingEventLocKey_, claimLocKey_, eventClaimableLocKey_, okKey_,
      eventOverLocKey_, noInternetKey_, diskFullKey_;

  const EventWorldContextAccessor* events_ = nullptr;
  QuorEventPassContextAccessor* passes_ = nullptr;
  EventWorldBundleEnsurerSystem* bundles_ = nullptr;
  const WorldUnlockAccessor* worlds_ = nullptr;
  zeph::IAssetProvider* assets_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  SingleFlightManager* flights_ = nullptr;
  const Device* device_ = nullptr;
  EventWorldAccessor* event_ = nullptr;
  // The fetch under way, if there is one. Cancelling it ends both the wait in CheckEnsureSystem
  // and the progress loop.
  CancelSource attempt_;
  WANTS(EventWorldPopupUI, events_, passes_, bundles_, worlds_, assets_, canvases_, flights_, device_);
};
FIELDS_OF(EventWorldPopupUI, CanvasUI, panel_, panelHeight_, heightWithRewards_, titleText_, buttonText_,
          descriptionText_, titleIcon_, sceneries_, button_, downloadBar_, rewardsShower_, noInternetText_, goLocKey_,
          newEventLocKey_, comingEventLocKey_, claimLocKey_, eventClaimableLocKey_, okKey_, eventOverLocKey_,
          noInternetKey_, diskFullKey_)
METHODS(EventWorldPopupUI, OnGoButtonClicked)

void EventWorldPopupUI::OnUIOpened(const EventWorldPopupCanvasData& data) {
  event_ = &events_->Get(data.WorldID);
  const WorldInfo& world = Require(worlds_->GetAllWorlds(), data.WorldID);
  titleText_->setKey(WorldNameKey(world));
  titleIcon_->setIcon(world.iconAddress);
  for (auto& scenery : sceneries_->children()) scenery->setActive(scenery->name() == data.WorldID);
  // Clears what an earlier opening may have left. It has to come before the registration below,
  // which lays out the popup at once.
  noInternetText_->object().setActive(false);
  ShowFetching(false);
  whileOpen_ += event_->RegisterToEventWorldStateChange([this](auto&, auto state, auto&) { SetUILayout(state); });
  whileOpen_ += passes_->Get(data.WorldID).RegisterToPassPurchased([this] { SetUILayout(event_->State()); });
}

void EventWorldPopupUI::SetUILayout(EventWorldState state) {
  const bool isOver = state == CollectRewards;
  // Before the end nothing is listed, even if something could already be claimed, so the panel
  // keeps its lower height.
  const std::vector<CurrencyValue> rewards = isOver ? ClaimableSums() : std::vector<CurrencyValue>();
  rewardsShower_->Setup(rewards);
  panel_->setSizeDelta({panel_->sizeDelta().x, rewards.empty() ? panelHeight_ : heightWithRewards_});
  if (!isOver) {
    buttonText_->setKey(goLocKey_);
    // Returns without touching the attempt, so a fetch begun during VisibleTimer goes on when the
    // event becomes Active.
    return descriptionText_->setKey(state == Active ? newEventLocKey_ : comingEventLocKey_);
  }
  // The event is over, so a fetch still under way must not open the page any more, and the button
  // has to come back for claiming.
  attempt_.cancel();
  ShowFetching(false);
  buttonText_->setKey(rewards.empty() ? okKey_ : claimLocKey_);
  descriptionText_->setKey(rewards.empty() ? eventOverLocKey_ : eventClaimableLocKey_);
}

void EventWorldPopupUI::OnGoButtonClicked() {
  if (event_->State() == CollectRewards) return ClaimAllRewardsOnEventEnd();
  // With nothing announced there is nowhere to go. This relies on the order of the states.
  if (event_->State() < VisibleTimer) return;
  attempt_.cancel();
  // Tied to the closing of the popup, so that either closing or a cancel here ends the attempt.
  attempt_ = CancelSource{CloseCancellationToken()};
  CheckEnsureSystem(attempt_.token()).forget();
}

void EventWorldPopupUI::OnDismissed() {
  event_->State() == CollectRewards ? ClaimAllRewardsOnEventEnd() : RequestClose();
}

// The way there

/// The fetch goes on when the popup is closed, but then opens nothing.
Task<> EventWorldPopupUI::CheckEnsureSystem(CancelToken token) {
  ShowFetching(true);
  // Not awaited: it runs beside the fetch and ends with the same token.
  WorldTransitionProgressChecker(token).forget();
  const bool isThere = co_await bundles_->TryEnsureEventWorld(event_->WorldId(), token).endedBy(token);
  // Whoever cancelled has already set the layout or closed the popup, so nothing is touched here.
  if (token.isCancelled()) co_return;
  // Stops the progress loop, which knows nothing of the fetch and would otherwise go on polling.
  attempt_.cancel();
  ShowFetching(false);
  if (!isThere) co_return TellWhyNot();
  canvases_->RequestCanvas(event_->FullscreenUIAddress(), EventWorldUICanvasViewData{event_->WorldId()},
                           CanvasOpenType::ClearStack);
}

Task<> EventWorldPopupUI::WorldTransitionProgressChecker(CancelToken token) {
  constexpr double interval = 0.25;
  // A new attempt starts with an empty bar, not where the last one stopped.
  downloadBar_->setShare(0);
  // A cancel ends the wait without throwing and gives false, which leaves the loop.
  while (co_await seconds(interval, token).quietly()) {
    const auto download = assets_->GetDownloadInformationOfBundleGroup(event_->WorldId());
    // As long as the size is unknown the bar stays where it is, and nothing is divided by zero.
    // With 30 of 120 bytes it glides to 0.25, over the time until the next look.
    if (download.totalBytes > 0)
      downloadBar_->glideTo(float(download.downloadedBytes) / float(download.totalBytes), interval);
  }
}

// The button and the bar take turns, so no second attempt can be pressed for while one is shown.
void EventWorldPopupUI::ShowFetching(bool isFetching) {
  button_->object().setActive(!isFetching);
  downloadBar_->object().setActive(isFetching);
}

void EventWorldPopupUI::TellWhyNot() {
  // The fetch tells only that it failed. A lack of room is checked for here, and every other
  // failure is put down to the connection.
  const bool isDiskFull = zeph::LacksRoomFor(event_->WorldId(), *assets_, *device_);
  noInternetText_->Text().setKey(isDiskFull ? diskFullKey_ : noInternetKey_);
  noInternetText_->Float();
}

// The end

std::vector<CurrencyValue> EventWorldPopupUI::ClaimableSums() const {
  // Both the row of rewards and the flights are made from these sums, so that they agree.
  AggregateCurrencyRewardsHolder sums;
  for (const CurrencyValue& reward : passes_->Get(event_->WorldId()).RewardsOnEventEnd()) sums.Add(reward);
  return sums.Get();
}

void EventWorldPopupUI::ClaimAllRewardsOnEventEnd() {
  // Taken before the claim, because the sums are made from what is still waiting and the flights
  // need them afterwards. If nothing waits, the popup just closes without flights.
  const std::vector<CurrencyValue> rewards = ClaimableSums();
  RequestClose();  // first, so that it leaves with the picture that it has
  passes_->Get(event_->WorldId()).ClaimAllRewardsOnEventEnd();
  for (const CurrencyValue& reward : rewards) flights_->QueueFlight(reward.Identifier(), reward.Amount());
}

}  // namespace ladle::world::inline ui
