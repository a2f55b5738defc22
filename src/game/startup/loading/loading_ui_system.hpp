#pragma once
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::inline startup {

class LoadingUI;

class LoadingUISystem final : public ILoadingUISystem {
 public:
  INJECTED(LoadingUISystem, (LoadingUI & loadingUI, SignalBus& signalBus));
  ~LoadingUISystem() override;

  void StartLoading(ILoader& rootLoader) override;
  void CompleteLoading(KeepUIOpen keepUIOpen) override;

  /// Also while it fades away.
  bool IsShown() const;

 private:
  void Walk(ILoader& loader);

  Ref<LoadingUI> loadingUI_;
  std::shared_ptr<LoadProgress> progress_;
  Subscription reloads_;
};

/// Makes the screen of "boot/loading.json" and offers the system: for the project's container.
class LoadingScreenInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::inline startup
