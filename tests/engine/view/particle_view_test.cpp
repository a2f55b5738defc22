/*
 * Plays one effect on virtual time and checks when its sprites appear, when emission stops, when
 * the last particle dies and what switching the object off and on does. Sprites are counted by
 * letting the scene's particle views add themselves to a fresh WorldFrame.
 */
#include "engine/view/particle_view.hpp"

#include <gtest/gtest.h>

#include "engine/content/content.hpp"
#include "engine/gpu/world_frame.hpp"
#include "engine/scene/stage.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

TEST(ParticleView, PlaysWhileItsObjectIsActiveAndTellsWhenAllIsOver) {
  TemporaryFolder folder;
  folder.write("effects/burst.json", R"({"loop": false, "length": 0.5, "rate": 0, "burst": 5, "life": [1, 1]})");
  Loop loop(std::make_unique<VirtualClock>());
  Content content({folder.path()});
  Stage stage(loop, &content);
  Scene& scene = stage.open("Room");
  Object& till = scene.assemble(nullptr, "till", [](Object& object) {
    EXPECT_EQ(fromJson(object.add<ParticleView>(), R"({"effect": "effects/burst.json"})"), JsonProblems());
  });
  auto& view = *till.get<ParticleView>();
  till.setPosition({3, 0, 0});
  auto seen = [&] {
    WorldFrame frame;
    for (ParticleView* one : scene.part<Views>().particles) one->addTo(frame, {});
    return frame.sprites;
  };
  loop.run(0.25);
  ASSERT_EQ(seen().size(), 5u);
  EXPECT_EQ(seen()[0].centre, glm::vec3(3, 0, 0));
  EXPECT_TRUE(view.isEmitting());
  // This reaches 0.75 s, past the length of 0.5, so nothing more is emitted, but particles that
  // live for 1 s are still there.
  loop.run(0.5);
  EXPECT_FALSE(view.isEmitting());
  EXPECT_TRUE(view.isAlive());
  // At 1.75 s even a particle born at 0.5 s would be gone.
  loop.run(1);
  EXPECT_FALSE(view.isAlive());
  till.setActive(false);
  till.setActive(true);
  loop.run(0.1);
  EXPECT_EQ(seen().size(), 5u) << "switching off and on starts anew";
  till.setActive(false);
  EXPECT_TRUE(seen().empty());
}
