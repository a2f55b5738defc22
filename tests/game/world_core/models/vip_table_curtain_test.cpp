/*
 * Checks that the curtain rises and fades, and that a new Animate during a running one starts
 * afresh with full colour.
 */
#include "game/world_core/models/vip_table_curtain.hpp"

#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"

using namespace ladle;

TEST(VipTableCurtain, RisesAndFadesAndCanDoItAgain) {
  Loop loop(std::make_unique<VirtualClock>());
  Stage stage(loop);
  Object& cloth = stage.open("Room").add("Cloth");
  cloth.setLocalPosition({0, 1, 0});
  auto& view = cloth.add<MeshView>();
  auto& curtain = cloth.add<world::VipTableCurtainShaderAnimator>();
  for (int time = 0; time < 2; ++time) {
    auto first = curtain.Animate();
    loop.run(0.6);
    EXPECT_FALSE(first.isDone());
    auto second = curtain.Animate();
    EXPECT_EQ(view.colour().a, 1);
    loop.run(1);
    EXPECT_TRUE(second.isDone());
    EXPECT_EQ(view.colour().a, 0);
    loop.run(1);
    // From 1 it ends at 3 both times, so the second round starts at the original height instead of
    // adding another 2.
    EXPECT_FLOAT_EQ(cloth.localPosition().y, 3);
  }
}
