/*
 * Keeps four unit suffixes in the player's language and lends them to TimeSpanToStringConverter
 * for each of its three forms. Start waits for the current locale, sets off a first Refresh and
 * then subscribes, so that later changes run Refresh again. Until the texts arrive the default
 * letters serve, so converting never waits.
 */
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"

#include "foundation/errors/component_exception.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline localization {
namespace {

struct LocalizedTimespanToStringConverterException : ComponentException {
  LocalizedTimespanToStringConverterException(std::string_view message, int errorCode)
      : ComponentException("LocalizedTimespanToStringConverter", message, errorCode) {}
};

}  // namespace

void LocalizedTimeSpanToStringConverter::Dispose() {
  // Ends the wait in Start as well as a running Refresh, since both hold a token of this source.
  refreshing_.cancel();
  listening_.end();
}

Task<> LocalizedTimeSpanToStringConverter::Start() {
  try {
    auto locale = co_await localization_.GetCurrentLocaleAsync().endedBy(refreshing_.token()).quietly();
    // The outer optional is empty when this converter ended the wait, the inner one when
    // LocalizationUtils was disposed.
    if (locale && *locale) {
      Refresh(**locale).forget();
      listening_ = localization_.SubscribeOnLocaleChanged([this](const Locale& next) { Refresh(next).forget(); });
    }
  } catch (const std::exception& failure) {
    logger_.E("Exception at {0}.Initialize_Async: {1}", {classOf(*this).fullName, failure.what()},
              std::make_exception_ptr(LocalizedTimespanToStringConverterException(failure.what(), 0)));
  }
  // Also set after a failure or an ended wait; the units then stay as they were.
  isInitialized_ = true;
}

Task<> LocalizedTimeSpanToStringConverter::Refresh(Locale locale) {
  // The new source is in place before the old one is cancelled. That ends a Refresh still waiting
  // for the former language, which could otherwise write its suffixes over the newer ones.
  std::exchange(refreshing_, CancelSource()).cancel();
  auto suffix = [this, &locale, token = refreshing_.token()](const char* key) {
    return localization_.GetTranslationTask("Universal UI Table", key, locale, token);
  };
  seconds_ = co_await suffix("FSP_secondLetter");
  minutes_ = co_await suffix("FSP_minuteLetter");
  hours_ = co_await suffix("hour");
  days_ = co_await suffix("FSP_dayLetter");
}

std::string LocalizedTimeSpanToStringConverter::ConvertToString(std::chrono::microseconds timeSpan) const {
  return TimeSpanToStringConverter::ConvertToString(timeSpan, Suffixes());
}

std::string LocalizedTimeSpanToStringConverter::ConvertToStringLimited(std::chrono::microseconds timeSpan,
                                                                       int countLimit) const {
  return TimeSpanToStringConverter::ConvertToStringLimited(timeSpan, countLimit, Suffixes());
}

std::string LocalizedTimeSpanToStringConverter::ConvertToStringAnchoredToMax(std::chrono::microseconds timeSpan,
                                                                             int countLimit) const {
  return TimeSpanToStringConverter::ConvertToStringAnchoredToMax(timeSpan, countLimit, Suffixes());
}

}  // namespace ladle::zeph::inline localization
