#pragma once
#include "kernel/injection/injectable.hpp"
#include "kernel/lifetime.hpp"

namespace ladle {

class Object;
class Scene;

/// What an object can do. Components live and end with their object; others hold a Ref<> to them.
///
/// The hooks come in this order. Dependencies are injected into a whole new tree before its first hook.
///   created     once, when the object is first active in its scene
///   enabled     each time it becomes active; disabled: each time it no longer is
///   started     once, before its first update
///   fixedStep, update, lateUpdate   every frame while active; classes that don't override one cost nothing there
///   paused      the player left or came back
///   destroyed   once, if it was created; all of the tree is still whole then
/// An exception thrown in a hook is logged, and the game goes on. So is a failed injection; that component gets no
/// hooks, and data cannot call its methods.
class Component : public Lifetime, public Injectable {
 public:
  ~Component() override = default;

  Object& object() const { return *object_; }
  Scene& scene() const;

  bool isEnabled() const { return isEnabled_; }
  void setEnabled(bool enabled);
  /// Enabled, and its object active in its scene.
  bool isActive() const { return isActive_; }
  /// Its injection failed.
  bool lacksDependencies() const { return lacksDependencies_; }
  /// Removes this component alone, at the frame's end.
  void destroy();

 private:
  friend class Object;
  friend class Scene;
  virtual void created() {}
  virtual void enabled() {}
  virtual void started() {}
  virtual void fixedStep() { lacksHook_ = true; }
  virtual void update() { lacksHook_ = true; }
  virtual void lateUpdate() { lacksHook_ = true; }
  virtual void disabled() {}
  virtual void paused(bool isPaused) { (void)isPaused; }
  virtual void destroyed() {}

  // For the engine's own components: it stands in a scene now, and will no longer. Inactive ones are told too.
  virtual void attached() {}
  virtual void detached() {}

  Object* object_ = nullptr;
  bool lacksHook_ = false;  // told by the empty frame hooks above, so that they are called only once
  bool lacksDependencies_ = false;
  bool isEnabled_ = true, isActive_ = false, isCreated_ = false, isStarted_ = false;
};

}  // namespace ladle
