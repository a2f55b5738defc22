/*
 * Makes the world's screens from their prefabs and registers them with the canvas manager. Load
 * creates the regular ones in one go, while the rest come later through LoadFrom; both paths meet
 * in CreateAndRegister. A name leads to its prefab through the visual data, or serves as the
 * address itself.
 */
#include "game/presentation/canvases/ui_loader.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/scene/object.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/session_info.hpp"
#include "game/data/visual_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/console.hpp"
#include "kernel/contains.hpp"

namespace ladle::world::inline ui {

FIELDS(UILoader)

void UILoader::Inject(Owned<zeph::ITrackableAssetProvider> assets, IUICanvasManager& canvases,
                      const CanvasUIsAccessor& screens, const IVisualAccessor& visuals, zeph::IZephLogger& logger,
                      const SessionInfo& session, universe::InitialLoaderRegistry& loaders) {
  assets_ = std::move(assets);
  canvases_ = &canvases;
  screens_ = &screens;
  visuals_ = &visuals;
  logger_ = &logger;
  hasDebugCanvas_ = !session.IsCustomerRelease();
  loaders.Add(*this);
}

/// A screen that the economy's data has no name for needs only its line in the visual data.
static std::vector<std::string> ScreensOfAWorld(const CanvasUIsAccessor& screens, const IVisualAccessor& visuals) {
  std::vector<std::string> all = screens.GetAllCanvasIds();
  // Adds only names the economy did not list, since registering a name twice throws.
  for (const UIData& screen : visuals.GetStaticUIVisualData())
    if (!contains(all, screen.identifier)) all.push_back(screen.identifier);
  return all;
}

void UILoader::Load() {
  for (const std::string& identifier : ScreensOfAWorld(*screens_, *visuals_)) {
    std::string address = AddressOf(identifier);
    // No visual record or no prefab address: this world does without the screen.
    if (address.empty()) continue;
    try {
      CreateAndRegister(identifier, assets_->Load<Prefab>(address).get());
    } catch (const std::exception&) {
      LogFailure(identifier);
      // One failing screen ends the whole load, and SetInitialized is not reached.
      throw;
    }
  }
  // Nobody waits for the debug screen, so the canvases may count as initialized while it is still
  // loading.
  Complete().forget();
  canvases_->SetInitialized();
}

Task<> UILoader::Complete() {
  try {
    if (hasDebugCanvas_) co_await ShowDebugCanvas();
  } catch (const std::exception&) {  // it has been logged, and one can play without
  }
  // Reached after a failure too, because the exception ends in the catch above.
  isComplete_ = true;
}

// Screens that are seldom needed

Task<> UILoader::LoadUI(CancelToken token, std::string identifier) {
  return LoadFrom(token, identifier, AddressOf(identifier));
}

Task<> UILoader::LoadUIIdentifierAsPrefabAddress(CancelToken token, std::string identifier) {
  logger_->I("PR => UILoader - Loading: {0}", {identifier});
  return LoadFrom(token, identifier, identifier);
}

Task<> UILoader::ShowDebugCanvas() {
  std::string identifier = screens_->DebugUIIdentifier();
  if (!IsUILoadedBefore(identifier)) co_await LoadFrom({}, identifier, identifier);
}

// Takes its strings by value, since the coroutine may still be suspended when the caller's are
// gone.
Task<> UILoader::LoadFrom(CancelToken token, std::string identifier, std::string address) {
  try {
    auto loading = assets_->LoadAsync<Prefab>(address);
    zeph::Asset<Prefab> prefab = co_await loading->GetAwaiter(token);
    // The token may be cancelled while the prefab arrives; no screen is to be made then.
    token.throwIfCancelled();
    CreateAndRegister(identifier, prefab.get());
  } catch (const std::exception&) {
    LogFailure(identifier);
    throw;
  }
}

bool UILoader::IsUILoadedBefore(const std::string& identifier) const {
  return canvases_->IsUILoadedBefore(identifier);
}

void UILoader::UnloadUI(const std::string& identifier) {
  // Destroys the screen first, so that the asset is not released under a living object.
  canvases_->UnregisterCanvas(identifier);
  // Has to find the address the screen was loaded from: the one in the visual data, or the name
  // itself for a screen without a record there.
  assets_->ReleaseAsset(visuals_->VisualPartExistsForEconomicPart(identifier) ? AddressOf(identifier) : identifier);
}

// One screen

std::string UILoader::AddressOf(const std::string& identifier) const {
  // Empty for a name without a record.
  return OrEmpty(visuals_->GetUIVisualData(identifier)).prefabAddress;
}

void UILoader::CreateAndRegister(const std::string& identifier, const Prefab* prefab) {
  if (!prefab) throw std::runtime_error("its prefab is not there");
  Object& screen = prefab->make(scene(), &object(), [&](Object& made) { made.setName(identifier); });
  auto* canvas = screen.get<IBaseCanvasUI>();
  // Such an object stays in the scene, but no request can open it.
  if (!canvas) return logger_->W("UILoader: A canvas loaded that is not IBaseCanvasUI: {0}", {identifier});
  // Must happen before registering, which may open the screen at once; afterwards it would hide
  // what has just appeared.
  if (canvas->GetDefaultOpenType() != CanvasOpenType::Static) screen.setActive(false);
  try {
    if (dynamic_cast<Component&>(*canvas).lacksDependencies()) throw std::runtime_error("it lacks what it asks for");
    canvases_->RegisterCanvas(identifier, *canvas);
  } catch (const std::exception&) {
    // If opening failed after the screen had entered the registry, destroying it also empties that
    // entry, and the name is free again.
    screen.destroy();
    throw;
  }
}

void UILoader::LogFailure(const std::string& identifier) const {
  // Reads the exception in flight, so it may only be called from within a catch block.
  logger_->E("Exception while loading {0}: {1}", {identifier, console::describe(std::current_exception())});
}

}  // namespace ladle::world::inline ui
