// Where a tutorial stands.
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "game/tutorials/framework/dialogue_manager.hpp"
#include "game/tutorials/framework/pointer_manager.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/framework/tutorial_manager.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "kernel/injection/container.hpp"

namespace ladle {
namespace {

using namespace world;

void tutorial(Driver& driver, Words&, JsonNode& answer) {
  Container& world = driver.container();
  const TutorialData* running = world.get<TutorialStarter>().ActiveTutorial();
  // With no tutorial running the answer gets no fields, and that is no failure.
  if (!running) return;
  answer.set("tutorial", running->identifier);
  answer.set("step", world.get<TutorialManager>().CurrentStep());
  // Both the hand and its target may be missing, and then x and y are left out. A caller has to
  // look for them before reading them.
  if (auto& hand = world.get<UIPointerManager::UIPointerManagerWrapper>().realInstance; hand && hand->Target()) {
    // The fraction is cut, not rounded: 540.7 becomes 540.
    answer.set("x", int(hand->Target()->middle().x));
    answer.set("y", int(hand->Target()->middle().y));
  }
  // Without a dialogue the field is absent, which differs from a dialogue that does not wait.
  if (auto& dialogue = world.get<DialogueManager::DialogueManagerWrapper>().RealInstance)
    answer.set("wantsTap", dialogue->WaitsForClick());
}

const Commands commands{{"tutorial", "", tutorial}};

}  // namespace
}  // namespace ladle
