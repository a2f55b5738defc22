/*
 * Checks that binders hand scene objects to injected constructors under the name of the object
 * they sit on. Guests asks for a list and for a single object by name and writes down what it got.
 */
#include "foundation/scenes/id_binders.hpp"

#include <gmock/gmock.h>

#include "engine/scene/scene.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

namespace {

struct Guests {
  INJECTED(Guests, (Named<std::vector<Object*>, "QueuePoints"> queue, Named<Object&, "EntrancePoint"> entrance)) {
    for (Object* place : std::vector<Object*>(queue)) places += place->name() + " ";
    places += static_cast<Object&>(entrance).name();
  }
  std::string places;
};

TEST(IdBinders, HandOutPlacesByTheNameOfTheirObject) {
  for (auto [settings, places] :
       {std::pair("{}", "a a1 b EntrancePoint"), {R"({"onlyChildrenOfSelf": true})", "a b EntrancePoint"}}) {
    Loop loop(std::make_unique<VirtualClock>());
    Scene scene("World");
    Object& queue = scene.add("QueuePoints");
    // Only a1 is inactive. It is still listed by default, and drops out with onlyChildrenOfSelf
    // because it is a grandchild of the queue.
    queue.addChild("a").addChild("a1").setActive(false);
    queue.addChild("b");
    auto& binder = queue.add<zeph::IdTransformBinder>();
    // No problems means that the setting was understood.
    EXPECT_EQ(fromJson(binder, settings), JsonProblems());
    Container container;
    container.install(binder);
    container.install(scene.add("EntrancePoint").add<zeph::SingleTransformBinder>());
    EXPECT_EQ(container.make<Guests>()->places, places);
  }
}

}  // namespace
