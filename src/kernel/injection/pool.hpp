#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <stdexcept>
#include <vector>

#include "kernel/injection/container.hpp"

namespace ladle {

struct PoolSettings {
  enum class Growth { OneAtATime, Double, None };
  std::size_t initialSize = 0;
  std::size_t maxIdle = -1;  // what comes back beyond that is let go
  Growth growth = Growth::OneAtATime;
};

/// Keeps objects that are dear to make, and lends them out. They live as long as the pool, or until it shrinks.
///
/// An item may have the hooks OnSpawned(Args...) and OnDespawned().
///
///   container.bind<Pool<Noodle, Colour>>().given(PoolSettings{.initialSize = 4});
template <class T, class... Args>
class Pool {
 public:
  using Maker = std::function<std::shared_ptr<T>()>;

  /// Its items are made by the container.
  INJECTED(Pool, (Container & container, PoolSettings settings))
      : Pool([&container] { return container.make<T>(); }, settings) {}
  /// For items that come from elsewhere, such as a scene: the pointers say how to let go of them.
  Pool(Maker make, PoolSettings settings) : make_(std::move(make)), settings_(settings) {
    resize(settings_.initialSize);
  }
  Pool(const Pool&) = delete;
  Pool& operator=(const Pool&) = delete;

  /// Throws std::length_error when all are lent and the pool may not grow.
  T& spawn(Args... args) {
    if (idle_.empty()) grow();
    T& item = *idle_.back();
    idle_.pop_back();
    if constexpr (requires { item.OnSpawned(std::move(args)...); })
      item.OnSpawned(std::move(args)...);
    else
      static_assert(sizeof...(Args) == 0, "The items lack OnSpawned() with these parameters");
    return item;
  }

  void despawn(T& item) {
    if (std::find(idle_.begin(), idle_.end(), &item) != idle_.end())
      throw std::logic_error("an item came back to its pool twice");
    if constexpr (requires { item.OnDespawned(); }) item.OnDespawned();
    idle_.push_back(&item);
    if (idle_.size() > settings_.maxIdle) resize(settings_.maxIdle);
  }

  /// Makes items or lets go of idle ones, until so many are idle.
  void resize(std::size_t idle) {
    while (idle_.size() < idle) {
      items_.push_back(make_());
      idle_.push_back(items_.back().get());
    }
    while (idle_.size() > idle) {
      auto isIt = [item = idle_.back()](const std::shared_ptr<T>& other) { return other.get() == item; };
      idle_.pop_back();
      items_.erase(std::find_if(items_.begin(), items_.end(), isIt));
    }
  }

  std::size_t size() const { return items_.size(); }
  std::size_t active() const { return items_.size() - idle_.size(); }

 private:
  void grow() {
    if (settings_.growth == PoolSettings::Growth::None) throw std::length_error("the pool is used up");
    resize(settings_.growth == PoolSettings::Growth::Double ? std::max<std::size_t>(items_.size(), 1) : 1);
  }

  Maker make_;
  PoolSettings settings_;
  std::vector<std::shared_ptr<T>> items_;
  std::vector<T*> idle_;
};

}  // namespace ladle
