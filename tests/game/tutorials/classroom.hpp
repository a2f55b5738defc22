/*
 * Sets up a small world in which tests run tutorials that they write themselves as JSON. The
 * constructor puts a canvas and a bundle list into a temporary folder; Write() and List() add
 * tutorials to the economy and to the saved state; Open() then fills the containers from the
 * assets to the scene and starts the world. Whatever the start shall find, triggers included, must
 * be there before Open().
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/input/input.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/world_touches.hpp"
#include "foundation/assets/trackable_asset_provider.hpp"
#include "game/data/session_info.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "game/tutorials/tutorial_installers.hpp"
#include "game/world_core/taps/world_click_manager.hpp"
#include "kernel/class.hpp"
#include "support/loose_assets.hpp"
#include "support/temporary_folder.hpp"
#include "support/test_world.hpp"

namespace ladle::world {

/// A world without a room, but with a screen and all that runs tutorials. Tests write theirs, and call Open().
struct Classroom : testing::Test, TestWorld {
  Classroom() {
    room->files.write("lessons/Canvas.json", R"({"extends": "screens/tutorial/canvas.json", "children": {
      "SignIn": null,
      "Dialogue": {"children": {"FreeRoom": {"components": {"CameraCenterProvider": null}}}}}})");
    economy.tutorials.canvasAddress = "Canvas";
    // Lets the files in lessons/ be addressed by their bare names: lessons/Canvas.json is
    // "Canvas", and a tutorial's id is its address.
    room->files.write("bundles.json", R"({"groups": {"All": {"lessons": {"lessons/": ""}}}})");
    room->stage.setScreen({1080, 1920});
    room->session.BuildType = BuildType::Development;
    triggers.name = "Triggers";
  }

  /// One that the world has, with or without a file.
  void List(const std::string& id) {
    economy.tutorials.tutorialAddresses.push_back(id);
    state.persistentTutorialData.Add().address = id;
  }
  // fields goes in right before "graph", so it must end with a comma unless it is empty.
  // Write("T", "") gives {"identifier": "T", "graph": {"steps": []}}.
  void Write(const std::string& id, const std::string& steps, const std::string& fields = "") {
    List(id);
    room->files.write("lessons/" + id + ".json",
                      R"({"identifier": ")" + id + "\", " + fields + R"("graph": {"steps": [)" + steps + "]}}");
  }

  void Open() {
    room->assets.bindInstance(room->content);
    room->assets.bindInstance(room->prefabs);
    room->assets.bindInstance(room->stage);
    installLooseAssets(room->assets);
    room->assets.start();
    // Binds the shared pointer itself. The member room goes before the containers of the base
    // class do, and this keeps the Room alive for them.
    universe.bindValue("Room", room);
    universe.bindInstance(room->session);
    universe.bindInstance(room->assets.get<zeph::IAssetProvider>());
    universe.bind<zeph::TrackableAssetProvider>().as<zeph::ITrackableAssetProvider>().anew();
    container.bindInstance<IWorldClickableFilterer>(room->taps);

    auto& gates = scene.add("Gates").add<TutorialInstaller>();
    gates.triggerDataList = {triggers};
    gates.Inject(economy, state);
    gates.Install(container);
    auto& runtime = scene.add("Runtime").adopt(makeNamed<Owned<Component>>("TutorialRuntimeInstaller"));
    container.install(dynamic_cast<SceneInstaller&>(runtime));
    // Set after both installers were added, so that it injects what the scene gets from here on,
    // and not the installers that fill the container.
    scene.setInjector([this](Component& component) { container.inject(component); });
    Start();
  }

  TutorialStarter& Starter() { return Get<TutorialStarter>(); }
  // The id must have been listed, as the entry is used without a look at whether it was found.
  bool IsComplete(const std::string& id) { return state.persistentTutorialData.Find(id)->complete; }
  // Takes two frames, one for the press and one for the release, so that the game sees both.
  void Tap(glm::vec2 pixel) {
    room->input.press(0, pixel);
    loop.frame();
    room->input.release(0, pixel);
    loop.frame();
  }
  bool IsBlocked(glm::vec2 pixel) { return !room->interface.hits(pixel).empty(); }
  int Count(std::string_view text) const {
    return int(std::ranges::count_if(logged, [&](auto& line) { return line.find(text) != line.npos; }));
  }

  /// Outlives the containers, which hold it.
  struct Room {
    explicit Room(Loop& loop) : stage(loop, &content), input(loop) {}
    std::vector<std::filesystem::path> Folders() const {
      auto folders = assetFolders();
      folders.insert(folders.begin(), files.path());
      return folders;
    }
    // The order of these members counts. Folders() needs the temporary folder when content is
    // built, and those further down refer to those above them. The container goes first at the
    // end.
    TemporaryFolder files;
    Content content{Folders()};
    Prefabs prefabs{content};
    Stage stage;
    Input input;
    Interface interface{stage, input};
    WorldTouches touches{stage, input, interface};
    WorldClickManager taps{touches};
    SessionInfo session;
    Container assets;
  };
  std::shared_ptr<Room> room = std::make_shared<Room>(loop);
  Scene& scene = room->stage.open("World");
  TutorialTriggerData triggers;
};

}  // namespace ladle::world
