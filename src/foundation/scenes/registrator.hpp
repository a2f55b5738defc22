#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injectable.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline util {

/// Says which one of many an object is, for the "{id}" in its key. Asked once for each change of the key.
class IRegistryIdentityProvider {
 public:
  virtual ~IRegistryIdentityProvider() = default;
  virtual Task<std::string> GetIdentifier(CancelToken token) = 0;
};
/// The same for objects that show one thing now and another later: asked at every look-up.
class IDynamicRegistryIdentityProvider {
 public:
  virtual ~IDynamicRegistryIdentityProvider() = default;
  virtual std::string GetIdentifier() = 0;
};
/// Makes its object known under a key, for those who have no reference to it: a tutorial that points at a button, a
/// reward that flies to its counter. Every world has keys of its own; where several are loaded, the active one is
/// asked unless another is named. The first object with a key keeps it.
///
/// A key may hold "{id}", which the provider fills in: once, or with a dynamic identity at every look-up, so that a
/// recycled row of a list is found by what it shows just now.
class Registrator final : public Component {
 public:
  INJECT(Registrator, (Named<std::string*, "RegistratorGlobalIdentity"> identity));
  ~Registrator() override;

  /// The world that is asked: set when a world is installed, emptied when a session begins.
  static inline std::string ActiveGlobalIdentity;

  static bool KeyExists(std::string_view key, std::string_view identity = ActiveGlobalIdentity);
  /// A key that nobody has gives a warning and nullptr.
  static Registrator* Get(std::string_view key, std::string_view identity = ActiveGlobalIdentity);

  // What key changes do by themselves
  static void Register(std::string_view identity, Registrator& registrator);
  static void Unregister(std::string_view identity, Registrator& registrator);
  static void RegisterDynamic(Registrator& registrator);
  static void UnregisterDynamic(Registrator& registrator);

  /// Ends when the key is in force, or when a later change has taken its place. Called before the component starts, it
  /// replaces the authored key.
  Task<> SetKey(std::string newKey);
  const std::string& RuntimeKey() const { return runtimeKey_; }
  /// Empty without a dynamic identity.
  std::string GetDynamicKey() const;

  bool UseIdentityProvider() const { return useIdentityProvider_; }
  Object* Provider() const { return provider_.get(); }
  /// For a registrator that is added while the game runs; without an object it uses none.
  void SetProvider(Object* provider);
  void ForceSetGlobalId(std::string identity) { identity_ = std::move(identity); }
  /// Look-ups pass over a hidden one that has a dynamic identity.
  void SetDynamicRegistratorHidden(bool hidden) { isHidden_ = hidden; }

  // What the object has, by class or interface; nullptr when it has none.
  Rectangle* GetRectTransform() const { return GetRegistratorComponent<Rectangle>(); }
  Button* GetButton() const { return GetRegistratorComponent<Button>(); }
  template <class T>
  T* GetRegistratorComponent() const {
    return object().get<T>();
  }

 private:
  struct Change;
  DESCRIBED(Registrator);
  void started() override;
  bool IsDynamic() const { return useIdentityProvider_ && dynamicIdentity_; }
  Task<> Start();
  Task<> Apply(std::string newKey);

  std::string key_;
  bool useIdentityProvider_ = false, dynamicIdentity_ = false;
  Ref<Object> provider_;

  std::string identity_, runtimeKey_;
  Ref<IDynamicRegistryIdentityProvider> dynamicProvider_;
  std::shared_ptr<Change> pending_;
  bool isChanging_ = false, isStartKeySkipped_ = false, isHidden_ = false;
};

}  // namespace ladle::zeph::inline util
