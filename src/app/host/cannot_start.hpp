#pragma once
#include <stdexcept>
#include <string>

#include "engine/device/string_tables.hpp"

namespace ladle {

/// Why there will be no game: a text of the table "Start". what() is for the console, and for a player whose texts are
/// missing too.
class CannotStart final : public std::runtime_error {
 public:
  CannotStart(const std::string& reason, std::string key, TextArguments arguments)
      : std::runtime_error(reason), text_{"Start", std::move(key), std::move(arguments)} {}

  std::string told(const StringTables& texts) const {
    return texts.has(text_.table, text_.key) ? texts.text(text_) : what();
  }

 private:
  LocalisedText text_;
};

}  // namespace ladle
