#include "foundation/logging/log_message.hpp"

#include <cstdio>
#include <ctime>
#include <optional>

namespace ladle::zeph::inline logging {
namespace {

/// Puts the arguments into the places {0}, {1}...; "{{" and "}}" are braces. None where something does not fit.
std::optional<std::string> format(std::string_view text, const LogArguments& arguments) {
  std::string result;
  while (!text.empty()) {
    auto brace = std::min(text.find_first_of("{}"), text.size());
    result += text.substr(0, brace);
    text.remove_prefix(brace);
    if (text.empty()) break;
    if (text.starts_with("{{") || text.starts_with("}}")) {
      result += text[0];
      text.remove_prefix(2);
      continue;
    }
    auto end = text.find('}');
    if (text[0] == '}' || end == text.npos) return {};
    auto index = fromText<std::size_t>(text.substr(1, end - 1));
    if (!index || *index >= arguments.size()) return {};
    result += arguments[*index].text();
    text.remove_prefix(end + 1);
  }
  return result;
}

/// "20260131 14:05:09.123"
std::string dateOf(std::chrono::system_clock::time_point moment) {
  std::time_t seconds = std::chrono::system_clock::to_time_t(moment);
  auto rest = std::chrono::floor<std::chrono::milliseconds>(moment) - std::chrono::floor<std::chrono::seconds>(moment);
  std::tm local{};
  localtime_r(&seconds, &local);
  char text[40];
  std::size_t size = std::strftime(text, sizeof text, "%Y%m%d %H:%M:%S", &local);
  std::snprintf(text + size, sizeof text - size, ".%03d", int(rest.count()));
  return text;
}

}  // namespace

std::string Filled(std::string_view text, const LogArguments& arguments) {
  return (arguments.empty() ? std::nullopt : format(text, arguments)).value_or(std::string(text));
}

void LogMessage::Fill(std::string_view message, LogArguments arguments, LogType type) {
  message_ = message;
  arguments_ = std::move(arguments);
  type_ = type;
  date_ = std::chrono::system_clock::now();
}

void LogMessage::OnDespawn() {
  message_.clear();
  arguments_.clear();
  type_ = LogType::DEBUG;
  date_ = {};
}

std::string LogMessage::ToString() const {
  return dateOf(date_) + " | " + "DIWE"[int(type_)] + " | " + Filled(message_, arguments_);
}

}  // namespace ladle::zeph::inline logging
