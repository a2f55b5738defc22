#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "kernel/injection/binding.hpp"

namespace ladle {

class SignalBus;

/// Binds what one feature offers. It may ask for things itself: what is bound before it runs.
class Installer {
 public:
  virtual ~Installer() = default;
  virtual void Install(Container& container) = 0;
};

/// Makes the game's objects, gives them to one another, and ends them.
///
/// First installers bind; nothing is made yet, unless an installer asks for it. Then start() injects the objects that
/// were waiting for it, makes what is wanted at the start, and initializes. Containers nest: what is not bound here is
/// looked for in the parent. At its end a container disposes its objects, the youngest first and its children's before
/// its own; only then it destroys those that it made. Tasks and ticks of theirs that are under way put that off until
/// the frame's end.
///
/// A failure is told in one line: what is missing or refused, who asked, and for whom that was being made.
class Container {
 public:
  /// The parent must outlive it. What the parent has handed down is bound at once.
  explicit Container(Container* parent = nullptr);
  ~Container();
  Container(const Container&) = delete;
  Container& operator=(const Container&) = delete;

  // Binding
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
    using Type = typename detail::FactoryFor<As, typename detail::ConstructorOf<T>::Type::GivenTypes>::Type;
    return addFactory(typeKey<Type>, &detail::RecipeOf<T>::recipe, &detail::convert<T, As>, nullptr);
  }
  /// bindFactory<Factory<Table&, int>>([](Container& container, int id) -> Table& { ... });
  template <class Type, class Function>
  Binding bindFactory(Function make) {
    return addFactory(typeKey<Type>, nullptr, nullptr, detail::MakerOf<Type>::wrap(std::move(make)));
  }
  /// Whether somebody provides it here or above.
  template <class T>
  bool has(std::string_view name = {}) const {
    return has(typeKey<T>, name);
  }
  /// Takes back the line that binds it here, to bind something else. Whoever has the object keeps it.
  template <class T>
  void unbind(std::string_view name = {}) {
    unbind(typeKey<T>, name);
  }

  // Installing
  /// Makes the installer, runs it, and keeps it for as long as the container lives.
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
  /// Throws when something cannot be made or initialized, and goes no further. Call it again when more has been bound.
  void start();

  // Asking: for whoever owns the container. Classes ask in their constructors.
  template <class T>
  T& get(std::string_view name = {}) {
    return *static_cast<T*>(ask({&typeKey<T>, name}));
  }
  template <class T>
  T* find(std::string_view name = {}) {
    return static_cast<T*>(ask({&typeKey<T>, name, detail::Ask::One, true}));
  }
  /// Makes an object of a class that need not be bound, from the plain values that it asks for.
  template <class T, class... Values>
  Owned<T> make(Values&&... values) {
    detail::ValuesOf<T> kept(std::forward<Values>(values)...);
    return Owned<T>(static_cast<T*>(makeNow(detail::RecipeOf<T>::recipe, kept.places().data())));
  }
  /// For functions given to from(): the simple name of the class that this object is being made for. Empty when the
  /// container's owner asks.
  static std::string madeFor();
  /// Gives an object what its classes want: now, or as soon as the container starts.
  void inject(Injectable& object);
  SignalBus& signals();

  // Every frame: called by the loop's owner on the outermost container; they reach all below it.
  void tick();
  void lateTick();
  void fixedTick();

  /// Disposes everything ahead of the container's end. It makes nothing any more.
  void dispose();

 private:
  friend struct detail::Provider;
  struct State;

  detail::Provider& add(const TypeKey& type, const std::type_info* info);
  detail::Provider& add(const detail::Recipe& recipe);
  detail::Provider& add(const TypeKey& type, const std::type_info& info, void* object, std::shared_ptr<void> keeper);
  Binding addFactory(const TypeKey& type, const detail::Recipe* recipe, void* (*convert)(void*), detail::Maker maker);
  bool has(const TypeKey& type, std::string_view name) const;
  void unbind(const TypeKey& type, std::string_view name);
  void keep(const detail::Recipe& recipe, void* object);
  void run(Installer& installer, const TypeKey& type);
  void* ask(const detail::Need& need);
  void* makeNow(const detail::Recipe& recipe, void** given);
  void injectNow(Injectable& object);

  std::shared_ptr<State> state_;
};

}  // namespace ladle
