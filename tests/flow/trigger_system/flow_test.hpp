/*
 * Gives the flow tests a project container with content, stage, logger and preferences, and worlds
 * whose containers are children of it. A test writes its files, then runs a graph from JSON text;
 * the first runner opens a world if there is none. Output is caught from the console and taken
 * with Printed(), while the logger's lines and the kept variables stay in the fixture when a world
 * is replaced.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/bundles/addressable_assets.hpp"
#include "engine/device/preferences.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "flow/graphs/graph_runner.hpp"
#include "flow/interfaces/flow_graph_trigger_filter.hpp"
#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "flow/trigger_system/flow_installer.hpp"
#include "foundation/assets/addressables_installer.hpp"
#include "foundation/tasks/task_installer.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "support/finish.hpp"
#include "support/recording_logger.hpp"
#include "support/temporary_folder.hpp"

namespace ladle::zeph {

struct BellRang {
  std::string _guestName;
  int times = 0;
  DESCRIBED(BellRang);
};

// Keeps variables in memory under scope and name together, so one name can hold a different value
// in each scope.
struct KeptVariables final : IPersistentDataStoreController {
  // Throws std::out_of_range for a variable that was not set, so HasValue has to be asked first.
  Value GetValue(PersistentScope scope, const std::string& name) const override { return all.at({scope, name}); }
  void SetValue(PersistentScope scope, const std::string& name, const Value& value) override {
    all[{scope, name}] = value;
  }
  bool HasValue(PersistentScope scope, const std::string& name) const override { return all.contains({scope, name}); }
  void RemoveValue(PersistentScope scope, const std::string& name) override { all.erase({scope, name}); }
  std::map<std::pair<PersistentScope, std::string>, Value> all;
};

/// A little content, and worlds that run its graphs. In the JSON of these tests ' stands for ".
struct FlowTest : testing::Test {
  struct World {
    explicit World(FlowTest& test) : container(&test.project) {
      container.bindInstance(test.triggers);
      container.install(installer);
      container.start();
    }
    // Declared before the container, so it is built first and destroyed after it.
    ZephFlowInstaller installer;
    Container container;
  };

  FlowTest() {
    // The echo is a setting of the whole process, so the destructor turns it on again.
    console::setEcho(console::Echo::Off);
    Write("bundles.json", "{'groups': {'World': {'all': {'graphs/': ''}}}}");
    project.bindInstance<IZephLogger>(log);
    project.bindInstance<IPersistentDataStoreController>(kept);
    project.bindInstance(preferences);
    project.bindInstance(content);
    project.bindInstance(stage);
    project.bind<AddressableAssets>().from(
        [this](Container&) { return makeOwned<AddressableAssets>(content, makers, prefabs, stage); });
    project.install<ZephAddressablesInstaller>();
    project.install<ZephTaskInstaller>();
    project.signals().declare<BellRang>(Audience::Optional);
  }
  ~FlowTest() override {
    // The world ends while the echo is still off.
    world = nullptr;
    console::setEcho(console::Echo::All);
  }

  static std::string Quoted(std::string text) { return replaceAll(std::move(text), "'", "\""); }
  void Write(const std::string& file, const std::string& text) { folder.write(file, Quoted(text)); }
  /// Ends the world before, if there is one. Content must have been written by the first time.
  void Open() {
    // The old world goes before the new one is made, so there are never two at once.
    world = nullptr;
    project.start();
    world = std::make_unique<World>(*this);
  }
  static FlowGraphAsset Graph(const std::string& text) {
    // The file name given here is what errors point to, as in "g.json:2", and the graph is called
    // "g" after it.
    return FlowGraphAsset(JsonNode::parse(Quoted(text), "g.json"));
  }
  Owned<GraphRunner> Runner(const FlowGraphAsset& graph) {
    // Opening starts the project, so files and extra bindings belong before the first runner.
    if (!world) Open();
    return world->container.make<GraphRunner>(graph, nullptr);
  }
  // The temporary runner lasts until the end of the full expression and so outlives the run that
  // is waited for.
  FlowNodeResult Run(const std::string& graph) { return finish(Runner(Graph(graph))->Execute({})); }
  /// What has been printed since the last time.
  std::string Printed(double afterSeconds = 0) {
    if (afterSeconds > 0) loop.run(afterSeconds);
    return std::exchange(printed, "");
  }

  TemporaryFolder folder;
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Content content{{folder.path()}};
  Prefabs prefabs{content};
  AssetMakers makers{content};
  Preferences preferences;
  RecordingLogger log;
  KeptVariables kept;
  FlowGraphTriggerData triggers;
  std::string printed, errors;
  // Info lines are joined without line ends, so two steps that print "a" and "c" give "ac". Errors
  // get a line each, and lower severities other than Info are dropped.
  Subscription listening = console::listen([this](console::Severity severity, std::string_view line) {
    if (severity == console::Severity::Info) printed += line;
    if (severity >= console::Severity::Error) (errors += line) += '\n';
  });
  Container project;
  // Declared last, so that it is destroyed before the project container it depends on.
  std::unique_ptr<World> world;
};

/// A step that prints its own guid.
inline std::string Say(const std::string& word) {
  // The comma at the end lets steps be joined by plain concatenation. The guid makes the step a
  // target for jumps and checkpoints.
  return "{'node': 'PrintNode', 'guid': '" + word + "', 'message': '" + word + "'},";
}
inline const std::string waitASecond = "{'node': 'WaitNode', 'guid': 'wait', 'seconds': 1},";

}  // namespace ladle::zeph
