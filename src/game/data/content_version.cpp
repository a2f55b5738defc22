#include "game/data/content_version.hpp"

#include <algorithm>

#include "kernel/text.hpp"

namespace ladle::inline data {
namespace {

/// Two numbers with a point between them. The second one has so many digits; 0: as many as it needs, like the first.
bool isPair(std::string_view text, std::size_t digits) {
  auto numbers = split(text, '.');
  auto isPlain = [](std::string_view number) { return !number.empty() && (number == "0" || number[0] != '0'); };
  auto isNumber = [](std::string_view number) {
    return std::all_of(number.begin(), number.end(), [](char letter) { return letter >= '0' && letter <= '9'; });
  };
  return numbers.size() == 2 && isNumber(numbers[0]) && isNumber(numbers[1]) && isPlain(numbers[0]) &&
         (digits ? numbers[1].size() == digits : isPlain(numbers[1]));
}

}  // namespace

bool ContentVersion::IsValid(std::string_view version) {
  std::size_t data = version.find('d'), build = version.rfind('b');
  return data < build && build != version.npos && isPair(version.substr(0, data), 6) &&
         isPair(version.substr(data + 1, build - data - 1), 0) && isPair(version.substr(build + 1), 4);
}

std::string_view ContentVersion::BuildPart(std::string_view version) {
  return version.substr(version.rfind('b') + 1);  // without any, this is the beginning
}

}  // namespace ladle::inline data
