#include "game/data/tutorial_trigger_data.hpp"

#include "kernel/class.hpp"

namespace ladle::world::inline tutorials {

CLASS_SPACE("World.BixWorld.Tutorials")

FIELDS_OF(TutorialTrigger, zeph::EventTrigger, targetTutorial)
FIELDS(TutorialTriggerData::Tuple, uiElementIdentifier, onStartInstead, enablerTutorialIdentifier)
FIELDS(TutorialTriggerData, name, eventTriggers, catchUp, disableCustomerSpawnerIfTutorialIncomplete,
       customerDisablerTutorialId, enableBoostGenerationWhenTutorialComplete, boostEnablerTutorialId,
       enableMouseWhenTutorialComplete, mouseEnablerTutorialId, enableInspectorWhenTutorialComplete,
       inspectorEnablerTutorialId, missionSystemEnablerRecipe, uiElements)

}  // namespace ladle::world::inline tutorials
