/*
 * Wraps a text in the colour tag of its level and sends it to the console as info, warning or
 * error; debug lines go out as info too.
 */
#include "foundation/logging/logger.hpp"

#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/console.hpp"

namespace ladle::zeph::inline logging {

CLASS_SPACE("ZephPlugins.ZephLogger")

void ShowOnConsole(LogType type, std::string_view text) {
  auto coloured = [text](const char* colour) {
    return "<color=" + std::string(colour) + ">" + std::string(text) + "</color>";
  };
  switch (type) {
    case LogType::DEBUG:
      return console::info(coloured("#ffaf0f"));
    case LogType::INFO:
      return console::info(coloured("#37e6ef"));
    case LogType::WARNING:
      return console::warn(coloured("#ffef3f"));
    case LogType::ERROR:
      return console::error(coloured("#f9365d"));
  }
  // Reached just when type holds a number outside the enum, since each level returns above.
  throw std::out_of_range("type");
}

}  // namespace ladle::zeph::inline logging
