/*
 * Leads the player from the restaurant to the map and back as a chain of coroutines. On showing,
 * input is locked, the camera zooms out, the clouds close, the list is filled behind them, and
 * they open again; an unlocking still to be shown is waited for before taps count. Houses speak
 * through signals on the bus, and their handlers end in a popup, a message, a journey or the
 * closing. Three pieces of state tie the steps together: whether taps count, how far the clouds
 * are closed, and whether the camera is still zoomed out.
 */
#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

#include "engine/device/preferences.hpp"
#include "engine/motion/ease.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/presentation/effects/cloud_banks.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "game/world_map/ui/play_for.hpp"
#include "game/world_map/ui/saga_map_chunk_list_adapter.hpp"
#include "game/world_map/ui/saga_map_icon_mono.hpp"
#include "game/world_map/ui/saga_map_world_go_popup_ui.hpp"
#include "game/world_map/ui/saga_map_world_info_small_ui.hpp"
#include "game/world_map/ui/worlds_screen.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// The world map. Clouds close over the restaurant and open on the map, and the other way round when the player leaves.
/// If a world has been unlocked since he last looked, it shows him that first. No tap counts while any of this goes on.
class SagaMapContextViewUI final : public WorldsScreen {
 public:
  void CloseClicked();
  void GoToNextWorld();

 private:
  DESCRIBED(SagaMapContextViewUI);
  void OnAwake() override;
  void OnShown() override;
  void OnHidden() override;
  void SetInteractable(bool isInteractable);
  void HideUI();

  Task<> OpeningAnim(CancelToken token);
  Task<> Uncover(CancelToken token);
  Task<> ShowUnlocking(CancelToken token);
  Task<> ClosingAnim(CancelToken token);
  Task<> MoveClouds(float to, CancelToken token);

  void WorldClicked(const SagaMapWorldClickedEvent& click);
  void LockedWorldClicked(const SagaMapLockedWorldClickedEvent& click);
  Task<> Travel(CancelToken token);
  void ShowMessage(float height, std::string key, TextArguments keys = {});

  Ref<SagaMapChunkListAdapter> sagaMapChunkListAdapter_;
  Ref<Object> mainContent_, blocker_;
  Ref<FloatingText> messageText_;
  Ref<zeph::ZephAudioPlayer> messageAudio_;
  Ref<Frame> nextWorldUI_;
  Ref<SagaMapWorldGoPopupUI> worldGoPopupUI_;
  Ref<universe::CloudBanks> clouds_;
  float cloudsAnimDuration_ = 0.5f, zoomOutAmount_ = 1.3f;
  Ease cloudsEase_ = Ease::InOutQuad;

  IZoomableCamera* camera_ = nullptr;
  Preferences* preferences_ = nullptr;
  // Written by WorldClicked before it does anything else with the tap. GoToNextWorld and Travel
  // read it later, so the popup's button needs no argument.
  std::string clickedWorldId_;
  // 0 is open sky, 1 is fully closed. It is kept between moves so that the next one starts where
  // the last one stopped.
  float cover_ = 0;
  bool interactable_ = false, isZoomedOut_ = false, finishAnimationCompleted_ = false;
  // Set when the screen is shown and again when the clouds begin to open, so OnHidden has a start
  // to count from even if the opening was cut short.
  Utc uncoveredAt_{};
  Subscriptions listening_;
  WANTS(SagaMapContextViewUI, camera_, preferences_);
};

FIELDS_OF(SagaMapContextViewUI, WorldsScreen, sagaMapChunkListAdapter_, mainContent_, blocker_, messageText_,
          messageAudio_, nextWorldUI_, worldGoPopupUI_, clouds_, cloudsAnimDuration_, zoomOutAmount_, cloudsEase_)
METHODS(SagaMapContextViewUI, CloseClicked, GoToNextWorld)

void SagaMapContextViewUI::OnAwake() {
  SignalBus& bus = Signals();
  // The subscriptions are made on waking, not at each showing, so an unlocking that happens while
  // the map is closed is noted too.
  listening_ += bus.on<WorldUnlockedEvent>([this] { preferences_->set(UnlockAnimationSeen, 0); });
  listening_ +=
      bus.on<SagaMapWorldUnlockAnimationCompletedEvent>([this] { preferences_->set(UnlockAnimationSeen, 1); });
  // Kept as a flag, so ShowUnlocking finds it whether the signal comes before its wait or during
  // it.
  listening_ += bus.on<SagaMapWorldFinishAnimationCompletedEvent>([this] { finishAnimationCompleted_ = true; });
  listening_ += bus.on<SagaMapCloseClickedEvent>([this] { CloseClicked(); });
  listening_ += bus.on<SagaMapWorldClickedEvent>([this](const auto& click) { WorldClicked(click); });
  listening_ += bus.on<SagaMapLockedWorldClickedEvent>([this](const auto& click) { LockedWorldClicked(click); });
  listening_ += bus.on<SagaMapFinishedWorldClickedEvent>([this](const auto& click) {
    if (interactable_) ShowMessage(blocker_->toLocal(click.Position).y, "Map/completed");
  });
}

