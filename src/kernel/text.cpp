/*
 * Turns numbers, moments and strings into text and back without regard to the locale, and offers
 * small string helpers that know only ASCII letter case. Number conversion rests on std::to_chars
 * and std::from_chars. A moment is split by Calendar and padded by put on its way out; on its way
 * in, parseDate drives a Scanner that remembers failure, so one check at the end covers the whole
 * text. The description of Utc ties isoText and parseDate together, so code that works through a
 * Description can write and read moments too.
 */
#include "kernel/text.hpp"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "kernel/describe.hpp"

namespace ladle {

using namespace std::chrono;

template <class Number>
  requires std::is_arithmetic_v<Number>
std::string toText(Number value) {
  if constexpr (std::is_same_v<Number, bool>) {
    return value ? "True" : "False";
  } else {
    // 64-bit integers need at most 20 characters and the shortest form of a double at most 24, so
    // to_chars does not run out of room.
    char text[40];
    return {text, std::to_chars(text, std::end(text), value).ptr};
  }
}

std::string toText(double value, int decimals) {
  char text[400];  // the largest double has 309 digits before the point
  // Sign, 309 digits, point and 60 decimals make 371 characters, which is why the clamp stops at
  // 60. A negative count is taken as 0.
  return {text, std::to_chars(text, std::end(text), value, std::chars_format::fixed, std::clamp(decimals, 0, 60)).ptr};
}

template <class Number>
  requires std::is_arithmetic_v<Number>
std::optional<Number> fromText(std::string_view text) {
  text = trim(text);
  if constexpr (std::is_same_v<Number, bool>) {
    if (equalIgnoringCase(text, "true")) return true;
    if (equalIgnoringCase(text, "false")) return false;
    return {};
  } else {
    // from_chars takes a minus but no plus, so one plus is dropped here. "+-5" keeps its plus and
    // is therefore refused instead of being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops quietly at the first character it cannot use, so "12a" would pass as 12
    // without the comparison of `end`. A number out of range sets `error`.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
  }
}

// The template bodies live in this source file, so other files can use just the types listed
// below; one that is missing fails to link.
#define LADLE_NUMBER(Number)           \
  template std::string toText(Number); \
  template std::optional<Number> fromText(std::string_view);
LADLE_NUMBER(bool)
LADLE_NUMBER(signed char)
LADLE_NUMBER(unsigned char)
LADLE_NUMBER(short)
LADLE_NUMBER(unsigned short)
LADLE_NUMBER(int)
LADLE_NUMBER(unsigned)
LADLE_NUMBER(long)
LADLE_NUMBER(unsigned long)
LADLE_NUMBER(long long)
LADLE_NUMBER(unsigned long long)
LADLE_NUMBER(float)
LADLE_NUMBER(double)
#undef LADLE_NUMBER

namespace {

struct Calendar {
  // Rounding down, not towards zero, keeps the time of day positive before 1970: one second before
  // the epoch is 23:59:59 on 1969-12-31. `fraction` is computed from `time` and must stay declared
  // after it.
  explicit Calendar(Utc moment)
      : day(floor<days>(moment)), time(moment - floor<days>(moment)), fraction(time.subseconds().count()) {}
  year_month_day day;
  hh_mm_ss<microseconds> time;
  long fraction;
};

void put(std::string& text, long number, std::size_t digits) {
  std::string plain = toText(number);
  // The min keeps the unsigned subtraction from wrapping when the number is longer than asked: 7
  // in two digits becomes "07", while the year 12026 keeps its five.
  text.append(digits - std::min(digits, plain.size()), '0');
  text += plain;
}

void putTime(std::string& text, const hh_mm_ss<microseconds>& time) {
  put(text, time.hours().count(), 2);
  put(text += ':', time.minutes().count(), 2);
  put(text += ':', time.seconds().count(), 2);
}

/// Takes what it expects from the front of a text; once something is missing, all that follows fails too.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : rest_(text) {}
  bool isDone() const { return isGood_ && rest_.empty(); }

  // For optional marks: a miss changes nothing, so the caller can try another. need() is the
  // strict form that turns a miss into lasting failure.
  bool take(char expected) {
    if (!rest_.starts_with(expected)) return false;
    rest_.remove_prefix(1);
    return true;
  }
  void need(char expected) { isGood_ &= take(expected); }
  // Wants exactly `count` digits. With fewer it still returns what it has read, so callers may
  // compute on, but isDone() will stay false.
  int digits(std::size_t count) {
    int number = 0;
    for (; count > 0 && !rest_.empty() && rest_[0] >= '0' && rest_[0] <= '9'; --count) {
      number = number * 10 + (rest_[0] - '0');
      rest_.remove_prefix(1);
    }
    isGood_ &= count == 0;
    return number;
  }
  /// Microseconds after the point, however many digits there are.
  int fraction() {
    // The first digit counts 100000 microseconds, so "25" gives 200000 + 50000. After six digits
    // `scale` is 0 and further ones are consumed without effect.
    int number = 0, scale = 100'000;
    for (; !rest_.empty() && rest_[0] >= '0' && rest_[0] <= '9'; rest_.remove_prefix(1), scale /= 10)
      number += (rest_[0] - '0') * scale;
    return number;
  }

 private:
  std::string_view rest_;
  bool isGood_ = true;
};

}  // namespace

std::string dateText(Utc moment) {
  Calendar at(moment);
  std::string text;
  put(text, unsigned(at.day.month()), 2);
  put(text += '/', unsigned(at.day.day()), 2);
  put(text += '/', int(at.day.year()), 4);
  putTime(text += ' ', at.time);
  return text;
}

