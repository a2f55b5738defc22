#include <algorithm>
#include <stdexcept>

#include "engine/prefab/prefab.hpp"
#include "engine/view/particle_view.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

/// Shows the dishes of the menu, each on its kind of plate. One that stays on the menu keeps its place; a new one
/// takes the first that is free, with a sparkle.
class MenuVisualManager final : public Component {
  DESCRIBED(MenuVisualManager);
  struct Slot {
    Ref<Object> point;
    std::string recipe{};  // empty while it is free
    Ref<Object> plate{};
    CancelSource loading{};
  };

  void started() override;
  void ChangeDeck();
  void Clear(Slot& slot);
  Task<> LoadFoods(std::size_t index, CancelToken token);
  std::string PlateOf(const std::string& recipe) const;

  std::vector<Ref<Object>> foodParents_;  // where the plates stand; each has its sparkle below it

  MenuDeckAccessor* menu_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  std::vector<Slot> slots_;
  Subscription listening_;
  WANTS(MenuVisualManager, menu_, recipes_, assets_);
};

FIELDS(MenuVisualManager, foodParents_)

void MenuVisualManager::started() {
  for (auto& point : foodParents_) slots_.push_back({point});
  listening_ = menu_->RegisterToDeckChange([this] {
    if (!isEnding()) ChangeDeck();
  });
}

void MenuVisualManager::ChangeDeck() {
  const std::vector<std::string>& deck = menu_->RecipesAtDeck();
  for (Slot& slot : slots_)
    if (!slot.recipe.empty() && !contains(deck, slot.recipe)) Clear(slot);

  auto slotOf = [this](const std::string& recipe) { return std::ranges::find(slots_, recipe, &Slot::recipe); };
  for (const std::string& recipe : deck) {
    auto free = slotOf("");
    if (recipe.empty() || slotOf(recipe) != slots_.end() || free == slots_.end()) continue;
    free->recipe = recipe;
    free->loading = {};
    LoadFoods(std::size_t(free - slots_.begin()), free->loading.token()).forget();
  }
}

std::string MenuVisualManager::PlateOf(const std::string& recipe) const {
  return recipes_->Get(recipe).PlateAddress();
}

void MenuVisualManager::Clear(Slot& slot) {
  slot.loading.cancel();
  if (slot.plate) slot.plate->destroy();
  assets_->ReleaseAsset(recipes_->Get(slot.recipe).PrefabAddress());
  assets_->ReleaseAsset(PlateOf(slot.recipe));
  slot.recipe.clear();
}

Task<> MenuVisualManager::LoadFoods(std::size_t index, CancelToken token) {
  std::string recipe = slots_[index].recipe;
  auto plateLoad = assets_->LoadAsync<Prefab>(PlateOf(recipe));
  auto dishLoad = assets_->LoadAsync<Prefab>(recipes_->Get(recipe).PrefabAddress());
  auto plate = co_await plateLoad->GetAwaiter();
  auto dish = co_await dishLoad->GetAwaiter();
  if (token.isCancelled()) co_return;
  if (!plate || !dish)
    throw std::runtime_error("The menu cannot show \"" + recipe + "\": its plate or dish is missing");

  Slot& slot = slots_[index];
  if (auto* sparkle = slot.point->getBelow<ParticleView>()) sparkle->play();
  slot.plate = plate->make(scene(), slot.point.get());
  slot.plate->setName(recipe);
  dish->make(scene(), slot.plate.get());
}

}  // namespace ladle::world
