#include "engine/prefab/prefab.hpp"
#include "engine/timeline/timeline_player.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/boosts/objects/boost_visuals.hpp"
#include "game/boosts/shows/first_use_camera.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/clock.hpp"
#include "kernel/factory.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

/// The disco round the jukebox. One timeline plays while the boost is offered, one opens the show, and one closes it;
/// the boost ends after that. In decoration mode the area is at rest, and afterwards as if it had never been.
class DiscoAreaManager final : public Component {
 public:
  INJECT(DiscoAreaManager, (IDecorationMode & decorationMode, Factory<FirstUseCamera> camera)) {
    decorationMode_ = &decorationMode;
    camera_ = camera();
  }

 private:
  enum class Stage { Rest, Offer, Show };

  DESCRIBED(DiscoAreaManager);
  void created() override;
  void StartTimeline();
  Task<> StopTimeline();
  void Enter(Stage stage);
  void ShowStage();
  void Play(TimelinePlayer& director, double from);
  static double Now() { return Loop::current().clock().time(); }

  Ref<Jukebox> jukebox_;
  Ref<TimelinePlayer> prepareDirector_, startDirector_, finishDirector_;  // the last leaves all at rest
  Ref<Object> lockTarget_;
  Ref<zeph::ZephAudioSource> audioSource_;

  IDecorationMode* decorationMode_ = nullptr;
  Owned<FirstUseCamera> camera_;
  Stage stage_ = Stage::Rest;
  double stageBegan_ = 0;
  Subscriptions listening_;
};
FIELDS(DiscoAreaManager, jukebox_, prepareDirector_, startDirector_, finishDirector_, lockTarget_, audioSource_)

void DiscoAreaManager::created() {
  listening_ += jukebox_->JukeboxOfferReady.add([this] { Enter(Stage::Offer); });
  listening_ += jukebox_->JukeboxOfferRejected.add([this] { Enter(Stage::Rest); });
  listening_ += jukebox_->JukeboxOfferActivated.add([this] { StartTimeline(); });
  listening_ += jukebox_->JukeboxOfferDeactivated.add([this] { StopTimeline().forget(); });
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool) { ShowStage(); });
}

void DiscoAreaManager::StartTimeline() {
  Enter(Stage::Show);
  camera_->Follow(BoostId::JukeboxBoost, *lockTarget_);
}

Task<> DiscoAreaManager::StopTimeline() {
  stage_ = Stage::Rest;
  camera_->Release();
  if (!decorationMode_->Visibility()) Play(*finishDirector_, 0);
  co_await when([this] { return !finishDirector_->isPlaying(); });
  audioSource_->DirectStop();  // the mixer has faded it out by now
  jukebox_->JukeboxBoostEndingAnimOver();
}

void DiscoAreaManager::Enter(Stage stage) {
  stage_ = stage;
  stageBegan_ = Now();
  ShowStage();
}

void DiscoAreaManager::ShowStage() {
  constexpr double beyondItsEnd = 350;
  switch (decorationMode_->Visibility() ? Stage::Rest : stage_) {
    case Stage::Rest:
      audioSource_->DirectStop();
      return Play(*finishDirector_, beyondItsEnd);
    case Stage::Offer:
      return Play(*prepareDirector_, 0);
    case Stage::Show:
      audioSource_->Play().forget();
      return Play(*startDirector_, Now() - stageBegan_);
  }
}

void DiscoAreaManager::Play(TimelinePlayer& director, double from) {
  for (auto& each : {prepareDirector_, startDirector_, finishDirector_}) each->setEnabled(false);
  director.setEnabled(true);
  director.setTime(float(from));
}

/// Puts the world's jukebox, and what belongs to it, below its object.
class JukeboxManager final : public Component, public universe::IWorldInitialLoader {
 public:
  INJECT(JukeboxManager, (const IVisualAccessor& visuals, Owned<zeph::ITrackableAssetProvider> assets,
                          universe::InitialLoaderRegistry& loaders)) {
    address_ = visuals.GetJukeboxVisualData().prefabAddress;
    assets_ = std::move(assets);
    loaders.Add(*this);
  }

  std::string LoaderName() const override { return "JukeboxManager"; }
  void Load() override {
    if (auto prefab = assets_->Load<Prefab>(address_)) prefab->make(scene(), &object());
  }

 private:
  DESCRIBED(JukeboxManager);
  std::string address_;
  Owned<zeph::ITrackableAssetProvider> assets_;
};
FIELDS(JukeboxManager)

}  // namespace ladle::world
