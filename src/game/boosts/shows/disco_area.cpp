/*
 * Runs the show round the jukebox on three timelines, and loads the jukebox itself. Events from
 * the jukebox, or from the boost where the area has none, set stage_, and ShowStage turns that
 * stage and the decoration mode into one playing timeline and the right sound. Since stage_ is
 * kept while decorating, the same method can bring the area back afterwards. Closing is the
 * exception: StopTimeline plays the last timeline itself and then tells the jukebox that it is
 * over.
 */
#include "engine/prefab/prefab.hpp"
#include "engine/timeline/timeline_player.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/boosts/objects/boost_visuals.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/boosts/shows/first_use_camera.hpp"
#include "game/data/visual_data.hpp"
#include "game/decoration/skins/quor_game_object_skin_manager.hpp"
#include "game/decoration/skins/skin_parts.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

/// The disco round the jukebox. One timeline plays while the boost is offered, one opens the show, and one closes it;
/// the boost ends after that. In decoration mode the area is at rest, and afterwards as if it had never been.
/// One without a jukebox has only the show, which runs to its own end and holds nothing up.
class DiscoAreaManager final : public Component {
 public:
  INJECT(DiscoAreaManager,
         (IDecorationMode & decorationMode, IBoostRegistrator& boosts, Factory<FirstUseCamera> camera)) {
    boosts_ = &boosts;
    decorationMode_ = &decorationMode;
    camera_ = camera();
  }

 private:
  // What the boost calls for, whether or not decoration mode hides it at the moment.
  enum class Stage { Rest, Offer, Show };

  DESCRIBED(DiscoAreaManager);
  void created() override;
  void StartTimeline();
  Task<> StopTimeline();
  void EndShow();
  void AnimateSpot();
  void Enter(Stage stage);
  void ShowStage();
  void Play(Ref<TimelinePlayer> director, double from);
  static double Now() { return Loop::current().clock().time(); }

  // May be absent; created() then listens to the boost directly.
  Ref<Jukebox> jukebox_;
  Ref<TimelinePlayer> prepareDirector_, startDirector_, finishDirector_;  // the last leaves all at rest
  Ref<Object> lockTarget_;
  Ref<zeph::ZephAudioSource> audioSource_;
  Ref<QuorGameObjectSkinManager> skinManager_;  // a spot whose skins take part in the show; there may be none

  IBoostRegistrator* boosts_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  Owned<FirstUseCamera> camera_;
  Stage stage_ = Stage::Rest;
  // Clock time at which stage_ was entered, from which the show finds its place again.
  double stageBegan_ = 0;
  Subscriptions listening_;
};
FIELDS(DiscoAreaManager, jukebox_, prepareDirector_, startDirector_, finishDirector_, lockTarget_, audioSource_,
       skinManager_)

void DiscoAreaManager::created() {
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool) { ShowStage(); });
  if (!jukebox_) {
    auto started = [this](auto, auto&) { StartTimeline(); };
    auto ended = [this](auto, auto&) {
      // Nothing is touched when the boost's end arrives while this component is itself ending.
      if (isEnding()) return;
      EndShow();
      audioSource_->DirectStop();
    };
    // No delayer is passed here, so the boost does not wait for this area.
    listening_ += ListenToBoost(*boosts_, BoostId::JukeboxBoost, {BoostStateEnum::BoostActive}, {started, ended});
    return;
  }
  listening_ += jukebox_->JukeboxOfferReady.add([this] { Enter(Stage::Offer); });
  listening_ += jukebox_->JukeboxOfferRejected.add([this] { Enter(Stage::Rest); });
  listening_ += jukebox_->JukeboxOfferActivated.add([this] { StartTimeline(); });
  listening_ += jukebox_->JukeboxOfferDeactivated.add([this] { StopTimeline().forget(); });
}

void DiscoAreaManager::StartTimeline() {
  Enter(Stage::Show);
  camera_->Follow(BoostId::JukeboxBoost, *lockTarget_);
}

Task<> DiscoAreaManager::StopTimeline() {
  // The stage is at rest before the closing starts, so a change of decoration mode in the middle
  // of it leads to rest and not back into the show.
  EndShow();
  // While decorating, ShowStage has already put this timeline past its end, and there is nothing
  // to close.
  if (!decorationMode_->Visibility()) Play(finishDirector_, 0);
  co_await when([this] { return !finishDirector_->isPlaying(); });
  audioSource_->DirectStop();  // the mixer has faded it out by now
  jukebox_->JukeboxBoostEndingAnimOver();
}

void DiscoAreaManager::EndShow() {
  // Set directly and not through Enter, which would stop the sound and jump to the end of the
  // closing timeline before it could be seen.
  stage_ = Stage::Rest;
  camera_->Release();
  if (auto* skeleton = skinManager_ ? skinManager_->Skeleton() : nullptr) skeleton->SetActive(false);
}

void DiscoAreaManager::AnimateSpot() {
  auto* skeleton = skinManager_ ? skinManager_->Skeleton() : nullptr;
  if (!skeleton) return;
  skeleton->DeactivateSkeletonUnlock();
  // ShowStage comes here on each change of mode during a show, so the spot closes when decorating
  // starts and opens again after it.
  skeleton->Play(decorationMode_->Visibility() ? "COLOSER" : "OPENING");
}

void DiscoAreaManager::Enter(Stage stage) {
  stage_ = stage;
  stageBegan_ = Now();
  ShowStage();
}

void DiscoAreaManager::ShowStage() {
  // Starting the closing timeline this far on skips its movement and leaves just its final state.
  constexpr double beyondItsEnd = 350;
  if (stage_ == Stage::Show) AnimateSpot();
  // Decorating counts as rest here without changing stage_.
  switch (decorationMode_->Visibility() ? Stage::Rest : stage_) {
    case Stage::Rest:
      audioSource_->DirectStop();
      return Play(finishDirector_, beyondItsEnd);
    case Stage::Offer:
      // An offer has no place to keep, so it starts over after decorating.
      return Play(prepareDirector_, 0);
    case Stage::Show:
      audioSource_->Play().forget();
      // The show goes on as if it had never been hidden: begun at 100 and shown again at 130, it
      // is set to 30. On entry the difference is about 0.
      return Play(startDirector_, Now() - stageBegan_);
  }
}

void DiscoAreaManager::Play(Ref<TimelinePlayer> director, double from) {
  // The others are switched off first, so that two timelines do not move the same objects.
  for (auto& each : {prepareDirector_, startDirector_, finishDirector_})
    if (each) each->setEnabled(false);
  if (!director) return;
  director->setEnabled(true);
  director->setTime(float(from));
}

/// Puts the world's jukebox, and what belongs to it, below its object.
class JukeboxManager final : public Component, public universe::IWorldInitialLoader {
 public:
  INJECT(JukeboxManager, (const IVisualAccessor& visuals, Owned<zeph::ITrackableAssetProvider> assets,
                          universe::InitialLoaderRegistry& loaders)) {
    // Only the address is needed later, so it is copied here and the accessor is not kept.
    address_ = visuals.GetJukeboxVisualData().prefabAddress;
    assets_ = std::move(assets);
    loaders.Add(*this);
  }

  std::string LoaderName() const override { return "JukeboxManager"; }
  void Load() override {
    // Without a prefab the world simply gets no jukebox.
    if (auto prefab = assets_->Load<Prefab>(address_)) prefab->make(scene(), &object());
  }

 private:
  DESCRIBED(JukeboxManager);
  std::string address_;
  Owned<zeph::ITrackableAssetProvider> assets_;
};
FIELDS(JukeboxManager)

}  // namespace ladle::world
