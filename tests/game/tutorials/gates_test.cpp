/*
 * Checks how a chosen set of tutorial triggers holds back guests, screen elements and boost
 * generation until its tutorials are done. The fixture prepares economy, save and installer; a
 * test changes session or save first and then calls Open, which injects, installs and starts the
 * world. What follows is read from the guest counter, the elements and the save.
 */
#include <gmock/gmock.h>

#include "engine/scene/scene.hpp"
#include "game/data/session_info.hpp"
#include "game/tutorials/tutorial_dependent_system_handler.hpp"
#include "game/tutorials/tutorial_installers.hpp"
#include "game/tutorials/wrapped_tutorial_data.hpp"
#include "game/world_core/events/service_events.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Gates : Test, TestWorld {
  Gates() {
    economy.tutorials = {"", "Second", {"Intro", "Boost"}};
    state.persistentTutorialData = {{"Intro"}, {"Boost"}};
    TutorialTriggerData gates;
    gates.name = "Second";
    gates.disableCustomerSpawnerIfTutorialIncomplete = gates.enableBoostGenerationWhenTutorialComplete = true;
    gates.customerDisablerTutorialId = "Intro";
    gates.boostEnablerTutorialId = "Boost";
    // Each entry names an element, whether the start of its tutorial is enough to open it, and
    // that tutorial. "Nowhere" is not among the economy's tutorials, so "map" has nothing to wait
    // for.
    gates.uiElements = {{"menu", false, "Intro"}, {"tickets", true, "Boost"}, {"map", false, "Nowhere"}};
    installer.triggerDataList.emplace_back().name = "First";
    installer.triggerDataList.push_back(gates);
    universe.bindInstance(session);
  }
  // The subscription comes after Start, so guests counts only requests fired from then on.
  void Open() {
    installer.Inject(economy, state);
    installer.Install(container);
    Start();
    coming = container.signals().on<CustomerSpawnRequestEvent>([this] { ++guests; });
  }
  OpenableUIElement& Element(const std::string& name) {
    auto& element = scene.add(name).add<OpenableUIElement>();
    EXPECT_THAT(fromJson(element, JsonNode::parse(R"({"uniqueIdentifier": ")" + name + "\"}")), IsEmpty());
    Get<IUIElementGate>().RegisterUIElement(element);
    return element;
  }

  SessionInfo session;
  Scene scene{"Gates"};
  TutorialInstaller& installer = scene.add("Installer").add<TutorialInstaller>();
  int guests = 0;
  Subscription coming;
};

TEST_F(Gates, OpenOneByOne) {
  Open();
  auto &menu = Element("menu"), &tickets = Element("tickets");
  EXPECT_TRUE(Element("map").State()) << "its tutorial is not of this world";
  // With the gate open, 6 is enough for a guest, so none in 600 means that it is shut.
  loop.run(600);
  EXPECT_EQ(guests, 0);
  EXPECT_FALSE(menu.State());

  Get<ITutorialDataAccess>().SetTutorialComplete("Intro");
  loop.run(6);
  EXPECT_EQ(guests, 1);
  EXPECT_TRUE(menu.State());
  EXPECT_FALSE(tickets.State());

  // The start of "Boost" opens the tickets, but boost generation waits for its completion.
  container.signals().fire(TutorialAboutToStartEvent{"Boost"});
  EXPECT_TRUE(tickets.State());
  EXPECT_FALSE(state.persistentBoostData.boostGenerationIsEnabled);
  Get<ITutorialDataAccess>().SetTutorialComplete("Boost");
  EXPECT_TRUE(state.persistentBoostData.boostGenerationIsEnabled);
  EXPECT_EQ(state.persistentTutorialTriggerData, "Second");
}

TEST_F(Gates, AreOpenWhereTutorialsAreOff) {
  session.DisableTutorials = true;
  Open();
  loop.run(6);
  EXPECT_EQ(guests, 1);
  EXPECT_TRUE(Element("menu").State());
  EXPECT_TRUE(state.persistentBoostData.boostGenerationIsEnabled);
}

// The saved "First" wins over the economy's "Second", and as it gates no element the menu is open
// with "Intro" undone.
TEST_F(Gates, StayThoseWithWhichTheSaveBegan) {
  state.persistentTutorialTriggerData = "First";
  Open();
  EXPECT_TRUE(Element("menu").State());
  EXPECT_EQ(state.persistentTutorialTriggerData, "First");
}

TEST_F(Gates, AnOldSaveGetsTheTutorialsOfToday) {
  initial = std::make_shared<PersistentStateData>();
  state.persistentTutorialData = {{"Gone"}, {"Boost", true, true}};
  Open();
  auto& tutorials = Get<TutorialContextAccessor>();
  // "Intro" is added, "Gone" is dropped and "Boost" stays complete, which leaves two entries.
  EXPECT_THAT(tutorials.GetAllUncompleteTutorialAddresses(), ElementsAre("Intro"));
  EXPECT_EQ(state.persistentTutorialData.size(), 2u);
  Get<ITutorialDataAccess>().SetTutorialComplete("Gone");
  EXPECT_THAT(signals, Not(Contains("TutorialCompleteEvent")));
}

}  // namespace
}  // namespace ladle::world
