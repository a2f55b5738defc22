/*
 * Holds one cook's food, pace and looks, and carries out the steps that his behaviour asks for. A
 * round is AskForNewFood, CookFood, SetEmpty: the first takes a food and its category, the second
 * cancels it for want of stock or spends the ingredients and waits out the cooking time, the third
 * clears up and makes him available. The category picks animation, props, tool and sound.
 */
#include "game/service_sim/staff/cook.hpp"

#include <algorithm>

#include "engine/motion/animator.hpp"
#include "engine/scene/need.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/production/signs/cook_world_ui_shower.hpp"
#include "game/service_sim/orders/order.hpp"
#include "game/service_sim/staff/cook_behaviour.hpp"
#include "game/service_sim/staff/cook_speed_override.hpp"
#include "game/service_sim/staff/counter_top.hpp"
#include "game/service_sim/staff/waiter_table.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(Cook, SingleAgent, sign_, knife_, spoon_, spatula_, fumes_, face_, angryFace_, cookAngryAudioSource_,
          cookBoilAudioSource_, cookFryAudioSource_, cookChopAudioSource_, cookGrillAudioSource_,
          cookFinishedCookingAudioSource_, angryDelayTime_, lerpSpeed_, lerpCurve_, cookSpeedParameter_,
          boostedCookSpeedValue_)

using enum RecipeAnimationCategory;

void Cook::Inject(WaiterTable& waiterTable, RecipeContextAccessor& recipes, ProductContextAccessor& products,
                  WorkersContextAccessor& workers, BoostContextAccessor& boosts, const SadTutorialSolutions& tutorial,
                  SignalBus& signals) {
  waiterTable_ = waiterTable;
  recipes_ = &recipes;
  products_ = &products;
  boosts_ = &boosts;
  tutorial_ = &tutorial;
  signals_ = &signals;
  walkSpeed_ = workers.GetCookWalkSpeed();
}

void Cook::SetCounterTop(CounterTop& counterTop, int id) {
  counterTop_ = counterTop;
  id_ = id;
}

CounterTop& Cook::GetCounterTop() const {
  return *counterTop_;
}

void Cook::started() {
  waiterTable_->RegisterCook(*this);
  // Cook 0 walks at the plain speed and each later one is a unit faster: with a base of 3, cook 2
  // gets 5.
  SetSpeed(walkSpeed_ + float(id_), 1);
  GetAnimatorManager().SetParameter("Lead", float(id_));
  if (!counterTop_) return;  // he is only being looked at
  need<BehaviourAgent>(object()).AddNewBehaviour(makeBehaviour<CookBehaviour>(*this), InterruptionType::ForceInterrupt);
}

// His food

bool Cook::AskForNewFood() {
  // While locked he has no food yet, so a call from within GetFoodToCook gets false and does not
  // ask a second time.
  if (IsFoodAssigned()) return bool(currentFood_);
  foodLocked_ = true;
  currentFood_ = waiterTable_->GetFoodToCook();
  foodLocked_ = false;
  isAvailable_ = !currentFood_;
  if (!currentFood_) return false;
  foodCategory_ = recipes_->Get(currentFood_->Identifier).GetAnimationCategory();
  currentFood_->StartedCooking();
  return true;
}

Task<> Cook::CookFood(CancelToken token) {
  // His own share keeps the food alive through the wait, even if currentFood_ is cleared
  // meanwhile.
  auto food = currentFood_;
  if (!food) co_return;
  const RecipeAccessor& recipe = recipes_->Get(food->Identifier);
  // A promised food is cooked even when stock is short. This call also ends his anger once a food
  // can be cooked.
  SetAngry(!food->IsPromised && !CheckIfEnoughIngredients(recipe.IngredientProducts()));
  if (isAngry_) {
    StartAnimation("Angry");
    cookAngryAudioSource_->Play().forget();
    // currentFood_ stays set until SetEmpty, so he takes nothing new during the angry delay.
    food->Canceled();
    sign_->ShowFailed(food->Identifier);
    co_return;
  }

  ShowCooking(recipe);
  // Spent before the wait, so that another cook does not count on the same stock. If the token is
  // cancelled later, the ingredients stay spent and the food is neither completed nor cancelled.
  SpendIngredients(recipe.IngredientProducts());
  float time = CookingTime(recipe);
  sign_->ShowSuccessful(time, food->Identifier);
  if (!co_await seconds(time, token).quietly()) co_return;
  cookFinishedCookingAudioSource_->Play().forget();
  if (auto* sound = CookingSound()) sound->DirectStop();
  food->CompletedSuccessfully();
}

