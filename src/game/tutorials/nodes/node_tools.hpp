#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/scenes/registrator.hpp"

/// What several kinds of steps need.
namespace ladle::world::inline tutorials {

/// Takes back what a step has set up, the last first, however the step ends.
class CleanUp {
 public:
  CleanUp() = default;
  CleanUp(const CleanUp&) = delete;
  CleanUp& operator=(const CleanUp&) = delete;
  ~CleanUp();
  void operator+=(std::function<void()> step) { steps_.push_back(std::move(step)); }

 private:
  std::vector<std::function<void()>> steps_;
};

/// Throws for a key that nobody has.
Object& RegisteredObject(const std::string& key);

/// Throws also when the object has no such component.
template <class T>
T& Registered(const std::string& key) {
  if (T* component = RegisteredObject(key).get<T>()) return *component;
  throw std::runtime_error("The object '" + key + "' is not of the kind that this step needs");
}

/// Whether something is registered under the key within that time.
Task<bool> WaitForKey(Lifetime& step, std::string key, double seconds, CancelToken token);

}  // namespace ladle::world::inline tutorials
