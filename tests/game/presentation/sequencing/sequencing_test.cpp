/*
 * Checks animation queues and timelines by exact times on a virtual clock. The fixture writes
 * small JSON prefabs to a temporary folder, makes objects from them in one scene and runs the loop
 * for a stated time. Packs of animations are judged by the string played, which gains the state
 * name of each finished pass; timelines are judged by what they leave on their targets.
 */
#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/motion/animator.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/timeline/timeline_player.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/world/sound_emitter.hpp"
#include "game/presentation/sequencing/skeleton_container_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct Sequencing : testing::Test {
  TemporaryFolder folder;
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{{folder.path()}};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Scene& scene = stage.open("World");
  std::string played;
  Subscription passes;

  Sequencing() {
    // One hop lasts half a second and lifts Body from 0 to 1. The states a, b and c share it, so
    // passes come two a second and differ by name.
    folder.write("dance.json", R"({
      "states": [{"name": "Rest"}, {"name": "a", "clip": "hop"}, {"name": "b", "clip": "hop"}, {"name": "c", "clip": "hop"}],
      "clips": {"hop": {"length": 0.5, "tracks": [{"part": "Body", "keys": [{"time": 0}, {"time": 0.5, "value": [0, 1, 0]}]}]}}})");
    // Pack A is aaab twice over, B is a single b although its LoopCount is 0, and C, which names
    // no count, is a single c: aaabaaabbc, ten passes in 5 seconds.
    folder.write("dancer.json", R"({
      "components": {
        "Animator": {"controller": "dance.json"}, "AnimationQueue": {},
        "SkeletonWorldController": {"meshRenderer": "Body", "loopableSkeletonAnimPacks": [
          {"AnimationKey": "A", "LoopCount": 2, "LoopableSkeletonAnims": [{"AnimationName": "a", "LoopCount": 3}, {"AnimationName": "b"}]},
          {"AnimationKey": "B", "LoopCount": 0, "LoopableSkeletonAnims": [{"AnimationName": "b"}]},
          {"AnimationKey": "C", "LoopableSkeletonAnims": [{"AnimationName": "c"}]}]}},
      "children": {"Body": {}}})");
  }

  Object& make(const std::string& text) {
    std::string address = std::to_string(int(scene.roots().size())) + ".json";
    folder.write(address, text);
    return prefabs.make(address, scene);
  }
  /// Notes each pass.
  SkeletonWorldController& dancer(const std::string& fields) {
    Object& made = make(R"({"extends": "dancer.json", "components": {"SkeletonWorldController": {)" + fields + "}}}");
    played.clear();
    // Assigning here ends the listening to the dancer before, which may still be going round;
    // otherwise its passes would mix into played.
    passes = made.get<AnimationQueue>()->completed().add([&] { played += made.get<Animator>()->stateName(); }, -1);
    return *made.get<SkeletonWorldController>();
  }
};

TEST_F(Sequencing, PacksRepeatAreSkippedAndComeRoundAgain) {
  // In 7.4 seconds 14 passes fit. The plain dancer stops after ten, one that returns goes on with
  // aaab, and a LoopCount of -1 fills them all with c. With every key skipped the round has to end
  // by itself instead of looking for a pack for ever.
  for (auto [fields, wanted] : {
           std::pair{"", "aaabaaabbc"},
           {R"("returnsBackWhenFinished": true)", "aaabaaabbcaaab"},
           {R"("skipKeys": ["B"])", "aaabaaabc"},
           {R"("skipKeys": ["A", "B", "C"], "returnsBackWhenFinished": true)", ""},
           {R"("loopableSkeletonAnimPacks": [{"LoopCount": -1, "LoopableSkeletonAnims": [{"AnimationName": "c"}]}])",
            "cccccccccccccc"},
       }) {
    dancer(fields).StartAnimation();
    loop.run(7.4);
    EXPECT_EQ(played, wanted) << fields;
  }
}

