/*
 * Builds one small prefab in a development game and in a customer release, and checks that its
 * tester scripts work only in the first.
 */
#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "foundation/scenes/listenable_transform.hpp"
#include "kernel/console.hpp"
#include "support/running_game.hpp"

using namespace ladle;

TEST(DevelopmentScripts, WorkInDevelopmentBuildsOnly) {
  // Lives outside the loop, so the files outlast both games that mount them.
  TemporaryFolder folder;
  folder.write("trial.json", R"({
    "components": {"ListenableTransformTester": {"LTransform": "Leader"}, "BucketDifferentiatorTester": {},
                   "BucketRegionTester": {}},
    "children": {"Leader": {"components": {"ListenableTransform": {}}}}})");
  for (BuildType build : {BuildType::Development, BuildType::CustomerRelease}) {
    RunningGame game({.build = build});
    game.Get<Content>().mount(folder.path());
    Object& trial = game.Get<Prefabs>().make("trial.json", game.Get<Camera>().scene());
    // Only the child is moved. In a development build the tester brings its own object to the same
    // place; in a release it stays where it was.
    trial.getBelow<zeph::ListenableTransform>()->UpdatePosition({1, 2, 3});
    EXPECT_EQ(trial.position() == glm::vec3(1, 2, 3), build == BuildType::Development);
    EXPECT_EQ(bool(findMethodOn(trial, "GetRegion")), build == BuildType::Development);
    // A release has none of these methods, so there is nothing to call.
    if (build != BuildType::Development) continue;

    std::string logged;
    // Gathers all console lines into one text, so it does not matter which line holds the answer.
    Subscription listening = console::listen([&](auto, std::string_view line) { logged += line; });
    Call{trial, "Test", {}}();
    game.Do("run 0.1");
    EXPECT_THAT(logged, testing::HasSubstr("eu-store/"));
  }
}
