/*
 * Keeps a table of dishes in step with the menu: each change of the deck releases those that have
 * left it and starts loading those that are new. A dish that is still loading is left alone by the
 * change, and LoadRecipe decides on its arrival whether it stays. Both look at the deck as it is
 * at that moment.
 */
#include "game/content/world/recipe_loader_system.hpp"

#include <algorithm>

#include "engine/prefab/prefab.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"

namespace ladle::world {

RecipeLoaderSystem::RecipeLoaderSystem(RecipeContextAccessor& recipes, MenuDeckAccessor& deck,
                                       Owned<zeph::ITrackableAssetProvider> assets,
                                       universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger)
    : recipes_(recipes), deck_(deck), assets_(std::move(assets)), logger_(logger) {
  loaders.Add(*this);
}

RecipeLoaderSystem::~RecipeLoaderSystem() = default;

void RecipeLoaderSystem::Load() {
  deckChanges_ = deck_.RegisterToDeckChange([this] { OnDeckChanged(); });
}

void RecipeLoaderSystem::Dispose() {
  // The order matters: first no change can start a load, then the loads under way are told to
  // stop, and only then do the table and the assets go.
  deckChanges_ = {};
  disposal_.cancel();
  dishes_.clear();
  assets_->Dispose();
}

const std::vector<std::string>& RecipeLoaderSystem::OrderableRecipes() const {
  return deck_.RecipesAtDeck();
}

bool RecipeLoaderSystem::IsAtDeck(const std::string& recipe) const {
  return std::ranges::count(OrderableRecipes(), recipe) > 0;
}

// True for an empty menu. A dish that failed to load has no entry, so it keeps the answer false.
bool RecipeLoaderSystem::LoadingComplete() const {
  return std::ranges::all_of(OrderableRecipes(),
                             [this](auto& one) { return dishes_.contains(one) && !dishes_.at(one).isLoading; });
}

void RecipeLoaderSystem::OnDeckChanged() {
  std::erase_if(dishes_, [this](auto& one) {
    // Going from dishes A and B to B and C releases A, keeps B and loads C. Were A still loading,
    // it would keep its entry until LoadRecipe has ended.
    if (one.second.isLoading || IsAtDeck(one.first)) return false;
    assets_->ReleaseAsset(one.second.address);
    return true;
  });
  for (const std::string& recipe : OrderableRecipes())
    if (!dishes_.contains(recipe) && recipes_.IsRecipeIdentifierValid(recipe)) LoadRecipe(recipe).forget();
}

Task<> RecipeLoaderSystem::LoadRecipe(std::string recipe) {
  const std::string address = recipes_.Get(recipe).PrefabAddress();
  // Entered before the first wait, so that another change of the deck finds it and does not load
  // it twice.
  dishes_[recipe] = {address};
  auto loading = assets_->LoadAsync<Prefab>(address);
  const bool hasCome = co_await loading->GetAwaiter(disposal_.token()) != nullptr;
  // Dispose clears the table and the assets itself, so neither may be touched after it.
  if (disposal_.isCancelled()) co_return;
  if (!hasCome) logger_.W("Exception Occured Loading Objects: " + address);
  dishes_[recipe].isLoading = false;
  // A dish taken off the menu and put back while it was loading is kept. One that failed or is no
  // longer wanted loses its entry, so a later change can load it afresh.
  if (hasCome && IsAtDeck(recipe)) co_return;
  dishes_.erase(recipe);
  assets_->ReleaseAsset(address);
}

}  // namespace ladle::world
