#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Makes a world's screens while the world loads, so that none has to be made when it opens, and registers them with
/// the canvas manager. They are its children, named by their identifiers. One whose record has no address is left out.
class UILoader final : public Component, public universe::IWorldInitialLoader {
 public:
  INJECT(UILoader, (Owned<zeph::ITrackableAssetProvider> assets, IUICanvasManager& canvases,
                    const CanvasUIsAccessor& screens, const IVisualAccessor& visuals, zeph::IZephLogger& logger,
                    const SessionInfo& session, universe::InitialLoaderRegistry& loaders));

  std::string LoaderName() const override { return "UILoader"; }
  void Load() override;
  /// All that come with the world are there, the developers' too.
  bool LoadingComplete() const { return isComplete_; }

  // Screens that are seldom needed
  Task<> LoadUI(CancelToken token, std::string identifier);
  Task<> LoadUIIdentifierAsPrefabAddress(CancelToken token, std::string identifier);
  bool IsUILoadedBefore(const std::string& identifier) const;
  void UnloadUI(const std::string& identifier);
  Task<> ShowDebugCanvas();

 private:
  DESCRIBED(UILoader);
  std::string AddressOf(const std::string& identifier) const;
  Task<> LoadFrom(CancelToken token, std::string identifier, std::string address);
  Task<> Complete();
  void CreateAndRegister(const std::string& identifier, const Prefab* prefab);
  void LogFailure(const std::string& identifier) const;

  Owned<zeph::ITrackableAssetProvider> assets_;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  bool hasDebugCanvas_ = false, isComplete_ = false;
};

}  // namespace ladle::world::inline ui
