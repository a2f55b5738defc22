/*
 * Brings graphs from the assets, one load after another, and caches them by identifier.
 * GetFlowGraph joins a request for the same identifier that is under way, or chains a new one
 * behind latest_ through Serve, which answers from the cache or calls Load. Callers who join
 * depend on the token of the first.
 */
#include "flow/trigger_system/flow_graph_loader.hpp"

#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::zeph::inline flow {

FIELDS(FlowGraphData, identifier, flowGraph, queueIdentifier)

void FlowGraphData::afterRead() {
  if (identifier.empty()) identifier = flowGraph.Name();
}

Task<FlowGraphLoader::Loaded> FlowGraphLoader::GetFlowGraph(std::string identifier, CancelToken token) {
  disposal_.token().throwIfCancelled();
  auto [place, isNew] = underWay_.try_emplace(identifier);
  Completion<Loaded> request = place->second;
  if (isNew) Serve(identifier, request, std::exchange(latest_, request), token).forget();
  if (auto loaded = co_await request.endedBy(disposal_.token()).quietly()) co_return *loaded;
  disposal_.token().throwIfCancelled();
  token.throwIfCancelled();
  co_return nullptr;  // whoever asked first has given up
}

Task<> FlowGraphLoader::Serve(std::string identifier, Completion<Loaded> request,
                              std::optional<Completion<Loaded>> before, CancelToken token) {
  // Even a cached graph waits here, or it would overtake an earlier one that is still loading. How
  // the earlier request ended does not matter.
  if (before) co_await before->quietly();
  CancelSource either{token, disposal_.token()};
  std::optional<Loaded> loaded;
  if (!either.isCancelled()) {
    auto cached = cache_.find(identifier);
    loaded = cached != cache_.end() ? cached->second : co_await Load(identifier, either.token());
  }
  // Erased before the waiters wake, so that one who asks again begins a new request instead of
  // joining this finished one.
  underWay_.erase(identifier);
  if (loaded)
    request.set(*loaded);
  else
    request.cancel();
}

Task<FlowGraphLoader::Loaded> FlowGraphLoader::Load(std::string identifier, CancelToken token) {
  Loaded data;
  bool hasFailed = true;
  try {
    if (!assets_) throw std::logic_error("there are no assets here");
    auto loading = assets_->LoadAsync<FlowGraphData>(identifier);
    data = co_await loading->GetAwaiter(token);
    hasFailed = token.isCancelled() || !loading->Success();
    assets_->ReleaseAsset(identifier);  // the cache holds it
  } catch (const std::exception&) {
    // told below
  }
  if (hasFailed) {
    logger_.I("Removed Graph Load Try");
    co_return nullptr;
  }
  if (!data) {
    const std::string text =
        "FlowGraphLoader.GetFlowGraph: flowGraph for '" + identifier + "' is null after LoadAsync.";
    logger_.W(text);
    if (crashes_) crashes_->log(text);
  }
  // A null result is cached too, so the next request gets it without another load; the failures
  // above are not.
  co_return cache_[identifier] = data;
}

}  // namespace ladle::zeph::inline flow
