#pragma once

namespace ladle {

/// Whether one of a list's items equals this one.
template <class List>
bool contains(const List& list, const typename List::value_type& item) {
  for (const auto& one : list)
    if (one == item) return true;
  return false;
}

}  // namespace ladle