// The flag guards the handlers, and the blocker is active whenever they are to ignore taps.
// OnHidden clears the flag alone; the next OnShown brings the two together again.
void SagaMapContextViewUI::SetInteractable(bool isInteractable) {
  interactable_ = isInteractable;
  blocker_->setActive(!isInteractable);
}

// Coming and going

void SagaMapContextViewUI::OnShown() {
  SetInteractable(false);
  HideUI();
  // Must be cleared before the opening starts, or a celebration from an earlier visit would end
  // the first wait of ShowUnlocking at once.
  finishAnimationCompleted_ = false;
  uncoveredAt_ = Loop::current().clock().steadyUtc();
  OpeningAnim(CloseCancellationToken()).forget();
}

// A standard exception from either step is logged and closes the screen, so the player is not left
// in front of a map that takes no taps.
Task<> SagaMapContextViewUI::OpeningAnim(CancelToken token) {
  try {
    co_await Uncover(token);
    // Who looks from an event's world will see it in his restaurant.
    if (!preferences_->integer(UnlockAnimationSeen, 1) && !Worlds().IsEventWorld(Worlds().CurrentWorld()))
      co_await ShowUnlocking(token);
    // Also reached when ShowUnlocking has run out of patience: an animation that never reports
    // back delays the taps but does not prevent them.
    SetInteractable(true);
  } catch (const std::exception& failure) {
    Logger().E("Exception at SagaMapContextViewUI-OpeningAnim(): {0}", {failure.what()});
    RequestClose();
  }
}

// The amount is checked before isZoomedOut_ is set. If it throws, OnHidden has no zoom to reverse.
Task<> SagaMapContextViewUI::Uncover(CancelToken token) {
  if (zoomOutAmount_ < 0.0001f)
    throw std::invalid_argument("zoomOutAmount is too small: " + toText(zoomOutAmount_) +
                                " this will cause problem when setting camera zoom");
  // The flag makes sure that a second opening without a hiding in between does not zoom twice. The
  // zoom is not awaited; it runs beside the clouds for the same time.
  if (!std::exchange(isZoomedOut_, true)) camera_->Zoom(zoomOutAmount_, cloudsAnimDuration_);
  co_await MoveClouds(1, token);

  const std::string& here = Worlds().CurrentWorld();
  uncoveredAt_ = Loop::current().clock().steadyUtc();
  mainContent_->setActive(true);
  sagaMapChunkListAdapter_->Show();
  // From an event's world the map opens at the first world, otherwise at the one the player is in.
  sagaMapChunkListAdapter_->Centre(
      sagaMapChunkListAdapter_->IndexOf(Worlds().IsEventWorld(here) ? Worlds().FirstWorld() : here));
  co_await nextFrame(token);  // in which its pictures are read
  co_await MoveClouds(0, token);
  sagaMapChunkListAdapter_->Uncover();
  Signals().fire(SagaMapOpeningAnimationCompletedEvent{});
}

// Waits for the cup on the finished house, glides to the next house and waits for its colours. If
// there is no next house to show, or the time runs out, it fires the completion signal itself,
// which sets the preference to 1 and keeps the next opening from trying again.
Task<> SagaMapContextViewUI::ShowUnlocking(CancelToken token) {
  SagaMapChunkListAdapter& list = *sagaMapChunkListAdapter_;
  const bool isEarned = Worlds().NextWorldExists() && Worlds().ConditionForNextWorldFulfilled();
  const int next = isEarned ? list.IndexOf(Worlds().GetNextWorld().identifier) : -1;
  if (next >= 0) {
    CancelSource patience{token};  // a chunk without a house plays nothing
    // Both waits and the glide share these eight seconds. With the house's default durations the
    // cup takes 0.8 + 0.4 = 1.2 seconds, which leaves 6.8 for the rest.
    patience.cancelAfter(8, TimeKind::Real);
    if (co_await when([this] { return finishAnimationCompleted_; }, patience.token()).quietly()) {
      list.GlideTo(next, 1);
      // The signal handler in OnAwake writes this preference, so it turns 1 when the house has
      // finished its unlocking. The list must have come to rest as well before taps are allowed.
      auto isSeen = [&] { return !list.IsAnyAnimationRunning() && preferences_->integer(UnlockAnimationSeen, 1); };
      if (co_await when(isSeen, patience.token()).quietly()) co_return;
    }
    // A quiet wait fails in the same way for a timeout and for a closed screen. This tells them
    // apart: after a closing, the unlocking must not be marked as seen.
    token.throwIfCancelled();
  }
  // Who has moved on without a look at the map has nothing to see here, and its button must stop calling.
  Signals().fire(SagaMapWorldUnlockAnimationCompletedEvent{});
}

// Ignored during the opening, and a second press is ignored too, because ClosingAnim clears the
// flag first.
void SagaMapContextViewUI::CloseClicked() {
  if (interactable_) ClosingAnim(CloseCancellationToken()).forget();
}

