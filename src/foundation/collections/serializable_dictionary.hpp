/*
 * Carries the entries across serialization as two parallel lists: beforeWrite copies them out of
 * the dictionary, and afterRead rebuilds the dictionary from them. In between, the lists don't
 * follow changes to the dictionary, so beforeWrite has to run before each write.
 */
#pragma once
#include <vector>

#include "foundation/collections/dictionary.hpp"

namespace ladle::zeph::inline util {

/// A dictionary that travels in data, as {"keys":["a","b"],"values":[1,2]}.
template <class Key, class Value>
class SerializableDictionary : public Dictionary<Key, Value> {
 public:
  using Dictionary<Key, Value>::Dictionary;

  void beforeWrite() {
    keys_.clear();
    values_.clear();
    for (auto& [key, value] : *this) {
      keys_.push_back(key);
      values_.push_back(value);
    }
  }
  void afterRead() {
    this->Clear();
    // Keys and values pair up by index, so lists of unequal length can't be matched. The
    // dictionary is already empty when this throws.
    if (keys_.size() != values_.size()) {
      throw std::invalid_argument("there are " + TextOf(keys_.size()) + " keys and " + TextOf(values_.size()) +
                                  " values after deserialization. Make sure that both key and value types are "
                                  "serializable.");
    }
    for (std::size_t i = 0; i < keys_.size(); ++i) this->Add(keys_[i], values_[i]);
  }

 private:
  std::vector<Key> keys_;  // both as they were last written or read
  std::vector<Value> values_;
  DESCRIBED_TEMPLATE(SerializableDictionary, keys_, values_);
};

}  // namespace ladle::zeph::inline util
