/*
 * Gathers errors from the console it listens to and from direct calls of OnError into one list
 * under one mutex.
 */
#include "app/driver/logged_errors.hpp"

#include <algorithm>
#include <utility>

#include "kernel/console.hpp"

namespace ladle {

LoggedErrors::LoggedErrors() {
  console_ = console::listen([this](console::Severity severity, std::string_view text) {
    if (severity >= console::Severity::Error) OnError(text);
  });
}

void LoggedErrors::OnError(std::string_view line) {
  std::lock_guard lock(mutex_);
  // Compared only with lines not yet taken, so an error that comes again after take() is kept
  // again.
  if (std::ranges::find(lines_, line) == lines_.end()) lines_.emplace_back(line);
}

std::vector<std::string> LoggedErrors::take() {
  std::lock_guard lock(mutex_);
  return std::exchange(lines_, {});
}

}  // namespace ladle
