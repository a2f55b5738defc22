#pragma once
#include <memory>
#include <string>
#include <vector>

#include "kernel/injection/recipe.hpp"

namespace ladle {

struct Class;

/// Says whether an object of this class may have what is bound. It is the asking object's own class, also when a base
/// class asks.
///
///   bool controllers(const Class& asker) { return containsAny(asker.name, {"Controller", "System"}); }
using AccessRule = bool (*)(const Class& asker);

/// One line of an installer, written in one go. Unless told otherwise it means one object for the whole container,
/// found as its own class and made when first needed.
///
///   container.bind<StockController>().asInterfaces().atStart().onlyFor(controllers);
class Binding {
 public:
  /// Found as each interface that the class implements (its bases named I...), and not as the class itself.
  Binding& asInterfaces();
  /// Found as both.
  Binding& andInterfaces();
  /// Found only by those who ask for this name.
  Binding& named(std::string name);
  /// For everybody else it is as if there were no such binding.
  Binding& onlyFor(AccessRule rule);

  /// Made when the container starts, whether needed or not.
  Binding& atStart();
  /// A new one for each who asks for an Owned<T>.
  Binding& anew();
  /// Its turn among all that the container initializes and calls each frame: lower first, 0 if not said.
  Binding& order(int order);

 protected:
  friend class Container;
  explicit Binding(detail::Provider& provider) : provider_(&provider) {}
  void findOnlyAs(const TypeKey& type, void* (*convert)(void* object));
  void findAlsoAs(const TypeKey& type, void* (*convert)(void* object));
  void give(std::shared_ptr<void> keeper, std::vector<void*> values);
  void makeBy(detail::Maker maker, bool isOwned);

 private:
  detail::Provider* provider_;
};

/// What depends on the class comes first in the line.
template <class T>
class BindingOf : public Binding {
 public:
  /// Found as these only.
  template <class First, class... More>
  BindingOf& as() {
    findOnlyAs(typeKey<First>, &detail::convert<T, First>);
    (findAlsoAs(typeKey<More>, &detail::convert<T, More>), ...);
    return *this;
  }

  /// The plain values that the constructor asks for, in its order.
  template <class... Values>
  BindingOf& given(Values&&... values) {
    auto kept = std::make_shared<detail::ValuesOf<T>>(std::forward<Values>(values)...);
    give(kept, kept->places());
    return *this;
  }

  /// Made by a function of the container, which answers with an Owned<T>; or found by it, as a T& or T* that somebody
  /// else owns.
  template <class Function>
  BindingOf& from(Function make) {
    using Result = decltype(make(std::declval<Container&>()));
    makeBy(detail::MakerOf<Factory<T>>::wrap(std::move(make)), std::is_class_v<Result>);
    return *this;
  }

 private:
  friend class Container;
  using Binding::Binding;
};

}  // namespace ladle