void Cook::SetEmpty() {
  currentFood_ = nullptr;
  CloseAnimationObject();
  sign_->ResetName();
  isAvailable_ = true;
}

bool Cook::CheckIfEnoughIngredients(const std::vector<Ingredient>& ingredients) {
  for (const Ingredient& ingredient : ingredients) {
    // Stops at the first short one: with 2 of 2 and 1 of 3 in stock, only the second is reported.
    // An empty list passes.
    if (products_->Get(ingredient.productIdentifier).InStock() >= ingredient.amount) continue;
    signals_->fire(NotEnoughIngredientEvent{ingredient.productIdentifier});
    return false;
  }
  return true;
}

void Cook::SpendIngredients(const std::vector<Ingredient>& ingredients) {
  for (const Ingredient& ingredient : ingredients) {
    ProductAccessor& product = products_->Get(ingredient.productIdentifier);
    // A promised food may need 3 with 1 in stock; then 1 is spent, while the event below carries
    // the recipe's 3.
    product.SpendIngredient(std::min(ingredient.amount, product.InStock()));
    signals_->fire(ProductUsedEvent{ingredient});
  }
}

float Cook::CookingTime(const RecipeAccessor& recipe) const {
  if (tutorial_->CookSpeedOverrideActive) return tutorial_->CookSpeedOverride;
  // Worked out when cooking starts, so a boost that begins or ends midway leaves the dish under
  // way as it is. At 10 seconds a factor of 0.5 gives 5.
  return float(recipe.PreparationTime()) * (isBoostActive_ ? boosts_->BoostedCookCoeff() : 1);
}

// What he shows

void Cook::StartAnimation(std::string_view trigger) {
  GetAnimatorManager().SetTrigger(trigger);
}

void Cook::SetAngry(bool isAngry) {
  // The early return guards calmFace_: a second call with true would otherwise save the angry mesh
  // as the calm one.
  if (std::exchange(isAngry_, isAngry) == isAngry) return;
  if (isAngry) calmFace_ = face_->mesh();
  face_->setMesh(isAngry ? angryFace_ : calmFace_);
  fumes_->setActive(isAngry);
}

void Cook::ShowCooking(const RecipeAccessor& recipe) {
  std::string_view state = enumName(foodCategory_);
  StartAnimation(state);
  // The props begin anew, and so must he, or they would not keep time.
  if (Animator& animator = GetAnimatorManager().GetAnimator(); animator.stateName() == state) animator.play(state);

  currentProps_ = counterTop_->Station().PropsFor(foodCategory_);
  if (currentProps_) {
    currentProps_->ShowFood(recipe.GrillMesh());
    currentProps_->ActivateObjects(object(), Haste());
  }
  currentTool_ = Tool();
  if (currentTool_) currentTool_->setActive(true);
  if (auto* sound = CookingSound()) sound->Play().forget();
  // CloseAnimationObject leaves the water on, so it runs on between salads in a row until StopTap.
  if (foodCategory_ == SALADS) counterTop_->Station().WaterParticles().play();
}

void Cook::CloseAnimationObject() {
  // Both are emptied as they are read, so a second call, or one after a dish without tool or
  // props, does nothing.
  if (auto tool = std::exchange(currentTool_, nullptr)) tool->setActive(false);
  if (auto props = std::exchange(currentProps_, nullptr)) props->DeactivateObjects();
}

void Cook::StopTap() {
  counterTop_->Station().WaterParticles().stop();
}

Object* Cook::Tool() const {
  switch (foodCategory_) {
    case GRILL:
      return spatula_.get();
    case SALADS:
      return knife_.get();
    case BOIL:
      return spoon_.get();
    case FRIES:
    case DOUGH:
      break;
  }
  return nullptr;
}

zeph::ZephAudioSource* Cook::CookingSound() const {
  switch (foodCategory_) {
    case GRILL:
      return cookGrillAudioSource_.get();
    case FRIES:
      return cookFryAudioSource_.get();
    case SALADS:
      return cookChopAudioSource_.get();
    case BOIL:
      return cookBoilAudioSource_.get();
    case DOUGH:
      break;
  }
  return nullptr;
}

// The cook boost

void Cook::TakeABreak() {
  // The flag comes first, because ShowHaste reads it through Haste.
  isBoostActive_ = true;
  StartBoostLook();
  ShowHaste();
}

void Cook::ReturnToJob() {
  isBoostActive_ = false;
  EndBoostLook();
  ShowHaste();
}

void Cook::ShowHaste() {
  GetAnimatorManager().SetParameter(cookSpeedParameter_, Haste());
  // Props already out take the new speed at once, not only from the next dish.
  if (currentProps_) currentProps_->ActivateObjects(object(), Haste());
}

}  // namespace ladle::world
