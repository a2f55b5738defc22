/*
 * Keeps one load at a time and ties it to the loading screen. A set progress_ means that a load is
 * running: StartLoading() creates it and shares it with the tree of loaders, and CompleteLoading()
 * lets go of it. The installer makes the screen in the lasting scene, so that it outlives a
 * session.
 */
#include "game/startup/loading/loading_ui_system.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/startup/loading/loading_ui.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::inline startup {

LoadingUISystem::LoadingUISystem(LoadingUI& loadingUI, SignalBus& signalBus) : loadingUI_(loadingUI) {
  // Ends a load that the reload interrupts; otherwise the next StartLoading() would return at its
  // first check.
  reloads_ = signalBus.on<zeph::SessionReloadStarted>([this] {
    if (progress_) CompleteLoading(KeepUIOpen::No);
  });
}

LoadingUISystem::~LoadingUISystem() = default;

void LoadingUISystem::StartLoading(ILoader& rootLoader) {
  if (progress_) return;
  progress_ = std::make_shared<LoadProgress>([screen = loadingUI_] {
    if (screen) screen->IncrementIndex();
  });
  // The loaders claim their shares in this walk, each parent before its children, so it has to
  // come before claiming is closed.
  Walk(rootLoader);
  progress_->DisableClaimingPeriod();
  loadingUI_->IncrementIndex();
  loadingUI_->Show();
}

void LoadingUISystem::Walk(ILoader& loader) {
  loader.InjectProgressAndClaim(progress_);
  for (ILoader* child : loader.GetChildren()) Walk(*child);
}

void LoadingUISystem::CompleteLoading(KeepUIOpen keepUIOpen) {
  // With KeepUIOpen::Yes only the load ends: the screen stays up, and a new StartLoading() is
  // accepted.
  progress_ = nullptr;
  if (keepUIOpen == KeepUIOpen::No && loadingUI_) loadingUI_->Hide();
}

bool LoadingUISystem::IsShown() const {
  return loadingUI_ && loadingUI_->object().isActive();
}

void LoadingScreenInstaller::Install(Container& container) {
  container.bind<LoadingUI>()
      .from([](Container& from) -> LoadingUI& {
        Object& made = from.get<Prefabs>().make("boot/loading.json", from.get<Stage>().lasting());
        if (auto* screen = made.get<LoadingUI>()) return *screen;
        throw std::runtime_error("the loading screen is missing from the game's files");
      })
      .onlyFor([](const Class& asker) { return asker.name == "LoadingUISystem"; });
  container.bind<LoadingUISystem>().andInterfaces().atStart();
}

}  // namespace ladle::inline startup
