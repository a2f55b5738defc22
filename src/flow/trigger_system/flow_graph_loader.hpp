#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "flow/trigger_system/flow_graph_data.hpp"
#include "foundation/forward.hpp"
#include "kernel/completion.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline flow {

/// Loads graphs by their addresses and keeps them. Requests are served one at a time and in their order, so that graphs
/// start in the order of their signals.
class FlowGraphLoader final : public Lifetime, public IDisposable {
 public:
  using Loaded = std::shared_ptr<const FlowGraphData>;

  /// In a container without assets every load fails.
  INJECTED(FlowGraphLoader, (IZephLogger & logger, IAssetProvider* assets, CrashReporter* crashes))
      : logger_(logger), assets_(assets), crashes_(crashes) {}

  /// nullptr when there is no such graph, or its load has failed or was given up; only the first is remembered. Ends
  /// cancelled when the token is before the load begins, and with the loader.
  Task<Loaded> GetFlowGraph(std::string identifier, CancelToken token);
  void Dispose() override { disposal_.cancel(); }

 private:
  Task<> Serve(std::string identifier, Completion<Loaded> request, std::optional<Completion<Loaded>> before,
               CancelToken token);
  Task<Loaded> Load(std::string identifier, CancelToken token);

  IZephLogger& logger_;
  IAssetProvider* assets_;
  CrashReporter* crashes_;
  CancelSource disposal_;
  std::map<std::string, Loaded> cache_;
  std::map<std::string, Completion<Loaded>> underWay_;
  std::optional<Completion<Loaded>> latest_;
};

}  // namespace ladle::zeph::inline flow