TEST_F(Sequencing, APurchaseThatLoadsMovesRoundAndRoundUntilItIsHidden) {
  Object& made = make(R"({"components": {
    "Animator": {"controller": "dance.json"}, "AnimationQueue": {}, "PurchaseLoadingUI": {"spineUIController": "."},
    "SkeletonUIController": {"loopableSkeletonAnimPacks": [
      {"LoopableSkeletonAnims": [{"AnimationName": "a"}]}, {"LoopableSkeletonAnims": [{"AnimationName": "b"}]}]}},
    "children": {"Body": {}}})");
  passes = made.get<AnimationQueue>()->completed().add([&] { played += made.get<Animator>()->stateName(); }, -1);
  // Passes end at 0.5, 1 and 1.5 seconds. The fourth is under way when the object is hidden and is
  // not noted; shown again, it begins with a, not b.
  loop.run(1.8);
  EXPECT_EQ(played, "aba");
  made.setActive(false);
  loop.run(1);
  made.setActive(true);
  loop.run(0.7);
  EXPECT_EQ(played, "abaa") << "from the first again";
}

TEST_F(Sequencing, APackThatFollowsAnotherDoesNotFreeze) {
  SkeletonWorldController& one = dancer("");
  one.PlayAnimationPack("B");
  loop.run(1);
  EXPECT_EQ(one.MeshRenderer()->localPosition().y, 1) << "it keeps its last pose";
  one.StartFromAnimation("A", IgnoreSkipping::No);
  // The eight passes of A take 4 seconds, so the stop below comes 0.3 seconds after the last; it
  // adds no letter and puts Body back to 0.
  loop.run(4.3);
  EXPECT_EQ(played, "baaabaaab");
  one.StopAnimation();
  loop.run(1);
  EXPECT_EQ(played, "baaabaaab");
  EXPECT_EQ(one.MeshRenderer()->localPosition().y, 0);
}

TEST_F(Sequencing, AGroupAppearsOneByOneAndTellsOnceOfItsEnd) {
  Object& group = make(R"({
    "components": {"SkeletonControllerContainerManager": {"controllers": [{"controller": "1"}, {"controller": "2", "delay": 0.25}]}},
    "children": {"1": {"extends": "dancer.json"}, "2": {"extends": "dancer.json"}}})");
  std::string told;
  group.get<SkeletonControllerContainerManager>()
      ->TriggerAnimations({}, "A", {true, true, [&] { told += "finished "; }, [&] { told += "begun "; }})
      .forget();
  loop.run(0.2);
  EXPECT_TRUE(group.find("1/Body")->isOn());
  EXPECT_FALSE(group.find("2/Body")->isOn());
  loop.run(0.45);
  EXPECT_EQ(told, "begun ");
  loop.run(3);
  EXPECT_EQ(told, "begun finished ");
}

