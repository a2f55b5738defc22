#pragma once
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::zeph::inline util {

/// Stands beside a Registrator and tells whether what is registered can be used just now, say a button that fades away
/// under a full screen. It only tells; look-ups find the object all the same.
class RegistratorStateChangeFlagger final : public Component {
 public:
  template <class Listener>
  [[nodiscard]] Subscription RegisterToRegistratorStateChanged(Listener listener) {
    return changed_.add(std::move(listener));
  }
  template <class T, class Base>
  [[nodiscard]] Subscription RegisterToRegistratorStateChanged(T* object, void (Base::*method)(bool)) {
    return changed_.add(object, method);
  }
  /// The first such listener.
  template <class T, class Base>
  void UnregisterFromRegistratorStateChanged(T* object, void (Base::*method)(bool)) {
    changed_.remove(object, method);
  }

  void ChangeRegistratorState(bool active);
  /// True until it is first changed.
  bool GetCurrentStatus() const { return isActive_; }

 private:
  DESCRIBED(RegistratorStateChangeFlagger);
  void started() override;

  bool isActive_ = true;
  Event<bool> changed_;
};

}  // namespace ladle::zeph::inline util
