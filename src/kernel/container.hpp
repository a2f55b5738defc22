#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "kernel/recipe.hpp"

namespace ladle {

struct Class;
class SignalBus;

/// Says whether an object of this class may have what is bound. It is the asking object's own class, also when a base
/// class asks.
using AccessRule = bool (*)(const Class& asker);

/// One line of an installer. Unless told otherwise it means one object for the whole container, found as its own class
/// and made when first needed.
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
  /// Its turn among all that the container initialises and calls each frame: lower first, 0 if not said.
  Binding& order(int order);

 protected:
  friend class Container;
  explicit Binding(detail::Provider& provider) : provider_(&provider) {}
  void serveNothing();
  void serveAs(const TypeKey& type, void* (*cast)(void* object));
  void give(std::shared_ptr<void> keeper, std::vector<void*> values);
  void makeWith(std::function<void*(Container&, void** given)> maker, bool isOwned);

  detail::Provider* provider_;
};

/// What depends on the class comes first in the line.
template <class T>
class BindingOf : public Binding {
 public:
  /// Found as these only.
  template <class... As>
  BindingOf& as() {
    serveNothing();
    (serveAs(typeKey<As>, [](void* object) -> void* { return static_cast<As*>(static_cast<T*>(object)); }), ...);
    return *this;
  }

  /// The plain values that the constructor asks for, in its order.
  template <class... Values>
  BindingOf& given(Values&&... values) {
    keep(typename detail::ConstructorOf<T>::Type::GivenTypes(), std::forward<Values>(values)...);
    return *this;
  }

  /// Made by a function of the container, which answers with an Owned<T> or with a T& that somebody else owns.
  template <class Maker>
  BindingOf& from(Maker maker) {
    constexpr bool isOwned = !std::is_reference_v<decltype(maker(std::declval<Container&>()))>;
    using Made = std::conditional_t<isOwned, T, T&>;
    makeWith(
        [maker = std::move(maker)](Container& container, void** given) mutable {
          return detail::callMaker<Made>(maker, container, given, std::index_sequence<>());
        },
        isOwned);
    return *this;
  }

 private:
  friend class Container;
  using Binding::Binding;
  template <class... Wanted, class... Values>
  void keep(Types<Wanted...>, Values&&... values) {
    static_assert(sizeof...(Wanted) == sizeof...(Values), "The constructor asks for another number of plain values");
    auto kept = std::make_shared<std::tuple<Wanted...>>(std::forward<Values>(values)...);
    std::apply([&](auto&... value) { give(kept, {detail::addressOf(value)...}); }, *kept);
  }
};

/// Binds what one feature offers. It may ask for things itself: what is bound before it runs.
class Installer {
 public:
  virtual ~Installer() = default;
  virtual void Install(Container& container) = 0;
};

/// Makes the game's objects, gives them to one another, and ends them.
///
/// First installers bind; nothing is made yet, unless an installer asks for it. Then start() injects the objects that
/// were waiting for it, makes what is to be made at the start, and initialises. Containers nest: what is not bound here
/// is looked for in the parent. At its end a container disposes its objects, the youngest first and its children's
/// before its own, and only then destroys those that it made.
///
/// A failure is told in one line: what is missing or refused, who asked, and for whom that was being made.
class Container {
 public:
  /// The parent must outlive it. What the parent has handed down is bound at once.
  explicit Container(Container* parent = nullptr);
  ~Container();
  Container(const Container&) = delete;
  Container& operator=(const Container&) = delete;

  template <class T>
  BindingOf<T> bind() {
    return BindingOf<T>(add(detail::RecipeOf<T>::recipe));
  }
  /// An object that stays with its owner and outlives the container's use of it. A const one serves only those who ask
  /// for a `const T&`.
  template <class T>
  BindingOf<T> bindInstance(T& object) {
    return BindingOf<T>(add(typeKey<T>, typeid(T), detail::addressOf(object), nullptr));
  }
  template <class T>
  Binding bindValue(std::string name, T value) {
    auto kept = std::make_shared<T>(std::move(value));
    return Binding(add(typeKey<T>, typeid(T), kept.get(), kept)).named(std::move(name));
  }
  /// For those who ask for a Factory<As, ...> with the plain values that T's constructor asks for.
  template <class T, class As = T>
  Binding bindFactory() {
    return addFactory<T, As>(typename detail::ConstructorOf<T>::Type::GivenTypes());
  }
  /// bindFactory<Factory<Table&, int>>([](Container& container, int id) -> Table& { ... });
  template <class Type, class Maker>
  Binding bindFactory(Maker maker) {
    return addFactory(static_cast<Type*>(nullptr), std::move(maker));
  }
  /// Whether somebody provides it here or above.
  template <class T>
  bool has(std::string_view name = {}) const {
    return has(typeKey<T>, name);
  }
  /// Takes back what was bound here as T; what others have got of it stays with them.
  template <class T>
  void unbind(std::string_view name = {}) {
    unbind(typeKey<T>, name);
  }

