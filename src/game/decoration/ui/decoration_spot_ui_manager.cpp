/*
 * Brings the markers up one by one when they are to be shown, sets them hopping, and takes them
 * away again. Inject must come first, since the camera and the mode are set there. Opening and
 * hopping run under the token of sequence_, and each call of NextSequence cancels the ones before
 * it, so a new phase does not overlap the last. Markers add themselves through TryAddToList, and
 * spots_ may hold some that have since died, which Spots leaves out.
 */
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"

#include <algorithm>

#include "engine/scene/camera.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(DecorationSpotUIManager, DecorationModeVisibilitySwitcher, overview_, iterativeOpeningDeltaTime_,
          popDelayFactor_)

static float Depth(const Ref<DecorationSpotIndicatorUI>& marker) {
  return marker->object().position().z;
}

void DecorationSpotUIManager::Inject(DecorationModeUIManager& mode, CameraManager& camera, SignalBus& signals) {
  camera_ = &camera;
  mode_ = &mode;
  listening_ += mode.SubscribeToFocusChanged([this](bool focus) { OnFocusChanged(focus); });
  listening_ += signals.on<FocusForceClose>([this](const FocusForceClose&) { CloseAllAnimated({}).forget(); });
}

void DecorationSpotUIManager::TryAddToList(DecorationSpotIndicatorUI& marker) {
  if (contains(Spots(), &marker)) return;
  spots_.emplace_back(marker);
  // A marker starts hidden even if the mode is already on, and stays so until something calls its
  // Initialize.
  marker.CloseSpot();
}

std::vector<DecorationSpotIndicatorUI*> DecorationSpotUIManager::Spots() const {
  std::vector<DecorationSpotIndicatorUI*> living;
  for (auto& marker : spots_)
    if (marker) living.push_back(marker.get());
  return living;
}

void DecorationSpotUIManager::OnDecorationModeVisibilityChanged(bool visibility) {
  // Taken before the branch, so that closing also cancels an opening under way; otherwise
  // switching off and on quickly would leave two of them running.
  CancelToken sequence = NextSequence();
  if (IsShown(visibility)) return IterativeOpening(sequence).forget();
  for (auto* marker : Spots()) marker->CloseSpot();
}

/// The markers follow the focus by themselves, but none may arrive over a spot that the player has just opened.
void DecorationSpotUIManager::OnFocusChanged(bool focus) {
  if (mode_->FocusChangeLockedByTutorial) return;
  CancelToken sequence = NextSequence();
  if (!focus) StartHopping(sequence);
}

void DecorationSpotUIManager::SetFocus(bool focus, const std::vector<std::string>& clusterIds) {
  for (auto* marker : Spots()) {
    if (!contains(clusterIds, marker->ClusterId())) continue;
    // The mark must come first: while a tutorial locks the focus, OnFocusChanged returns at once
    // on a marker without it.
    marker->MarkAsOpenableAtTutorial(true);
    marker->OnFocusChanged(focus);
  }
}

Task<> DecorationSpotUIManager::IterativeOpening(CancelToken token) {
  // Depth reads through each reference, so the dead ones have to go before the sort.
  std::erase_if(spots_, [](auto& marker) { return !marker; });
  // The greatest z comes first: markers at 1, 5 and 3 open as 5, 3, 1. Equal depths keep the order
  // in which they were added.
  std::ranges::stable_sort(spots_, std::greater(), Depth);
  LookAtSpots().forget();
  co_await seconds(mode_->CloudsAnimDuration() * 1.5, token);
  // The loop runs over a copy, since a marker added during a wait could make spots_ reallocate.
  // Each is tested after its wait, as it may have died in the meantime.
  for (auto& marker : std::vector(spots_)) {
    co_await seconds(iterativeOpeningDeltaTime_, token);
    if (marker) marker->Initialize();
  }
  co_await seconds(0.333, token);
  StartHopping(token);
}

Task<> DecorationSpotUIManager::LookAtSpots() {
  if (!overview_ || mode_->FocusChangeLockedByTutorial) co_return;
  camera_->CameraLockActivated(*overview_, camera_->GetCamera().size(), std::nullopt, 12);
  co_await seconds(0.5);
  // Something else may have taken the camera within the half second, and its lock must not be
  // undone here.
  if (camera_->IsCameraFollowing(*overview_)) camera_->CameraLockDeactivated();
}

void DecorationSpotUIManager::StartHopping(CancelToken token) {
  auto markers = Spots();
  // The maximum of an empty range is undefined, hence this return.
  if (markers.empty()) return;
  float foremost = Depth(std::ranges::max(markers, {}, Depth));
  for (auto* marker : markers)
    marker->PopAnimationProcess((foremost - Depth(marker)) * popDelayFactor_, token).forget();
}

Task<> DecorationSpotUIManager::CloseAllAnimated(CancelToken token) {
  // Stops an opening still under way, which could otherwise bring up new markers while these
  // shrink.
  NextSequence();
  std::vector<Tween> shrinking;
  for (auto* marker : Spots()) shrinking.push_back(marker->CloseSpotAnimated());
  co_await when([&] { return std::ranges::none_of(shrinking, &Tween::isAlive); }, token);
}

CancelToken DecorationSpotUIManager::NextSequence() {
  sequence_.cancel();
  // A cancelled source would hand out tokens that are cancelled already, so a fresh one takes its
  // place.
  sequence_ = {};
  return sequence_.token();
}

/// Offers the manager beside it to the markers, the display and tutorials.
class DecorationSpotInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bindInstance(need<DecorationSpotUIManager>(object())); }

 private:
  DESCRIBED(DecorationSpotInstaller);
};

FIELDS(DecorationSpotInstaller)

}  // namespace ladle::world::inline ui
