/*
 * Binds the services that keep tutorial progress, and gives the dependent system handler the
 * trigger data chosen for this world. Inject must run before Install, since it reads the name by
 * which Install picks from the list.
 */
#include "game/tutorials/tutorial_installers.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/tutorials/tutorial_controller.hpp"
#include "game/tutorials/tutorial_dependent_system_handler.hpp"
#include "game/tutorials/wrapped_tutorial_data.hpp"
#include "game/world_core/access_rules.hpp"

namespace ladle::world::inline installers {

FIELDS(TutorialStateInstaller)
FIELDS(TutorialInstaller, triggerDataList)

void TutorialStateInstaller::Install(Container& container) {
  BindController<TutorialController>(container).asInterfaces();
  container.bind<TutorialContextAccessor>().onlyFor(TutorialAccessLimiter);
  container.bind<WrappedTutorialData>().as<ITutorialDataAccess>();
}

void TutorialInstaller::Inject(const EconomicData& economicData, const PersistentStateData& state) {
  // The save's name goes before the content's, so a game already begun keeps its set when the
  // content names another.
  wanted_ = state.persistentTutorialTriggerData;
  if (wanted_.empty()) wanted_ = economicData.tutorials.tutorialTriggerDataAddress;
}

void TutorialInstaller::Install(Container& container) {
  chosen_ = ChosenTriggerData();
  container.bindInstance<const TutorialTriggerData>(chosen_);
  container.bind<TutorialDependentSystemHandler>().given(chosen_).andInterfaces().atStart();
}

TutorialTriggerData TutorialInstaller::ChosenTriggerData() const {
  // Searched from the end, so of two entries with the same name the later one wins. The fallback
  // is the first of the list.
  for (auto data = triggerDataList.rbegin(); data != triggerDataList.rend(); ++data)
    if (data->name == wanted_) return *data;
  return triggerDataList.empty() ? TutorialTriggerData() : triggerDataList.front();
}

}  // namespace ladle::world::inline installers
