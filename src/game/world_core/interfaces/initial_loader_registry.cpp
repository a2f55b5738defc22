#include "game/world_core/interfaces/initial_loader_registry.hpp"

#include "kernel/completion.hpp"

namespace ladle::universe {

template <class Loader>
InitialLoaderRegistry::Entry<Loader>::Entry(Loader& loader)
    : loader(&loader), lifetime(dynamic_cast<Lifetime*>(&loader)), hasLifetime(dynamic_cast<Lifetime*>(&loader)) {}

void InitialLoaderRegistry::Add(IWorldInitialLoader& loader) {
  loaders.emplace_back(loader);
}
void InitialLoaderRegistry::Add(IWorldAsyncInitialLoader& loader) {
  asyncLoaders.emplace_back(loader);
}

Task<bool> InitialLoaderRegistry::Run(CancelToken token, OnFailure onFailure) {
  Task<> passes = RunAsyncLoaders(token, onFailure);
  if (!RunLoaders(onFailure)) co_return false;
  co_await std::move(passes).endedBy(token);
  co_return true;
}

bool InitialLoaderRegistry::RunLoaders(const OnFailure& onFailure) {
  while (!loaders.empty()) {
    auto pass = std::exchange(loaders, {});
    for (auto entry = pass.rbegin(); entry != pass.rend(); ++entry) {
      if (!entry->IsHere()) continue;
      try {
        entry->loader->Load();
      } catch (const std::exception&) {
        onFailure(entry->loader->LoaderName(), std::current_exception());
        return false;
      }
    }
  }
  return true;
}

Task<> InitialLoaderRegistry::RunAsyncLoaders(CancelToken token, OnFailure onFailure) {
  while (!asyncLoaders.empty() && !token.isCancelled()) {
    std::vector<Task<>> pass;
    for (auto& entry : std::exchange(asyncLoaders, {}))
      if (entry.IsHere()) pass.push_back(RunAsyncLoader(*entry.loader, token, onFailure));
    co_await whenAll(*this, std::move(pass));
  }
}

Task<> InitialLoaderRegistry::RunAsyncLoader(IWorldAsyncInitialLoader& loader, CancelToken token, OnFailure onFailure) {
  const std::string name = loader.LoaderName();
  try {
    co_await loader.Load(token);
  } catch (const OperationCancelled&) {
  } catch (...) {
    if (!token.isCancelled()) onFailure(name, std::current_exception());
  }
}

}  // namespace ladle::universe
