/*
 * Writes the complaints of ZephDictionary to the console as errors and returns, so that the caller
 * carries on after a duplicate or missing key.
 */
#include "foundation/collections/zeph_dictionary.hpp"

#include "kernel/console.hpp"

namespace ladle::zeph::inline util {

void ReportDuplicateKey(const std::string& key) {
  console::error("Attempted to add key '" + key + "' to dictionary but this key is already registered. Will continue");
}

void ReportMissingKey(const std::string& key) {
  console::error("Attempted to get value of key " + key + " but no such key exists. Will continue with default.");
}

}  // namespace ladle::zeph::inline util
