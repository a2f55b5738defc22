#include "foundation/preview/previewer.hpp"

#include <gmock/gmock.h>

#include "engine/scene/stage.hpp"
#include "foundation/preview/previewable_base.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "kernel/waits.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

/// Each change takes a second.
struct Ghost final : PreviewableBase {
  std::string told;
  bool isBroken = false;

  Task<> Change(std::string what) {
    told += what;
    co_await seconds(1);
    if (std::exchange(isBroken, false)) throw std::runtime_error("no model");
    told += ". ";
  }
  Task<> ActivatePreview() override { return Change("on"); }
  Task<> DeactivatePreview() override { return Change("off"); }
  void Initialize() override {}
  void Exit() override {}
};

struct Numbered final : Component, IPreviewIdentityProvider {
  Task<std::string> GetIdentifier() override {
    co_await seconds(1);
    co_return "3";
  }
};

struct Previews : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  RecordingLogger logger;
  Owned<Previewer> previewer = makeOwned<Previewer>(logger);
  Stage stage{loop};
  Scene& scene = stage.open("World");

  Ghost& make(std::string_view fields = R"({"key": "table"})") {
    return *scene
                .assemble(nullptr, "Ghost",
                          [&](Object& object) {
                            object.add<Numbered>();
                            PreviewableBase& ghost = object.add<Ghost>();
                            JsonReading how;
                            how.reference = [&](auto& type, void* to, auto&) { type.reference->set(to, &object); };
                            EXPECT_EQ(fromJson(ghost, JsonNode::parse(fields), how), JsonProblems());
                            ghost.Inject(*previewer);
                          })
                .get<Ghost>();
  }
};

TEST_F(Previews, ChangesFollowOneAnotherAndRepeatsAreDropped) {
  Ghost &first = make(), &second = make();
  for (bool state : {false, true, true, false, true}) previewer->SetToState("table", state);
  previewer->ActivatePreview("nobody");
  EXPECT_EQ(first.told, "on");
  loop.run(4);
  EXPECT_EQ(first.told, "on. off. on. ");
  EXPECT_EQ(second.told, "");

  first.object().setActive(false);
  previewer->ActivatePreview("table");
  loop.run(2);
  EXPECT_EQ(first.told, "on. off. on. off. ") << "one who leaves is still switched off";
  EXPECT_EQ(second.told, "on. ");
}

TEST_F(Previews, GoOnAfterAFailureAndAfterAnObjectHasGone) {
  Ghost& ghost = make();
  ghost.isBroken = true;
  for (bool state : {true, false, true}) previewer->SetToState("table", state);
  loop.run(3);
  EXPECT_EQ(ghost.told, "onon. ");
  EXPECT_THAT(logger.lines, testing::HasSubstr("E: Error at PreviewableWrapper.TransitionLoop"));

  previewer->DeactivatePreview("table");
  ghost.object().destroy();
  loop.run(2);
  Ghost& next = make();
  previewer->ActivatePreview("table");
  EXPECT_EQ(next.told, "on");
}

TEST_F(Previews, AnIdentityGoesIntoTheKeyAndLastsOverASwitch) {
  Ghost& ghost = make(R"({"key": "table_{id}", "useIdentityProvider": true, "provider": "."})");
  ghost.object().setActive(false);
  loop.run(2);
  previewer->ActivatePreview("table_3");
  EXPECT_EQ(ghost.told, "") << "it left before it knew its name";
  for (bool isOn : {true, false, true}) {
    ghost.object().setActive(isOn);
    loop.run(2);
  }
  previewer->ActivatePreview("table_3");
  EXPECT_EQ(ghost.told, "on");
}

}  // namespace
