/*
 * Applies a relation that is chosen at run time to two values of one type.
 */
#pragma once
#include <stdexcept>

#include "kernel/describe.hpp"

namespace ladle::zeph::flow_nodes {

/// How a first value stands to a second.
enum class Comparison { Higher, HigherEqual, Equal, LowerEqual, Lower };
ENUM(Comparison, Higher, HigherEqual, Equal, LowerEqual, Lower)

template <class T>
bool Holds(const T& a, Comparison comparison, const T& b) {
  // For 3 and 3, HigherEqual, Equal and LowerEqual hold.
  switch (comparison) {
    case Comparison::Higher:
      return a > b;
    case Comparison::HigherEqual:
      return a >= b;
    case Comparison::Equal:
      return a == b;
    case Comparison::LowerEqual:
      return a <= b;
    case Comparison::Lower:
      return a < b;
  }
  // Reached only with a number that is no enumerator, such as Comparison(7).
  throw std::out_of_range("Comparison");
}

}  // namespace ladle::zeph::flow_nodes
