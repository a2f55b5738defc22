/*
 * Holds back game systems and interface elements until their tutorials are done. At the start it
 * opens every gate that has nothing to wait for. Later a completion event opens the gates and
 * elements tied to that tutorial, while a start event opens just the elements marked for it.
 * Elements register themselves, and those that must wait stay in uiElements_ until their moment
 * comes.
 */
#include "game/tutorials/tutorial_dependent_system_handler.hpp"

#include "game/data/session_info.hpp"
#include "game/data/values/records.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/world_core/events/service_events.hpp"

namespace ladle::world {

static constexpr float openingSeconds = 0.66f;

// Without a session, tutorials count as enabled.
TutorialDependentSystemHandler::TutorialDependentSystemHandler(TutorialTriggerData triggerData,
                                                               TutorialContextAccessor& tutorials,
                                                               CustomerSpawnLoopSystem& guests,
                                                               BoostContextAccessor& boosts, SignalBus& signals,
                                                               const SessionInfo* session)
    : triggerData_(std::move(triggerData)),
      tutorials_(tutorials),
      guests_(guests),
      boosts_(boosts),
      signals_(signals),
      tutorialsEnabled_(!session || !session->AreTutorialsOff()) {}

void TutorialDependentSystemHandler::Initialize() {
  // The save keeps the first name it gets, and the installer looks for that name at later starts.
  tutorials_.SetTriggerData(triggerData_.name);
  listening_ += signals_.on<TutorialCompleteEvent>(
      [this](const TutorialCompleteEvent& event) { OnTutorialComplete(event.TutorialIdentifier); });
  listening_ += signals_.on<TutorialAboutToStartEvent>(
      [this](const TutorialAboutToStartEvent& event) { OpenElements(event.TutorialIdentifier, Moment::Start); });
  // Shut before the gates are looked at, because the first gate may turn it on again at once. If
  // its tutorial is pending, guests stay away until the completion event.
  guests_.SetSpawnerState(false);
  for (const Gate& gate : Gates())
    if (!gate.isUsed || !IsAwaited(gate.tutorial)) gate.open();
}

// Built anew from the trigger data at each call. The actions capture this handler, so they must
// not outlive it.
std::vector<TutorialDependentSystemHandler::Gate> TutorialDependentSystemHandler::Gates() {
  const TutorialTriggerData& data = triggerData_;
  return {{data.disableCustomerSpawnerIfTutorialIncomplete, data.customerDisablerTutorialId,
           [this] { guests_.SetSpawnerState(true); }},
          {data.enableBoostGenerationWhenTutorialComplete, data.boostEnablerTutorialId,
           [this] { boosts_.AttemptEnableBoostGenerationSystem(); }},
          {data.enableMouseWhenTutorialComplete, data.mouseEnablerTutorialId,
           [this] { signals_.fire(EnableMouseEvent()); }},
          {data.enableInspectorWhenTutorialComplete, data.inspectorEnablerTutorialId,
           [this] { signals_.fire(EnableInspectorEvent()); }}};
}

bool TutorialDependentSystemHandler::IsAwaited(const std::string& tutorial) const {
  // A completed or unknown tutorial is not pending, so nothing is left waiting for one that is
  // over or does not exist here.
  return tutorialsEnabled_ && tutorials_.IsPending(tutorial);
}

void TutorialDependentSystemHandler::OnTutorialComplete(const std::string& tutorial) {
  // The event also fires for a tutorial that was complete already, so an action may run more than
  // once and must bear it.
  for (const Gate& gate : Gates())
    if (gate.tutorial == tutorial) gate.open();
  OpenElements(tutorial, Moment::Completion);
}

// Parts of the interface

void TutorialDependentSystemHandler::RegisterUIElement(OpenableUIElement& element) {
  auto* entry = Find(triggerData_.uiElements, element.UniqueIdentifier());
  // An element that the trigger data does not list has no entry and is shown at once.
  bool waits = entry && IsAwaited(entry->enablerTutorialIdentifier);
  element.SetVisualState(!waits, 1, true);
  if (waits) uiElements_.push_back({entry->enablerTutorialIdentifier, entry->onStartInstead, &element});
}

bool TutorialDependentSystemHandler::IsHeldBack(const std::string& identifier) const {
  auto* entry = Find(triggerData_.uiElements, identifier);
  return entry && IsAwaited(entry->enablerTutorialIdentifier);
}

void TutorialDependentSystemHandler::OpenElements(const std::string& tutorial, Moment moment) {
  // An entry is due at one moment only: with onStart true it opens at the start event and ignores
  // the completion, with false the other way round.
  auto isDue = [&](const UIElementMap& entry) {
    return entry.TutorialIdentifier == tutorial && entry.onStart == (moment == Moment::Start);
  };
  auto waiting = uiElements_;  // an element's listeners may make further ones
  // Due entries leave the list before any element opens, so a listener that leads back here cannot
  // open them a second time.
  std::erase_if(uiElements_, isDue);
  for (const UIElementMap& entry : waiting)
    if (isDue(entry) && entry.UIElement) entry.UIElement->SetVisualState(true, openingSeconds, false);
}

void TutorialDependentSystemHandler::SetUIElementState(const std::string& identifier, bool active, bool force,
                                                       float time) {
  // Only the first waiting element of that name moves. One that has opened already is no longer in
  // the list, so the call does nothing.
  for (const UIElementMap& entry : uiElements_)
    if (entry.UIElement && entry.UIElement->UniqueIdentifier() == identifier)
      return entry.UIElement->SetVisualState(active, time, force);
}

}  // namespace ladle::world
