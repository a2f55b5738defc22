#include "game/service_sim/orders/order_creator.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/content/world/recipe_loader_system.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "kernel/random.hpp"

namespace ladle::world {

OrderCreator::OrderCreator(const RecipeLoaderSystem& menu, RecipeContextAccessor& recipes, Random& random,
                           zeph::IZephLogger& logger)
    : menu_(menu), recipes_(recipes), random_(random), logger_(logger) {}

std::shared_ptr<Food> OrderCreator::GetRandomRecipe() {
  auto& deck = menu_.OrderableRecipes();
  return deck.empty() ? nullptr : std::make_shared<Food>(deck[random_.index(deck.size())]);
}

std::shared_ptr<Order> OrderCreator::GetNewOrder(int foodCount, bool delivery) {
  FoodList foods;
  for (int i = 0; i < foodCount; ++i)
    if (auto food = GetRandomRecipe()) foods.push_back(std::move(food));
  return Make(std::move(foods), delivery);
}

FoodList OrderCreator::GetMostExpensiveRecipes() const {
  std::vector<std::string> deck = menu_.OrderableRecipes();
  if (deck.empty()) return {};
  auto price = [this](const std::string& recipe) { return recipes_.Get(recipe).GetCurrentRawOrderPrice().Amount(); };
  std::ranges::stable_sort(deck, [&](auto& a, auto& b) { return price(b) < price(a); });
  bool hasSecond = deck.size() > 1 && zeph::BigNum() < price(deck[1]);
  return {std::make_shared<Food>(deck[0]), std::make_shared<Food>(deck[hasSecond ? 1 : 0])};
}

std::shared_ptr<Order> OrderCreator::GetNewVIPOrder(int foodCount) {
  FoodList foods = GetMostExpensiveRecipes();
  foods.resize(std::size_t(std::clamp(foodCount, 0, int(foods.size()))));
  for (auto& food : foods) food->IsPromised = true;  // the player has paid for their visit
  return Make(std::move(foods));
}

std::shared_ptr<Order> OrderCreator::GetNewGourmetOrder(int foodCount) {
  std::vector<std::string> upgradable = menu_.OrderableRecipes(), finished;
  if (int(upgradable.size()) < foodCount) return GetNewOrder(foodCount);
  std::erase_if(upgradable, [&](auto& recipe) {
    const bool isFinished = recipes_.Get(recipe).ReachedMaxUpgrade();
    if (isFinished) finished.push_back(recipe);
    return isFinished;
  });
  FoodList foods;
  for (int i = 0; i < foodCount; ++i) {
    std::vector<std::string>& choice = upgradable.empty() ? finished : upgradable;
    auto drawn = choice.begin() + std::ptrdiff_t(random_.index(choice.size()));
    foods.push_back(std::make_shared<Food>(*drawn));
    choice.erase(drawn);
  }
  return Make(std::move(foods));
}

std::shared_ptr<Order> OrderCreator::Make(FoodList foods, bool delivery) {
  if (foods.empty()) {
    logger_.E("There is no unlocked recipe!");
    return nullptr;
  }
  int id = delivery ? orderCounter_ : orderCounter_++;
  return std::make_shared<Order>(Order{.ID = id, .Foods = std::move(foods), .IsDelivery = delivery});
}

}  // namespace ladle::world
