#pragma once
#include "kernel/injection/container.hpp"

/// Who may have what in a world, by the name of the class that asks: data goes to accessors, controllers and systems,
/// the save that can be changed to controllers alone, and views get no further than to accessors.
namespace ladle::world {

// The world's data
bool EconomicDataLimiter(const Class& asker);
bool VisualDataLimiter(const Class& asker);
/// The save, to change it.
bool ReadWriteStateDataLimiter(const Class& asker);
bool ReadOnlyStateDataLimiter(const Class& asker);

// Accessors
/// Factories of accessors for single items: only the accessors that keep them.
bool FactoryAccessLimiter(const Class& asker);
bool ContextAccessLimiter(const Class& asker);
bool TutorialAccessLimiter(const Class& asker);

bool ControllerAccessLimiter(const Class& asker);
bool SystemAccessLimiter(const Class& asker);

/// For everybody who only looks.
template <class T>
BindingOf<T> BindAccessor(Container& container) {
  auto binding = container.bind<T>();
  binding.onlyFor(ContextAccessLimiter);
  return binding;
}

/// Accessors of single items, which the context accessor of their kind makes and keeps.
template <class T>
void BindItemAccessors(Container& container) {
  container.bindFactory<T>().onlyFor(FactoryAccessLimiter);
}

template <class T>
BindingOf<T> BindController(Container& container) {
  auto binding = container.bind<T>();
  binding.onlyFor(ControllerAccessLimiter);
  return binding;
}

}  // namespace ladle::world
