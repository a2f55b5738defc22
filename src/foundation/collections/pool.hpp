#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <utility>
#include <vector>

namespace ladle::zeph::inline pooling {

/// What every pooled class implements.
class IPoolable {
 public:
  virtual ~IPoolable() = default;
  /// Given back to the pool, and taken from it.
  virtual void OnDespawn() = 0;
  virtual void OnSpawn() = 0;
};

template <class T>
class IPool {
 public:
  virtual ~IPool() = default;
  /// The one given back last, or a new one.
  virtual T& GetInstance() = 0;
  /// Whether it was in use. Otherwise nothing happens.
  virtual bool ReturnInstance(T& instance) = 0;
  /// Destroys all instances, also those in use.
  virtual void Clean() = 0;
};

/// Keeps instances that are costly to make and hands them out again. Any thread may use it. Callbacks run under its
/// lock, on the thread that calls; only that thread may use the pool from inside them.
///
/// A Holder is how instances are kept: owned, or as a Ref when a scene owns them. Those that the scene has destroyed
/// are forgotten.
template <class T, class Holder = std::unique_ptr<T>>
class Pool final : public IPool<T> {
 public:
  using ObjectGenerator = std::function<Holder()>;
  using ObjectDestructor = std::function<void(T&)>;
  using ObjectEnabler = std::function<void(T&)>;
  using ObjectDisabler = std::function<void(T&)>;

  Pool(int initialSize, ObjectGenerator generator, ObjectDestructor destructor, ObjectEnabler enabler,
       ObjectDisabler disabler)
      : generator_(std::move(generator)),
        destructor_(std::move(destructor)),
        enabler_(std::move(enabler)),
        disabler_(std::move(disabler)) {
    for (int i = 0; i < initialSize; ++i) AddNewInstanceToPool();
  }
  ~Pool() override { Clean(); }

  T& GetInstance() override {
    std::lock_guard lock(sync_);
    while (!instancesAvailable_.empty() && !instancesAvailable_.back()) instancesAvailable_.pop_back();
    if (instancesAvailable_.empty()) AddNewInstanceToPool();
    Holder holder = std::move(instancesAvailable_.back());
    instancesAvailable_.pop_back();
    T& instance = *holder;
    instancesInUse_.insert_or_assign(&instance, std::move(holder));
    instance.OnSpawn();
    enabler_(instance);
    return instance;
  }

  bool ReturnInstance(T& instance) override {
    std::lock_guard lock(sync_);
    auto found = instancesInUse_.extract(&instance);
    if (found.empty() || !found.mapped()) return false;
    instance.OnDespawn();
    disabler_(instance);
    instancesAvailable_.push_back(std::move(found.mapped()));
    return true;
  }

  void Clean() override {
    std::lock_guard lock(sync_);
    // What the destructors call finds the pool empty already.
    auto available = std::exchange(instancesAvailable_, {});
    auto inUse = std::exchange(instancesInUse_, {});
    instanceCount_ = 0;
    for (; !available.empty(); available.pop_back()) destroy(available.back());
    for (auto& [instance, holder] : inUse) destroy(holder);
  }

  /// How many were made since the last Clean().
  int InstanceCount() const {
    std::lock_guard lock(sync_);
    return instanceCount_;
  }

 private:
  void AddNewInstanceToPool() {
    Holder holder = generator_();
    disabler_(*holder);
    instancesAvailable_.push_back(std::move(holder));
    ++instanceCount_;
  }
  void destroy(const Holder& holder) {
    if (holder) destructor_(*holder);
  }

  ObjectGenerator generator_;
  ObjectDestructor destructor_;
  ObjectEnabler enabler_;
  ObjectDisabler disabler_;
  mutable std::recursive_mutex sync_;
  std::vector<Holder> instancesAvailable_;
  std::unordered_map<T*, Holder> instancesInUse_;
  int instanceCount_ = 0;
};

}  // namespace ladle::zeph::inline pooling
