#pragma once
#include <string>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline util {

std::string TextOf(const Description& type, const void* item);

/// What messages call an item: a text is itself, numbers have their digits, enums their names.
template <class T>
std::string TextOf(const T& item) {
  return TextOf(describe<T>(), &item);
}

}  // namespace ladle::zeph::inline util
