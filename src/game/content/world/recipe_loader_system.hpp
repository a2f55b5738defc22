#pragma once
#include <map>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Keeps the prefab of each dish on the menu loaded for as long as it is there, so that none is read while it is
/// served. One that cannot be loaded is logged, and tried again when the menu changes.
class RecipeLoaderSystem final : public Lifetime, public universe::IWorldInitialLoader, public IDisposable {
 public:
  INJECTED(RecipeLoaderSystem,
           (RecipeContextAccessor & recipes, MenuDeckAccessor& deck, Owned<zeph::ITrackableAssetProvider> assets,
            universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger));
  ~RecipeLoaderSystem() override;

  std::string LoaderName() const override { return "RecipeLoaderSystem"; }
  /// Nobody waits for the dishes.
  void Load() override;
  void Dispose() override;

  const std::vector<std::string>& OrderableRecipes() const;
  /// All of the menu is there.
  bool LoadingComplete() const;

 private:
  struct Dish {
    std::string address;
    bool isLoading = true;
  };

  void OnDeckChanged();
  bool IsAtDeck(const std::string& recipe) const;
  Task<> LoadRecipe(std::string recipe);

  RecipeContextAccessor& recipes_;
  MenuDeckAccessor& deck_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::IZephLogger& logger_;
  std::map<std::string, Dish> dishes_;  // by their recipes
  Subscription deckChanges_;
  CancelSource disposal_;
};

}  // namespace ladle::world::inline systems
