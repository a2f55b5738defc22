#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/values/ingredient.hpp"
#include "kernel/describe.hpp"

// Of subsystems above this one: signals only hand them on.
namespace ladle::world {
struct OrderUIData;
inline namespace accessors {
class RecipeAccessor;
}
}  // namespace ladle::world

/// Guests, cooks and what they eat; the inspector, the mouse and the tutorials.
namespace ladle::world::inline events {

// Guests

/// Positions of -1 leave the choice to the spawner.
struct CustomerSpawnRequestEvent {
  int QueuePosition = -1, EntryPosition = -1;
  std::string RegistratorKey;  // under which the guest is registered, if any
  DESCRIBED(CustomerSpawnRequestEvent);
};
struct CustomerSpawnerInitializedEvent {};
struct CustomerOnTableEvent {};
struct CustomerReactionEvent {
  CustomerReactionEvent(bool isHappy, Object* customer)
      : IsHappy(isHappy), CustomerTransform(isHappy ? customer : nullptr) {}
  bool IsHappy;
  Object* CustomerTransform;  // only of a happy one
  DESCRIBED(CustomerReactionEvent);
};
struct TableEmptiedEvent {
  float SuccessRatio = 0;  // of what was ordered, the part that was eaten
  DESCRIBED(TableEmptiedEvent);
};

enum class CustomerType { NORMAL, VIP, GOURMET };
ENUM(CustomerType, NORMAL, VIP, GOURMET)
struct CustomerServedEvent {
  std::string servedRecipeIdentifier;
  CustomerType type = CustomerType::NORMAL;
  DESCRIBED(CustomerServedEvent);
};
struct TableServedEvent {
  int servedCustomerCount = 0, failedCustomerCount = 0;
  DESCRIBED(TableServedEvent);
};
struct ScoreEvents {
  struct ScoreDataChangeSignal {};
};

// Orders, cooking and products

struct OrderUpdateEvent {
  const OrderUIData* Data = nullptr;
  DESCRIBED(OrderUpdateEvent);
};
struct RecipeCookedEvent {
  std::string Identifier;
  bool VipCook = false;
  DESCRIBED(RecipeCookedEvent);
};
struct ProductUsedEvent {
  Ingredient UsedIngredient;
  DESCRIBED(ProductUsedEvent);
};
struct NotEnoughIngredientEvent {
  std::string IngredientIdentifier;
  DESCRIBED(NotEnoughIngredientEvent);
};
struct DeliveryFoodServedEvent {};
/// A unit of the product is due; its line cuts it.
struct ProductCutSignal {
  std::string ProductId;
  DESCRIBED(ProductCutSignal);
};
struct CutterLeaveEvent {};
struct CutterReturnEvent {};

// The gourmet; three lists with an entry for each food

struct GourmetIsComingEvent {};
struct GourmetOfferedEvent {
  std::vector<const RecipeVisualData*> FoodVisualData;
  std::vector<RecipeAccessor*> FoodAccessors;
  std::vector<bool> FoodStatus;
  DESCRIBED(GourmetOfferedEvent);
};
struct GourmetOfferAcceptedEvent {
  std::vector<std::string> FoodId;
  DESCRIBED(GourmetOfferAcceptedEvent);
};
struct GourmetUnsuccessfulEvent {};
struct GourmetUIOpennedEvent {};

// Tutorials, the inspector and the mouse

struct TutorialAboutToStartEvent {
  std::string TutorialIdentifier;
  DESCRIBED(TutorialAboutToStartEvent);
};
struct TutorialCompleteEvent {
  std::string TutorialIdentifier;
  DESCRIBED(TutorialCompleteEvent);
};
struct EnableInspectorEvent {};
struct InspectionStartedEvent {};
struct InspectionTimeUpdateEvent {
  float RemainingTime = 0;
  DESCRIBED(InspectionTimeUpdateEvent);
};
struct InspectionEndedEvent {};
struct EnableMouseEvent {};

}  // namespace ladle::world::inline events
