#pragma once
#include <functional>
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

/// The same for work that takes time; the world waits for it. One that throws is reported, and the world opens.
class IWorldAsyncInitialLoader {
 public:
  virtual ~IWorldAsyncInitialLoader() = default;
  virtual std::string LoaderName() const = 0;
  virtual Task<> Load(CancelToken token) = 0;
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

  using OnFailure = std::function<void(const std::string& loaderName, std::exception_ptr failure)>;
  /// For whoever loads the world. False when a synchronous loader has failed. Loaders that are added meanwhile run in a
  /// further pass; asynchronous ones only if a pass of their kind is still under way.
  Task<bool> Run(CancelToken token, OnFailure onFailure);

 private:
  template <class Loader>
  struct Entry {
    explicit Entry(Loader& loader);
    bool IsHere() const { return !hasLifetime || lifetime; }
    Loader* loader;
    Ref<Lifetime> lifetime;
    bool hasLifetime;
  };
  bool RunLoaders(const OnFailure& onFailure);
  Task<> RunAsyncLoaders(CancelToken token, OnFailure onFailure);
  Task<> RunAsyncLoader(IWorldAsyncInitialLoader& loader, CancelToken token, OnFailure onFailure);

  std::vector<Entry<IWorldInitialLoader>> loaders;
  std::vector<Entry<IWorldAsyncInitialLoader>> asyncLoaders;
};

}  // namespace ladle::universe
