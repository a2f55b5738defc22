/*
 * Turns a log call into the line that stands in the file. Fill notes the moment and keeps message
 * and arguments apart; ToString puts them together later, so no formatting is done at Fill. Filled
 * tries format, which hands each place to fillPlace and that one's number form to inForm; a single
 * place that does not fit brings back the whole text as written. OnDespawn empties an entry for
 * its next use.
 */
#include "foundation/logging/log_message.hpp"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <optional>

namespace ladle::zeph::inline logging {
namespace {

/// A number in the form "F1" or "0.0", with so many decimals, or "D2", with at least so many digits. All else stays as
/// it is.
std::string inForm(const std::string& text, std::string_view form) {
  auto number = fromText<double>(text);
  if (!number || form.empty()) return text;
  if (form[0] == 'F') return toText(*number, fromText<int>(form.substr(1)).value_or(2));
  if (form == "0" || form.starts_with("0.")) return toText(*number, int(form.size()) - 2);
  if (form[0] != 'D') return text;
  // "D2" makes "5" into "05" and "-5" into "-05", as the zeros go in behind the sign. The min
  // keeps the unsigned difference from wrapping where the number is already long enough, like
  // "123".
  std::size_t sign = text.starts_with('-'), digits = fromText<unsigned char>(form.substr(1)).value_or(0);
  return std::string(text).insert(sign, digits - std::min(digits, text.size() - sign), '0');
}

/// What stands between two braces: "0", "0:F1", or with a width, "0,8:F1"; a negative one fills up at the right.
std::optional<std::string> fillPlace(std::string_view place, const LogArguments& arguments) {
  // For "0,8:F1" comma is 1 and colon is 3. A missing colon becomes the length, and a comma behind
  // the colon belongs to the form, not to a width.
  auto colon = std::min(place.find(':'), place.size()), comma = std::min(place.find(','), colon);
  auto index = fromText<std::size_t>(place.substr(0, comma));
  auto width = comma < colon ? fromText<short>(place.substr(comma + 1, colon - comma - 1)) : short(0);
  if (!index || *index >= arguments.size() || !width) return {};
  std::string text = inForm(arguments[*index].text(), place.substr(std::min(colon + 1, place.size())));
  // A width of 8 puts five blanks before "3.1"; a text longer than its width is kept whole.
  std::string blanks(std::size_t(std::max(0, std::abs(*width) - int(text.size()))), ' ');
  return *width < 0 ? text + blanks : blanks + text;
}

/// Puts the arguments into the places {0}, {1:F1}...; "{{" and "}}" are braces. None where something does not fit.
std::optional<std::string> format(std::string_view text, const LogArguments& arguments) {
  std::string result;
  while (!text.empty()) {
    auto brace = std::min(text.find_first_of("{}"), text.size());
    result += text.substr(0, brace);
    text.remove_prefix(brace);
    if (text.empty()) break;
    // Doubled braces are tested first, or "}}" would fail as a stray brace below. With the one
    // argument "x", "{0} {{1}}" gives "x {1}".
    if (text.starts_with("{{") || text.starts_with("}}")) {
      result += text[0];
      text.remove_prefix(2);
      continue;
    }
    auto end = text.find('}');
    if (text[0] == '}' || end == text.npos) return {};
    auto filled = fillPlace(text.substr(1, end - 1), arguments);
    if (!filled) return {};
    result += *filled;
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
  // The letters follow the order of LogType, whose value is the index: INFO is 1 and gives I.
  return dateOf(date_) + " | " + "DIWE"[int(type_)] + " | " + Filled(message_, arguments_);
}

}  // namespace ladle::zeph::inline logging
