#pragma once
#include <vector>

#include "engine/scene/call.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::zeph::inline util {

inline namespace transform {

/// Moves its object and tells others where it stands now. Whoever moves the object itself tells nobody.
class ListenableTransform final : public Component {
 public:
  glm::vec3 Position() const { return object().position(); }
  glm::quat Rotation() const { return object().rotation(); }
  void UpdatePosition(const glm::vec3& position);
  /// To where another object stands.
  void UpdatePosition(const Object& reference) { UpdatePosition(reference.position()); }
  void UpdateRotation(const glm::quat& rotation);

  template <class Listener>
  [[nodiscard]] Subscription SubscribeToOnChange(Listener listener) {
    return onChange_.add(std::move(listener));
  }
  template <class T, class Base>
  [[nodiscard]] Subscription SubscribeToOnChange(T* object, void (Base::*method)(Object&)) {
    return onChange_.add(object, method);
  }
  template <class T, class Base>
  void UnsubscribeFromOnChange(T* object, void (Base::*method)(Object&)) {
    onChange_.remove(object, method);
  }

 private:
  DESCRIBED(ListenableTransform);
  void Tell();

  std::vector<Call> calls_;  // those that the data names
  Event<Object&> onChange_;
};

}  // namespace transform

}  // namespace ladle::zeph::inline util
