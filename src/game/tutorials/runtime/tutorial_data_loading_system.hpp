#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class TutorialContextAccessor;
}

inline namespace tutorials {

class ITutorialDataAccess;
struct TutorialData;

/// Loads the canvas and the incomplete tutorials with the world, and lets go of each when it is no longer needed.
/// A tutorial that cannot be loaded counts as complete, since what it opens would never open otherwise.
class TutorialDataLoadingSystem final : public Lifetime,
                                        public universe::IWorldAsyncInitialLoader,
                                        public IInitializable,
                                        public IDisposable {
 public:
  INJECTED(TutorialDataLoadingSystem,
           (Ref<Scene> scene, Owned<zeph::ITrackableAssetProvider> assets, TutorialContextAccessor& tutorials,
            ITutorialDataAccess& marks, universe::InitialLoaderRegistry& loaders, SignalBus& signals,
            zeph::IZephLogger& logger));
  ~TutorialDataLoadingSystem() override;

  void Initialize() override;
  void Dispose() override;
  std::string LoaderName() const override { return "TutorialDataLoadingSystem"; }
  Task<> Load(CancelToken token) override;

  /// None unless it is loaded and incomplete. Whoever holds it may keep it.
  std::shared_ptr<const TutorialData> GetTutorial(const std::string& address) const;
  bool TutorialLoaded(const std::string& address) const { return bool(GetTutorial(address)); }
  bool CanRunTutorial(const std::string& address) const { return TutorialLoaded(address); }
  bool AllIncompleteTutorialsLoaded() const;
  bool CanvasLoaded() const { return bool(canvas_); }
  /// A new one, which the caller destroys. Throws while none is loaded.
  Object& CreateAndGetCanvas();

 private:
  template <class T>
  Task<std::shared_ptr<const T>> LoadAsset(std::string address, CancelToken token);
  Task<> LoadTutorial(std::string address, CancelToken token);
  void TutorialCompleted(const std::string& address);

  Ref<Scene> scene_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  TutorialContextAccessor& tutorials_;
  ITutorialDataAccess& marks_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;

  std::shared_ptr<const Prefab> canvas_;
  std::map<std::string, std::shared_ptr<const TutorialData>> incomplete_;  // empty ones are still to come
  Subscription completions_;
  CancelSource disposal_;
};

}  // namespace tutorials

}  // namespace ladle::world
