/*
 * Wraps PCRE2: the constructor compiles an expression and sets limits on the work, and isFoundIn
 * searches with both. Compiled data is not changed after construction, so copies can share it.
 */
#include "flow/patterns/pattern.hpp"

#include <stdexcept>
#include <string>

// PCRE2 needs this before its header, to map the plain function names to the 8-bit library.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

namespace ladle {
namespace {

constexpr std::uint32_t mostSteps = 100'000, mostKilobytes = 1024;

template <class T>
using Held = std::unique_ptr<T, void (*)(T*)>;

PCRE2_SPTR bytesOf(std::string_view text) {
  // A default-constructed view has a null pointer, so an empty text stands in for it.
  return reinterpret_cast<PCRE2_SPTR>(text.data() ? text.data() : "");
}

std::string messageOf(int error) {
  PCRE2_UCHAR message[256] = {};
  pcre2_get_error_message(error, message, sizeof message);
  return reinterpret_cast<const char*>(message);
}

}  // namespace

struct Pattern::Compiled {
  std::string expression;
  Held<pcre2_code> code{nullptr, pcre2_code_free};
  Held<pcre2_match_context> limits{pcre2_match_context_create(nullptr), pcre2_match_context_free};
};

Pattern::Pattern(std::string_view expression) {
  auto compiled = std::make_shared<Compiled>();
  compiled->expression = expression;
  int error = 0;
  PCRE2_SIZE place = 0;
  // With PCRE2_MATCH_INVALID_UTF, malformed UTF-8 in a searched text is no error; it just cannot
  // be part of a match.
  compiled->code.reset(pcre2_compile(bytesOf(expression), expression.size(), PCRE2_UTF | PCRE2_MATCH_INVALID_UTF,
                                     &error, &place, nullptr));
  if (!compiled->code) {
    throw std::invalid_argument('"' + compiled->expression + "\" is no regular expression: " + messageOf(error) +
                                " at " + std::to_string(place));
  }
  pcre2_set_match_limit(compiled->limits.get(), mostSteps);
  pcre2_set_heap_limit(compiled->limits.get(), mostKilobytes);
  compiled_ = std::move(compiled);
}

bool Pattern::isFoundIn(std::string_view text) const {
  // Made for each call, as a search writes to it. One pair is enough, since only the fact of a
  // match counts.
  Held<pcre2_match_data> match{pcre2_match_data_create(1, nullptr), pcre2_match_data_free};
  int result =
      pcre2_match(compiled_->code.get(), bytesOf(text), text.size(), 0, 0, match.get(), compiled_->limits.get());
  // No match is an ordinary answer, but reaching a limit is not, and must not pass for false.
  if (result < 0 && result != PCRE2_ERROR_NOMATCH)
    throw std::runtime_error("the search for \"" + compiled_->expression + "\" was given up: " + messageOf(result));
  return result >= 0;
}

}  // namespace ladle