std::string isoText(Utc moment) {
  Calendar at(moment);
  std::string text;
  put(text, int(at.day.year()), 4);
  put(text += '-', unsigned(at.day.month()), 2);
  put(text += '-', unsigned(at.day.day()), 2);
  putTime(text += 'T', at.time);
  if (at.fraction) {
    put(text += '.', at.fraction, 6);
    // 250000 is first written as ".250000" and then cut to ".25". As the fraction is not 0, the
    // search finds one of its digits and cannot reach back past the point.
    text.erase(text.find_last_not_of('0') + 1);
  }
  return text += 'Z';
}

std::optional<Utc> parseDate(std::string_view text) {
  Scanner scan(text = trim(text));
  int y, m, d;
  // A slash in third place marks month/day/year; anything else is tried as year-month-day. The
  // text was trimmed above, so leading blanks do not shift that place.
  if (text.size() > 2 && text[2] == '/') {
    m = scan.digits(2), scan.need('/');
    d = scan.digits(2), scan.need('/');
    y = scan.digits(4);
  } else {
    y = scan.digits(4), scan.need('-');
    m = scan.digits(2), scan.need('-');
    d = scan.digits(2);
  }
  year_month_day day{year(y), month(m), std::chrono::day(d)};
  // A day such as 2026-02-30 is replaced by the epoch for the moment, so that the arithmetic below
  // has something valid to work on; `isGood` refuses it at the end.
  Utc moment = day.ok() ? sys_days(day) : sys_days();
  bool isGood = day.ok();
  // Not done means that a time follows or that the date already failed. In the second case these
  // steps run to no effect, since the scanner does not recover. A date alone means midnight.
  if (!scan.isDone()) {
    if (!scan.take('T')) scan.need(' ');
    int hour = scan.digits(2);
    scan.need(':');
    int minute = scan.digits(2), second = 0;
    if (scan.take(':')) second = scan.digits(2);
    isGood &= hour < 24 && minute < 60 && second < 60;
    moment += hours(hour) + minutes(minute) + seconds(second);
    if (scan.take('.')) moment += microseconds(scan.fraction());
    int east = scan.take('+') ? 1 : scan.take('-') ? -1 : 0;
    // An offset says how far the written time is ahead of universal time, so it is taken off:
    // 14:05+02:00 becomes 12:05. The colon may be missing, and without offset or Z the time counts
    // as universal.
    if (east) {
      moment -= east * hours(scan.digits(2));
      scan.take(':');
      moment -= east * minutes(scan.digits(2));
    } else {
      scan.take('Z');
    }
  }
  if (!isGood || !scan.isDone()) return {};
  return moment;
}

template <>
const Description& describe<Utc>() {
  static constexpr Description::Text access{
      [](const void* moment) { return isoText(*static_cast<const Utc*>(moment)); },
      [](void* moment, std::string_view text) {
        // Parsed in full before anything is stored, so a bad text throws and leaves the old moment
        // as it was.
        auto parsed = parseDate(text);
        if (!parsed) throw std::invalid_argument("\"" + std::string(text) + "\" is no date like 2026-01-31T14:05:09Z");
        *static_cast<Utc*>(moment) = *parsed;
      }};
  static constexpr Description table = [] {
    Description type = detail::whole<Utc>(Description::Kind::Written);
    type.text = &access;
    return type;
  }();
  return table;
}

std::string_view trim(std::string_view text) {
  auto first = text.find_first_not_of(" \t\r\n");
  if (first == text.npos) return {};
  // A character other than a blank exists here, so the second search succeeds. For " ab " the
  // positions are 1 and 2, hence the length 2 - 1 + 1.
  return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

// The parts are views into `text`, whose characters must outlive them. "a,,b" gives "a", "" and
// "b"; an empty text gives one empty part.
std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (auto end = text.find(separator); end != text.npos; end = text.find(separator)) {
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end + 1);
  }
  parts.push_back(text);
  return parts;
}

std::string join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string text;
  for (auto& part : parts) {
    // Compares addresses, not contents, so a later part that equals the first still gets its
    // separator.
    if (&part != &parts.front()) text += separator;
    text += part;
  }
  return text;
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
  // An empty `from` would be found at every position, and the loop would not end.
  if (from.empty()) return text;
  // The search goes on behind the inserted text, so replacing "a" by "aa" ends too.
  for (auto at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
    text.replace(at, from.size(), to);
  return text;
}

std::string percentEncoded(std::string_view text, std::string_view kept) {
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string encoded;
  for (char c : text) {
    bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
    // A plain char may be negative, which would spoil the shift and the index. Byte 0xE9 becomes
    // "%E9".
    auto byte = static_cast<unsigned char>(c);
    if (isPlain || kept.find(c) != kept.npos)
      encoded += c;
    else
      (encoded += '%') += {digits[byte >> 4], digits[byte & 15]};
  }
  return encoded;
}

namespace {
// Bytes above 127 pass unchanged, so UTF-8 sequences stay whole.
char lower(char letter) {
  return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
}
}  // namespace

std::string toLower(std::string_view text) {
  std::string result(text);
  std::transform(result.begin(), result.end(), result.begin(), lower);
  return result;
}

bool containsAny(std::string_view text, std::initializer_list<std::string_view> parts) {
  return std::any_of(parts.begin(), parts.end(), [text](auto part) { return text.find(part) != text.npos; });
}

bool equalIgnoringCase(std::string_view a, std::string_view b) {
  // Given both ends, std::equal also refuses texts of different length.
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace ladle