Task<> SagaMapContextViewUI::ClosingAnim(CancelToken token) {
  SetInteractable(false);
  co_await MoveClouds(1, token);
  HideUI();
  // Cleared before the camera goes back, so that OnHidden does not reverse the same zoom a second
  // time.
  isZoomedOut_ = false;
  camera_->ReverseLastZoom(zoomOutAmount_, cloudsAnimDuration_);
  co_await MoveClouds(0, token);
  RequestClose();
}

/// Also when another screen has pushed it aside.
void SagaMapContextViewUI::OnHidden() {
  using namespace zeph::analytics;
  interactable_ = false;
  HideUI();
  clouds_->SetCover(cover_ = 0);
  // Covers a hiding without ClosingAnim, which would otherwise leave the camera zoomed out.
  if (std::exchange(isZoomedOut_, false)) camera_->ReverseLastZoom(zoomOutAmount_, cloudsAnimDuration_);
  // Whole seconds, rounded down: 12.9 seconds are reported as 12.
  const auto shown = std::chrono::floor<std::chrono::seconds>(Loop::current().clock().steadyUtc() - uncoveredAt_);
  Signals().fire(
      UICloseAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::Closed, EventName::WorldsUI), "exit",
                            Worlds().CurrentWorld(), ScreenSequenceID(), int(shown.count())});
}

void SagaMapContextViewUI::HideUI() {
  sagaMapChunkListAdapter_->Clear();
  mainContent_->setActive(false);
  nextWorldUI_->object().setActive(false);
  messageText_->object().setActive(false);
}

Task<> SagaMapContextViewUI::MoveClouds(float to, CancelToken token) {
  auto move = [this, to, from = cover_](float way) {
    clouds_->SetCover(cover_ = std::lerp(from, to, ease(cloudsEase_, way)));
  };
  co_await PlayFor(*this, cloudsAnimDuration_, move, token);
}

// Taps on houses

void SagaMapContextViewUI::WorldClicked(const SagaMapWorldClickedEvent& click) {
  if (!interactable_) return;
  clickedWorldId_ = click.worldIdentifier;
  if (!click.WorldInfoUI || click.WorldInfoUI->ShouldGoToWorldDirectly()) return GoToNextWorld();
  nextWorldUI_->open().forget();
  // Standing() can be dereferenced because ShouldGoToWorldDirectly() has just returned false,
  // which it does only when there is a standing.
  worldGoPopupUI_->UIOpened(*Worlds().GetWorldInfo(clickedWorldId_), *click.WorldInfoUI->Standing());
}

void SagaMapContextViewUI::LockedWorldClicked(const SagaMapLockedWorldClickedEvent& click) {
  if (!interactable_) return;
  // Walks the worlds in order and keeps the last one before the tapped house that is not an
  // event's. With A, an event and then B, a tap on B names A. The first world stands in when
  // nothing comes before.
  std::string before = Worlds().FirstWorld();
  for (const WorldInfo& world : Worlds().GetAllWorlds()) {
    if (world.identifier == click.worldIdentifier) break;
    if (!Worlds().IsEventWorld(world.identifier)) before = world.identifier;
  }
  ShowMessage(blocker_->toLocal(click.Position).y, "Map/passPrevious", {{"0", WorldNameKey(Worlds(), before)}});
}

void SagaMapContextViewUI::GoToNextWorld() {
  constexpr float postcardHeight = 380;  // the only place in the popup without a text
  if (!interactable_) return;
  // Only these two answers lead to something here; with any other one the map stays as it is.
  const Passage passage = AskForPassage(clickedWorldId_);
  if (passage == Passage::Free) Travel(CloseCancellationToken()).forget();
  if (passage == Passage::Offline)
    ShowMessage(nextWorldUI_->object().isActive() ? postcardHeight : 0, "Map/noInternet");
}

Task<> SagaMapContextViewUI::Travel(CancelToken token) {
  SetInteractable(false);
  nextWorldUI_->object().setActive(false);
  // The token is not handed on, so closing the map does not cancel the switch through it. It is
  // looked at afterwards, because the screen may have gone in the meantime.
  co_await Worlds().SwitchToWorld(clickedWorldId_);
  if (!token.isCancelled()) SetInteractable(true);  // he is still here
}

void SagaMapContextViewUI::ShowMessage(float height, std::string key, TextArguments keys) {
  constexpr float way = 200;  // with the text itself; a house at the screen's edge leaves no room for it
  // Heights are measured from the blocker's middle. With a blocker 1600 high the reach is 600, and
  // a house at 750 gets its message at 600. The blocker must be at least 400 high, since
  // std::clamp needs its lower bound not to exceed the upper one.
  const float reach = need<Rectangle>(*blocker_).size().y / 2 - way;
  need<Rectangle>(*messageText_->object().parent()).setAnchoredPosition({0, std::clamp(height, -reach, reach)});
  messageText_->Text().setKey(std::move(key), {}, std::move(keys));
  messageText_->Float();
  messageAudio_->Play();
}

}  // namespace ladle::world::inline ui
