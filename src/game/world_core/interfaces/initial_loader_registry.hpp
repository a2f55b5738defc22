#pragma once
#include <exception>
#include <stdexcept>
#include <string>
#include <vector>

#include "kernel/task.hpp"

namespace ladle::universe {

/// Has work to do once its world's scene stands, before the player sees it. One that throws fails the world's load.
class IWorldInitialLoader {
 public:
  virtual ~IWorldInitialLoader() = default;
  /// For the report of its failure.
  virtual std::string LoaderName() const = 0;
  virtual void Load() = 0;
};

/// The same for work that takes time; the world waits for it, but not for ever.
class IWorldAsyncInitialLoader {
 public:
  virtual ~IWorldAsyncInitialLoader() = default;
  virtual std::string LoaderName() const = 0;
  virtual Task<> Load(CancelToken token) = 0;
};

/// One of them has thrown, or does not end.
struct InitialLoaderFailure : std::runtime_error {
  InitialLoaderFailure(std::string loaderName, std::exception_ptr cause);
  std::string loaderName;
  std::exception_ptr cause;
};

/// Each world has one, where its parts enter themselves in their constructors or in Inject:
///
///   void CookManager::Inject(InitialLoaderRegistry& loaders) { loaders.Add(*this); }
///
/// When the world's container has started and its components have had their first hooks, the asynchronous loaders are
/// started, first to last; then the others run, last to first; then the asynchronous ones are awaited.
class InitialLoaderRegistry final : public Lifetime {
 public:
  /// A loader with a Lifetime may end before its turn; any other must be there until it has had it.
  void Add(IWorldInitialLoader& loader);
  void Add(IWorldAsyncInitialLoader& loader);

  /// For whoever loads the world. Throws an InitialLoaderFailure. Loaders that are added meanwhile run in a further
  /// pass; asynchronous ones only if a pass of their kind is still under way.
  Task<> Run(CancelToken token);

 private:
  template <class Loader>
  struct Entry {
    explicit Entry(Loader& loader);
    bool IsHere() const { return !hasLifetime || lifetime; }
    Loader* loader;
    Ref<Lifetime> lifetime;
    bool hasLifetime;
  };
  void RunLoaders();
  Task<> RunAsyncLoaders(CancelToken token);
  Task<> RunAsyncLoader(IWorldAsyncInitialLoader& loader, CancelToken token);

  std::vector<Entry<IWorldInitialLoader>> loaders;
  std::vector<Entry<IWorldAsyncInitialLoader>> asyncLoaders;
};

}  // namespace ladle::universe
