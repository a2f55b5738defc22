#pragma once
#include <type_traits>
#include <vector>

/// What a collection holds, in its order, for matchers that only know the standard ones.
template <class Collection>
auto itemsOf(const Collection& collection) {
  std::vector<std::decay_t<decltype(*collection.begin())>> items;
  for (auto&& item : collection) items.push_back(item);
  return items;
}