TEST_F(Sequencing, TracksWeighTheirClips) {
  folder.write("mixer.json", "{}");
  // The two clips of each track overlap from second 1 to 3. Halfway, at 2, both weigh one half:
  // the volume is (1 + 0.5) / 2 = 0.75 and the light strength (1 + 3) / 2 = 2.
  folder.write("show.json", R"({"length": 9, "tracks": [
    {"$type": "VolumeTrack", "clips": [{"length": 3}, {"start": 1, "length": 4, "volume": 0.5}]},
    {"$type": "MaterialTrack", "clips": [{"length": 3, "material": ["#FF0000"]}, {"start": 1, "length": 4, "material": ["#0000FF"]}]},
    {"$type": "DiscoTrack", "target": "Disco", "clips": [{"length": 3, "tint": "#FF0000", "textureOverride": 2},
                                      {"start": 1, "length": 4, "tint": "#0000FF", "lightStrength": 3}]}]})");
  Mixer mixer(loop.clock(), content);
  scene.setInjector([&](Component& made) {
    if (auto* emitter = dynamic_cast<SoundEmitter*>(&made)) emitter->Inject(mixer);
  });
  Object& floor = make(R"({
    "components": {"SoundEmitter": {}, "MeshView": {}, "TimelinePlayer": {"timeline": "show.json"}},
    "children": {"Disco": {"components": {"MeshView": {
      "tints": ["#00FF00"], "values": [0, 0, 7, 0], "valueNames": ["_WhiteStrength", "_Strength", "_MainTex"]}}}}})");
  MeshView &view = *floor.get<MeshView>(), &disco = *floor.find("Disco")->get<MeshView>();
  SoundSource& sound = floor.get<SoundEmitter>()->source();

  // At 1.9 the first clip still weighs 0.55 against 0.45. A material is not blended as a tint is:
  // the heavier clip's is taken whole, so the view is pure red.
  loop.run(1.9);
  EXPECT_EQ(view.tints().at(0).text(), "#FF0000");
  loop.run(0.1);
  EXPECT_NEAR(sound.volume(), 0.75, 0.02);
  EXPECT_NEAR(disco.tints().at(0).b, 0.5, 0.03);
  EXPECT_NEAR(disco.values().y, 2, 0.06);
  EXPECT_EQ(disco.values().z, 2);
  // At 4 just the second clip runs. It overrides no texture, so the disco's own 7 is back; at 6
  // both have ended and the tints are as they were before.
  loop.run(2);
  EXPECT_EQ(view.tints().at(0).text(), "#0000FF");
  EXPECT_EQ(disco.values().z, 7);
  loop.run(2);
  EXPECT_EQ(sound.volume(), 0);
  EXPECT_TRUE(view.tints().empty());
  EXPECT_EQ(disco.tints().at(0).text(), "#00FF00");
  // The mixer is a local and dies before the fixture's scene, so the floor, whose emitter was
  // given it, has to go first.
  floor.destroy();
  loop.frame();
}

TEST_F(Sequencing, ATimelinePlaysWhenEnabledAndTellsOnceOfEachEnd) {
  // The car covers 10 units in 2 seconds at an even pace, hence 2.5 after half a second. The
  // lights' clip ends together with the timeline, and they are still on at that end.
  folder.write("drive.json", R"({"length": 2, "tracks": [
    {"$type": "MotionTrack", "target": "Car", "smooth": false, "keys": [{"time": 0}, {"time": 2, "value": [10, 0, 0]}]},
    {"$type": "ActivationTrack", "target": "Car/Lights", "clips": [{"start": 1, "length": 1}]},
    {"$type": "AnimationTrack", "target": "Driver", "clips": [{"start": 0.2, "state": "b"}]}]})");
  Object& road = make(R"({"components": {"TimelinePlayer": {"timeline": "drive.json", "enabled": false}},
                          "children": {"Car": {"children": {"Lights": {}}}, "Driver": {"extends": "dancer.json"}}})");
  auto& player = *road.get<TimelinePlayer>();
  int stops = 0;
  Subscription listening = player.stopped().add([&](TimelinePlayer& stopped) {
    ++stops;
    // Switching the player off inside its own event makes the later setEnabled(true) a real
    // change, which plays from the start.
    stopped.setEnabled(false);
  });
  loop.run(1);
  EXPECT_FALSE(player.isPlaying());

  player.setEnabled(true);
  loop.run(0.5);
  EXPECT_NEAR(road.find("Car")->position().x, 2.5, 0.1);
  EXPECT_FALSE(road.find("Car/Lights")->isOn());
  EXPECT_EQ(road.find("Driver")->get<Animator>()->stateName(), "b");
  player.setTime(350);
  loop.frame();
  EXPECT_EQ(stops, 1);
  EXPECT_NEAR(road.find("Car")->position().x, 10, 0.001);
  EXPECT_TRUE(road.find("Car/Lights")->isOn());

  player.setEnabled(true);
  EXPECT_EQ(road.find("Car")->position().x, 0);
  // A target that is gone must not keep the timeline from its second end.
  road.find("Car")->destroy();
  loop.run(3);
  EXPECT_EQ(stops, 2);
}

}  // namespace
