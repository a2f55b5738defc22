/*
 * Copies the item into a Value by its type description and returns that value's text.
 */
#include "foundation/collections/item_text.hpp"

#include "kernel/value.hpp"

namespace ladle::zeph::inline util {

std::string TextOf(const Description& type, const void* item) {
  return Value::copyOf(type, item).text();
}

}  // namespace ladle::zeph::inline util
