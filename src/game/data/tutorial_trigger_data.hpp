#pragma once
#include <string>
#include <vector>

#include "flow/graphs/flow_graph_asset.hpp"
#include "flow/triggers/event_trigger.hpp"

namespace ladle::world::inline tutorials {

struct TutorialTrigger : zeph::EventTrigger {
  std::string targetTutorial;
  DESCRIBED(TutorialTrigger);
};

/// What starts the tutorials of a world, and what each of them opens.
struct TutorialTriggerData {
  /// An `OpenableUIElement` that is closed until a tutorial is complete, or begins.
  struct Tuple {
    std::string uiElementIdentifier;
    bool onStartInstead = false;
    std::string enablerTutorialIdentifier;
    const std::string& Identifier() const { return uiElementIdentifier; }
    DESCRIBED(Tuple);
  };

  std::string name;  // a save remembers by it with which of them it began
  std::vector<TutorialTrigger> eventTriggers;
  /// Runs as the world starts, for the signals that have come and gone: it starts and skips tutorials by what is so.
  zeph::FlowGraphAsset catchUp;
  bool disableCustomerSpawnerIfTutorialIncomplete = false, enableBoostGenerationWhenTutorialComplete = false,
       enableMouseWhenTutorialComplete = false, enableInspectorWhenTutorialComplete = false;
  std::string customerDisablerTutorialId, boostEnablerTutorialId, mouseEnablerTutorialId, inspectorEnablerTutorialId;
  std::string missionSystemEnablerRecipe;
  std::vector<Tuple> uiElements;
  DESCRIBED(TutorialTriggerData);
};

}  // namespace ladle::world::inline tutorials