  /// Makes the installer, runs it, and keeps it as long as the container lives.
  template <class T, class... Values>
  void install(Values&&... values) {
    T& installer = *make<T>(std::forward<Values>(values)...).release();
    keep(detail::RecipeOf<T>::recipe, &installer);
    run(installer, typeKey<T>);
  }
  /// Runs an installer that exists, such as a scene's component, once it has been injected.
  template <class T>
  void install(T& installer) {
    if constexpr (std::is_base_of_v<Injectable, T>) injectNow(installer);
    run(installer, typeKey<T>);
  }
  /// Runs on the next container that is made below this one, before its own installers.
  void handDown(std::function<void(Container&)> bind);
  /// Call it again when more has been bound since.
  void start();

  /// For whoever owns the container; classes ask in their constructors. Access rules do not apply here.
  template <class T>
  T& get(std::string_view name = {}) {
    return *static_cast<T*>(ask({&typeKey<T>, name}));
  }
  template <class T>
  T* find(std::string_view name = {}) {
    return static_cast<T*>(ask({&typeKey<T>, name, detail::Ask::One, true}));
  }
  /// Makes an object of a class that need not be bound.
  template <class T, class... Values>
  Owned<T> make(Values&&... values) {
    return makeFrom<T>(typename detail::ConstructorOf<T>::Type::GivenTypes(), std::forward<Values>(values)...);
  }
  /// Gives an object what its Inject methods ask for: now, or as soon as the container starts.
  void inject(Injectable& object);
  SignalBus& signals();

  /// Called by the owner of the loop on the outermost container; they reach all below it.
  void tick();
  void lateTick();
  void fixedTick();

  /// Makes a container inside this one, which ends with it: for things that only a few may see.
  Container& nest();
  /// Ends what the container began: may be called before it is destroyed, and again.
  void dispose();

 private:
  friend struct detail::Provider;
  friend struct detail::Source;
  struct State;

  template <class T, class As, class... Args>
  Binding addFactory(Types<Args...>) {
    return addFactory(typeKey<Factory<As, Args...>>, &detail::RecipeOf<T>::recipe,
                      [](void* made) -> void* { return static_cast<As*>(static_cast<T*>(made)); });
  }
  template <class Made, class... Args, class Maker>
  Binding addFactory(Factory<Made, Args...>*, Maker maker) {
    Binding binding = addFactory(typeKey<Factory<Made, Args...>>, nullptr, nullptr);
    binding.makeWith(
        [maker = std::move(maker)](Container& container, void** given) mutable -> void* {
          return detail::callMaker<Made, Args...>(maker, container, given, std::index_sequence_for<Args...>());
        },
        true);
    return binding;
  }
  template <class T, class... Wanted, class... Values>
  Owned<T> makeFrom(Types<Wanted...>, Values&&... values) {
    static_assert(sizeof...(Wanted) == sizeof...(Values), "The constructor asks for another number of plain values");
    std::tuple<Wanted...> kept(std::forward<Values>(values)...);
    return std::apply(
        [this](auto&... value) {
          void* given[] = {detail::addressOf(value)..., nullptr};
          return Owned<T>(static_cast<T*>(makeNow(detail::RecipeOf<T>::recipe, given)));
        },
        kept);
  }

  detail::Provider& add(const TypeKey& type, const std::type_info* info);
  detail::Provider& add(const detail::Recipe& recipe);
  detail::Provider& add(const TypeKey& type, const std::type_info& info, void* object, std::shared_ptr<void> keeper);
  Binding addFactory(const TypeKey& type, const detail::Recipe* recipe, void* (*cast)(void* made));
  void keep(const detail::Recipe& recipe, void* object);
  void run(Installer& installer, const TypeKey& type);
  bool has(const TypeKey& type, std::string_view name) const;
  void unbind(const TypeKey& type, std::string_view name);
  void* ask(const detail::Need& need);
  void* makeNow(const detail::Recipe& recipe, void** given);
  void injectNow(Injectable& object);

  std::shared_ptr<State> state_;
};

}  // namespace ladle
