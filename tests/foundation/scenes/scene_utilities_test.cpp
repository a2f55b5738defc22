/*
 * Checks small helpers for scenes: labels made from field names, first values for an animator,
 * announced moves, colours and numbers set by name, and a completer that ends running work early.
 * Most tests share a fixture with one object in a room on a virtual clock, and add to it the
 * components they need. They then read the result back from the component itself.
 */
#include <gtest/gtest.h>

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/view/material.hpp"
#include "engine/view/mesh_view.hpp"
#include "foundation/scenes/animator_parameter_setter.hpp"
#include "foundation/scenes/general_completer.hpp"
#include "foundation/scenes/listenable_transform.hpp"
#include "foundation/scenes/material_manager.hpp"
#include "foundation/scenes/string_extensions.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"
#include "kernel/text.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

struct SceneUtilities : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Scene& scene = stage.open("Room");
  Object& object = scene.add("object");
};

TEST(StringExtensions, MakesLabelsOfFieldNames) {
  // The prefixes _, m_ and k_ are dropped, and inner underscores become spaces while a trailing
  // one stays. A word starts at a capital or at a digit that follows a letter, but not at a small
  // letter after a digit, hence "X 1y 2". Runs of capitals such as ID stay together.
  for (auto [name, label] : {std::pair{"_worldId", "World Id"},
                             {"m_maxCount", "Max Count"},
                             {"k_tip_amount", "Tip Amount"},
                             {"level2Reward", "Level 2 Reward"},
                             {"productID", "Product ID"},
                             {"<Amount>k__BackingField", "Amount"},
                             {"_id", "Id"},
                             {"ABC", "ABC"},
                             {"abc_", "Abc_"},
                             {"x1y2", "X 1y 2"},
                             {"", ""}})
    EXPECT_EQ(StringExtensions::ToNiceVariableName(name), label);
  // An opening bracket needs its closing one.
  EXPECT_THROW(StringExtensions::ToNiceVariableName("<a"), std::invalid_argument);
}

TEST_F(SceneUtilities, TheAnimatorGetsItsFirstParametersOnce) {
  auto controller = std::make_shared<AnimatorController>();
  controller->parameters = {{"speed", AnimatorParameter::Kind::Float, 0},
                            {"mood", AnimatorParameter::Kind::Integer, 0},
                            {"wave", AnimatorParameter::Kind::Trigger, 0}};
  controller->prepare();
  auto& animator = object.add<Animator>();
  animator.setController(controller);
  auto& setter = object.add<AnimatorParameterSetter>();
  // Each override carries the same values, and the parameter's kind decides which one counts:
  // speed takes 1.5 and mood takes 3. The trigger stays at 0, and the unknown name is passed over.
  for (const char* name : {"speed", "mood", "wave", "nobody"})
    setter.overrides.push_back({std::int32_t(hashName(name)), true, 1.5f, 3});
  loop.frame();
  EXPECT_EQ(animator.value("speed"), 1.5f);
  EXPECT_EQ(animator.value("mood"), 3);
  EXPECT_EQ(animator.value("wave"), 0);
  // The setter removes itself once it has done its work, so later changes to the parameters aren't
  // overwritten.
  EXPECT_EQ(object.get<AnimatorParameterSetter>(), nullptr);
}

TEST_F(SceneUtilities, MovesAreAnnounced) {
  auto& moving = object.add<ListenableTransform>();
  int told = 0;
  // Counts only calls that name the moved object itself.
  auto listening = moving.SubscribeToOnChange([&](Object& moved) { told += &moved == &object; });
  Object& place = scene.add("place");
  place.setPosition({1, 2, 3});
  moving.UpdatePosition(place);
  EXPECT_EQ(object.position(), glm::vec3(1, 2, 3));
  EXPECT_EQ(told, 1);
}

TEST_F(SceneUtilities, OverridesChangeOneColourAtATime) {
  auto& view = object.add<MeshView>();
  MaterialPropertyBlock block;
  Zeph_MaterialManager::SetColor(block, view, "_Tint", Colour(1, 0, 0));
  Zeph_MaterialManager::SetColor(block, view, "_Flash", Colour(0, 0, 1, 0.5f));
  // The second colour must not show up among the tints, though it went through the same block and
  // can be read back from there.
  EXPECT_EQ(view.tints(), std::vector{Colour(1, 0, 0)});
  EXPECT_EQ(Zeph_MaterialManager::GetColor(block, view, "_Flash"), Colour(0, 0, 1, 0.5f));
  EXPECT_EQ(view.colour(), Colour());
}

TEST_F(SceneUtilities, TheCompleterFinishesWhatStillRuns) {
  GeneralCompleter completer;
  int completed = 0;
  // Counts each completion, whether the tween ran out or was ended early.
  auto move = [&](double time) { return moveLocalTo(object, {1, 0, 0}, time).onComplete([&] { ++completed; }); };
  Tween brief = Add(move(0.1), completer);
  loop.run(0.2);
  EXPECT_EQ(completed, 1);
  // This tween is already over. Adding it again must not make CompleteAll() announce it twice, so
  // only the 9-second move raises the count to 2.
  completer.Add(brief);
  completer.Add(move(9));
  auto delay = Add(std::make_shared<CancelSource>(), completer);
  completer.CompleteAll();
  EXPECT_EQ(completed, 2);
  EXPECT_EQ(object.localPosition().x, 1);
  EXPECT_TRUE(delay->isCancelled());
  // The completer has let go of everything, so a second call changes nothing.
  completer.CompleteAll();
  EXPECT_EQ(completed, 2);
}

TEST_F(SceneUtilities, MeshesSpritesAndTextsKnowTheirValuesByName) {
  auto& mesh = object.add<MeshView>();
  auto& sprite = object.add<SpriteView>();
  auto& label = object.add<Label>();
  MaterialPropertyBlock block;
  Colour red(1, 0, 0);
  // Each kind of component knows its main colour by another name, and all three end up in
  // colour().
  Zeph_MaterialManager::SetColor(block, mesh, "_BaseColor", red);
  Zeph_MaterialManager::SetColor(block, sprite, "_Color", red);
  Zeph_MaterialManager::SetColor(block, label, "_FaceColor", red);
  EXPECT_EQ(std::vector({mesh.colour(), sprite.colour(), label.colour()}), std::vector(3, red));

  // The place in the list picks the component of values(): _Progress is second and so lands in y.
  EXPECT_EQ(fromJson(mesh, R"({"valueNames": ["_UV1", "_Progress"]})"), JsonProblems());
  Material(mesh).setNumber("_Progress", 0.5f);
  // A fade takes away from the alpha: 1 - 0.25 gives the 0.75 read below.
  Material(mesh).setNumber("_Fade", 0.25f);
  EXPECT_EQ(mesh.values().y, 0.5f);
  EXPECT_EQ(Zeph_MaterialManager::GetColor(block, mesh, "_BaseColor"), Colour(1, 0, 0, 0.75f));

  int warnings = 0;
  auto heard = console::listen([&](auto, std::string_view) { ++warnings; });
  // A name that the sprite doesn't know is warned about once, not at every call, and leaves its
  // colour alone.
  for (int i = 0; i < 2; ++i) Zeph_MaterialManager::SetColor(block, sprite, "_Glow", Colour());
  EXPECT_EQ(warnings, 1);
  EXPECT_EQ(sprite.colour(), red);
}

}  // namespace
