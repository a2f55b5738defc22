#pragma once
#include "foundation/collections/dictionary.hpp"

namespace ladle::zeph::inline util {

void ReportDuplicateKey(const std::string& key);
void ReportMissingKey(const std::string& key);

/// The dictionary of the game's own code. Adding a key twice and reading one that is not there are reported to the
/// engine's log, and the game goes on.
template <class Key, class Value>
class ZephDictionary : public Dictionary<Key, Value> {
 public:
  using Dictionary<Key, Value>::Dictionary;

  /// Where the key is there already, its old value stays.
  void Add(Key key, Value value) {
    if (this->Contains(key)) return ReportDuplicateKey(TextOf(key));
    this->Set(std::move(key), std::move(value));
  }
  /// The value type's default when there is no such key. To write, use Set().
  const Value& operator[](KeyView<Key> key) const {
    if (auto* value = this->Find(key)) return *value;
    ReportMissingKey(TextOf(Key(key)));
    static const Value nothing{};
    return nothing;
  }
};

}  // namespace ladle::zeph::inline util
