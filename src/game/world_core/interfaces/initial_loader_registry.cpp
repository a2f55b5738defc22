/*
 * Runs a world's loaders in passes. A pass takes the whole list and leaves an empty one, to which
 * running loaders may add more for the next pass. A loader's error leaves Run as an
 * InitialLoaderFailure that bears its name.
 */
#include "game/world_core/interfaces/initial_loader_registry.hpp"

#include "kernel/completion.hpp"
#include "kernel/console.hpp"

namespace ladle::universe {

constexpr double longestLoad = 60;  // seconds; all that they need is on the device by then

InitialLoaderFailure::InitialLoaderFailure(std::string loader, std::exception_ptr why)
    : runtime_error(loader + ": " + console::describe(why)), loaderName(std::move(loader)), cause(std::move(why)) {}

// A Ref whose loader has ended looks like one that never had a Lifetime, so hasLifetime remembers
// the difference.
template <class Loader>
InitialLoaderRegistry::Entry<Loader>::Entry(Loader& loader)
    : loader(&loader), lifetime(dynamic_cast<Lifetime*>(&loader)), hasLifetime(dynamic_cast<Lifetime*>(&loader)) {}

void InitialLoaderRegistry::Add(IWorldInitialLoader& loader) {
  loaders.emplace_back(loader);
}
void InitialLoaderRegistry::Add(IWorldAsyncInitialLoader& loader) {
  asyncLoaders.emplace_back(loader);
}

Task<> InitialLoaderRegistry::Run(CancelToken token) {
  Task<> passes = RunAsyncLoaders(token);
  RunLoaders();
  co_await std::move(passes).endedBy(token);
}

void InitialLoaderRegistry::RunLoaders() {
  while (!loaders.empty()) {
    // Adding to a list that is being walked would invalidate its iterators. If A and B are entered
    // and B adds C, the order is B, A, C.
    auto pass = std::exchange(loaders, {});
    for (auto entry = pass.rbegin(); entry != pass.rend(); ++entry) {
      // Asked only now, since an earlier loader of this pass may have ended this one.
      if (!entry->IsHere()) continue;
      try {
        entry->loader->Load();
      } catch (const std::exception&) {
        throw InitialLoaderFailure(entry->loader->LoaderName(), std::current_exception());
      }
    }
  }
}

Task<> InitialLoaderRegistry::RunAsyncLoaders(CancelToken token) {
  while (!asyncLoaders.empty() && !token.isCancelled()) {
    std::vector<Task<>> pass;
    for (auto& entry : std::exchange(asyncLoaders, {}))
      if (entry.IsHere()) pass.push_back(RunAsyncLoader(*entry.loader, token));
    co_await whenAll(*this, std::move(pass));
  }
}

Task<> InitialLoaderRegistry::RunAsyncLoader(IWorldAsyncInitialLoader& loader, CancelToken token) {
  // Taken before the wait, as the loader may be gone when its failure is reported.
  const std::string name = loader.LoaderName();
  CancelSource patience{token};
  patience.cancelAfter(longestLoad, TimeKind::Real);
  try {
    // The loader gets the outer token, which stays uncancelled when patience runs out.
    co_await loader.Load(token).endedBy(patience.token());
  } catch (const OperationCancelled&) {
    // Only patience that ran out by itself is a failure; a cancelled load, or a loader that
    // cancels itself, ends quietly.
    if (token.isCancelled() || !patience.isCancelled()) co_return;
    throw InitialLoaderFailure(name, std::make_exception_ptr(std::runtime_error("It does not end")));
  } catch (...) {
    throw InitialLoaderFailure(name, std::current_exception());
  }
}

}  // namespace ladle::universe
