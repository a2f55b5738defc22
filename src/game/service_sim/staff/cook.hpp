#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/audio/forward.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/agents/agent.hpp"
#include "game/data/forward.hpp"
#include "game/economy/accessors/recipe_kinds.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/forward.hpp"
#include "game/service_sim/forward.hpp"
#include "game/service_sim/staff/forward.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}

/// Cooks one food at a time at his counter top, from what is in stock; when an ingredient is short he cancels the food
/// and is angry. This is what he holds and shows; his CookBehaviour has the order in which he does it.
class Cook final : public SingleAgent, public zeph::IRegistryIdentityProvider {
 public:
  INJECT(Cook, (WaiterTable & waiterTable, RecipeContextAccessor& recipes, ProductContextAccessor& products,
                WorkersContextAccessor& workers, BoostContextAccessor& boosts, const SadTutorialSolutions& tutorial,
                SignalBus& signals));
  /// Right after he is made.
  void SetCounterTop(CounterTop& counterTop, int id);
  CounterTop& GetCounterTop() const;
  Task<std::string> GetIdentifier(CancelToken) override { co_return std::to_string(id_); }

  // His food
  /// He stands at his counter top with nothing to do.
  bool IsAvailable() const { return isAvailable_; }
  bool IsFoodAssigned() const { return currentFood_ || foodLocked_; }
  /// Takes the kitchen's next food unless he has one, and answers whether he has one now. Without, he is available.
  bool AskForNewFood();
  /// Of his food, or else of the last.
  RecipeAnimationCategory FoodCategory() const { return foodCategory_; }
  /// Completes or cancels it. When the token is cancelled meanwhile, it stays as it is.
  Task<> CookFood(CancelToken token);
  void SetEmpty();

  /// From when he has cancelled a food until there is one that he can cook.
  bool Angry() const { return isAngry_; }
  float GetAngryDelayTime() const { return angryDelayTime_ / Haste(); }

  // What he shows
  void StartAnimation(std::string_view trigger);
  void StopTap();
  /// Units a second, and how they spread, when he steps along his counter top.
  float LerpSpeed() const { return lerpSpeed_; }
  const Curve& LerpCurve() const { return lerpCurve_; }

  // The cook boost begins, and ends.
  void TakeABreak();
  void ReturnToJob();

 private:
  DESCRIBED(Cook);
  void started() override;
  bool CheckIfEnoughIngredients(const std::vector<Ingredient>& ingredients);
  void SpendIngredients(const std::vector<Ingredient>& ingredients);
  float CookingTime(const RecipeAccessor& recipe) const;
  float Haste() const { return isBoostActive_ ? boostedCookSpeedValue_ : 1; }
  void SetAngry(bool isAngry);
  void ShowCooking(const RecipeAccessor& recipe);
  void ShowHaste();
  void CloseAnimationObject();
  Object* Tool() const;
  zeph::ZephAudioSource* CookingSound() const;

  Ref<CookWorldUIShower> sign_;
  Ref<Object> knife_, spoon_, spatula_, fumes_;
  Ref<MeshView> face_;
  std::string angryFace_;  // a mesh
  Ref<zeph::ZephAudioSource> cookAngryAudioSource_, cookBoilAudioSource_, cookFryAudioSource_, cookChopAudioSource_,
      cookGrillAudioSource_, cookFinishedCookingAudioSource_;
  float angryDelayTime_ = 2, lerpSpeed_ = 2;
  Curve lerpCurve_ = Curve::of(Ease::InOutSine);
  std::string cookSpeedParameter_;
  float boostedCookSpeedValue_ = 2;

  Ref<WaiterTable> waiterTable_;
  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  BoostContextAccessor* boosts_ = nullptr;
  const SadTutorialSolutions* tutorial_ = nullptr;
  SignalBus* signals_ = nullptr;
  float walkSpeed_ = 0;

  int id_ = 0;
  Ref<CounterTop> counterTop_;
  std::shared_ptr<Food> currentFood_;
  RecipeAnimationCategory foodCategory_{};
  bool isAvailable_ = false, isAngry_ = false, isBoostActive_ = false;
  bool foodLocked_ = false;  // while the kitchen is asked, which may ask him in turn
  std::string calmFace_;
  Ref<CookAnimation> currentProps_;
  Ref<Object> currentTool_;
};

}  // namespace ladle::world
