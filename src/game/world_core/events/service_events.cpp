/*
 * Lists the fields of the events about guests, cooking, the gourmet, tutorials and inspection.
 */
#include "game/world_core/events/service_events.hpp"

namespace ladle::world {

// Events without members have no line. OrderUpdateEvent lists just its pointer Data; what that
// points to is a separate struct with its own members.
FIELDS(CustomerSpawnRequestEvent, QueuePosition, EntryPosition, RegistratorKey)
FIELDS(CustomerReactionEvent, IsHappy, CustomerTransform)
FIELDS(TableEmptiedEvent, SuccessRatio)
FIELDS(CustomerServedEvent, servedRecipeIdentifier, type)
FIELDS(TableServedEvent, servedCustomerCount, failedCustomerCount)
FIELDS(OrderUpdateEvent, Data)
FIELDS(RecipeCookedEvent, Identifier, VipCook)
FIELDS(ProductUsedEvent, UsedIngredient)
FIELDS(NotEnoughIngredientEvent, IngredientIdentifier)
FIELDS(ProductCutSignal, ProductId)
FIELDS(GourmetOfferedEvent, FoodVisualData, FoodAccessors, FoodStatus)
FIELDS(GourmetOfferAcceptedEvent, FoodId)
FIELDS(TutorialAboutToStartEvent, TutorialIdentifier)
FIELDS(TutorialCompleteEvent, TutorialIdentifier)
FIELDS(InspectionTimeUpdateEvent, RemainingTime)

}  // namespace ladle::world
