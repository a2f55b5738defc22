/*
 * Measures a signal passing 50 triggers and the running of a small graph. Both benchmarks build a
 * Flow, which fills the trigger data, binds it together with a mute logger and an empty store,
 * installs the task and flow installers and starts the container. After that the first only fires
 * signals, and the second only makes and executes runners; neither runs a frame of the loop in its
 * timed part.
 */
#include <benchmark/benchmark.h>

#include "engine/device/preferences.hpp"
#include "flow/graphs/graph_runner.hpp"
#include "flow/interfaces/flow_graph_trigger_filter.hpp"
#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "flow/trigger_system/flow_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/tasks/task_installer.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"

using namespace ladle;
using namespace ladle::zeph;

namespace {

/// Neither logs nor keeps anything.
struct Nowhere final : IZephLogger, IPersistentDataStoreController {
  void D(std::string_view, LogArguments) override {}
  void I(std::string_view, LogArguments, std::exception_ptr) override {}
  void W(std::string_view, LogArguments, std::exception_ptr) override {}
  // Errors are thrown and not dropped, so a flow that logs one cannot pass for a fast one.
  void E(std::string_view text, LogArguments, std::exception_ptr) override {
    throw std::runtime_error(std::string(text));
  }
  void EnableConsoleLogs(bool) override {}
  bool IsConsoleLoggingEnabled() const override { return false; }
  std::string ReadLogs() override { return {}; }
  std::string GetLastLog() override { return {}; }
  std::map<std::string, std::string> GetLastLogs(int) override { return {}; }
  void SendLogs() override {}

  Value GetValue(PersistentScope, const std::string&) const override { return {}; }
  void SetValue(PersistentScope, const std::string&, const Value&) override {}
  bool HasValue(PersistentScope, const std::string&) const override { return false; }
  void RemoveValue(PersistentScope, const std::string&) override {}
};

/// With 50 triggers, each on a level of its own.
struct Flow {
  Flow() {
    // Levels 100 to 149. The signal fired below carries 1 and 2, so none of the triggers matches
    // and no graph is started.
    for (int level = 100; level < 150; ++level) {
      FlowGraphTrigger& trigger = triggers.graphTriggers.emplace_back();
      trigger.eventType = "LevelUpEvent";
      EventProperty& property = trigger.properties.emplace_back();
      property.propertyName = "CurrentLevel";
      property.checkProperty = true;
      property.targetValue = toText(level);
    }
    container.bindInstance(nowhere).as<IZephLogger, IPersistentDataStoreController>();
    container.bindInstance(preferences);
    container.bindInstance(triggers);
    container.signals().declare<world::LevelUpEvent>();
    container.install<ZephTaskInstaller>();
    container.install(installer);
    container.start();
  }
  // Members are destroyed in reverse order: the container goes first, then what is bound in it,
  // and the loop last. Keep the container at the end and the loop at the start.
  Loop loop{std::make_unique<VirtualClock>()};
  Nowhere nowhere;
  Preferences preferences;
  FlowGraphTriggerData triggers;
  ZephFlowInstaller installer;
  Container container;
};

void fire100000SignalsPast50Triggers(benchmark::State& state) {
  Flow flow;
  for (auto _ : state)
    for (int i = 0; i < 100'000; ++i) flow.container.signals().fire(world::LevelUpEvent{1, 2});
}
BENCHMARK(fire100000SignalsPast50Triggers)->Unit(benchmark::kMillisecond);

void runAShortGraph10000Times(benchmark::State& state) {
  Flow flow;
  const FlowGraphAsset graph(JsonNode::parse(R"({"steps": [
    {"node": "BlackboardWriteNode", "key": "level", "Input": 2},
    {"node": "IfNode", "True": [{"node": "FillerNode"}],
     "condition": {"node": "CompareNode", "value1": {"node": "BlackboardReadNode", "key": "level"}, "value2": 1}}]})"));
  for (auto _ : state) {
    // No frame runs in between, so each run has to finish within Execute; one that waits marks the
    // benchmark as failed.
    for (int i = 0; i < 10'000; ++i)
      if (!flow.container.make<GraphRunner>(graph, nullptr)->Execute({}).isDone()) state.SkipWithError("it waits");
  }
}
BENCHMARK(runAShortGraph10000Times)->Unit(benchmark::kMillisecond);

}  // namespace
