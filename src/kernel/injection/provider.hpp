#pragma once
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "kernel/injection/container.hpp"

/// The container's own: nobody else includes it.
namespace ladle::detail {

/// One type that something is found as, and the way there from the object.
struct Face {
  std::string_view type;  // its code
  void* (*convert)(void* object) = nullptr;
  const std::type_info* base = nullptr;  // where the way has to be looked up instead
  void* seen = nullptr;                  // found that way before
};

/// One binding, and the object it stands for.
struct Provider {
  Container::State* home;
  std::string_view type;                 // for messages
  const std::type_info* info = nullptr;  // none for factories
  const Recipe* recipe = nullptr;
  Maker maker;                   // stands in for the constructor
  std::shared_ptr<void> keeper;  // of a bound value, or of the given ones
  std::vector<void*> given;
  void* (*convertProduct)(void*) = nullptr;

  std::vector<Face> faces;
  std::string name;
  AccessRule rule = nullptr;
  std::string_view installer;
  int order = 0;
  bool isOwned = true, isEager = false, isAnew = false, isFactory = false;
  bool isInitialized = false, isTakenBack = false;
  int beingMade = 0;
  void* object = nullptr;

  bool isFoundAs(std::string_view wanted) const;
  bool isFoundAs(const TypeKey& wanted) const { return isFoundAs(wanted.code()); }
  /// The object as one of the types it is found as; null when it is not found as that.
  void* as(std::string_view wanted, void* whole);
  template <class T>
  T* as() {
    return object ? static_cast<T*>(as(typeKey<T>.code(), object)) : nullptr;
  }
  bool isWantedAtStart() const;
  bool admitsAsker() const;
  /// The one object.
  void* get();
  /// A new object, ready for use.
  void* make(void** values);
};

/// A type as messages show it.
std::string spoken(std::string_view type);

}  // namespace ladle::detail
