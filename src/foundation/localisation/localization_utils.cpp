/*
 * Answers questions about the player's language and its texts by way of the shared StringTables.
 * Identifiers go through GetLocale, so an unknown one throws before a text is read or the language
 * changes. Lookups that may have to wait are tasks; the callback form runs them through Deliver,
 * which decides at the end whether the text is still wanted. Dispose ends the wait in
 * GetCurrentLocaleAsync, while lookups end by the token of whoever asked.
 */
#include "foundation/localisation/localization_utils.hpp"

#include <stdexcept>

#include "kernel/class.hpp"

namespace ladle::zeph::inline localization {

CLASS_SPACE("ZephPlugins.ZephLocalization")

Subscription LocalizationUtils::SubscribeOnLocaleChanged(std::function<void(const Locale&)> subscriber) {
  return tables_.localeChanged().add(std::move(subscriber));
}

Task<std::optional<Locale>> LocalizationUtils::GetCurrentLocaleAsync() {
  co_return co_await tables_.localeWhenReady().endedBy(disposal_.token()).quietly();
}

const Locale& LocalizationUtils::GetLocale(std::string_view localeIdentifier) const {
  if (const Locale* locale = tables_.find(localeIdentifier)) return *locale;
  throw std::runtime_error("Locale with identifier '" + std::string(localeIdentifier) +
                           "' do not exists. Could not set the new locale.");
}

void LocalizationUtils::SetCurrentLocale(std::string_view localeIdentifier) {
  tables_.select(GetLocale(localeIdentifier).code);
}

std::string LocalizationUtils::GetTranslation(std::string_view fromTable, std::string_view fromKey) const {
  return tables_.text(fromTable, fromKey);
}

std::string LocalizationUtils::GetTranslation(std::string_view fromTable, std::string_view fromKey,
                                              const Locale& locale) const {
  return tables_.text(fromTable, fromKey, locale.code);
}

std::string LocalizationUtils::GetTranslation(std::string_view fromTable, std::string_view fromKey,
                                              std::string_view localeIdentifier) const {
  return GetTranslation(fromTable, fromKey, GetLocale(localeIdentifier));
}

Task<std::string> LocalizationUtils::GetTranslationTask(std::string fromTable, std::string fromKey, CancelToken token) {
  // The current locale is copied here, at the call, so a language change during the wait does not
  // alter which text comes.
  return GetTranslationTask(std::move(fromTable), std::move(fromKey), GetCurrentLocale(), std::move(token));
}

// Takes the names and the locale by value, because the coroutine may go on after the caller's own
// are gone.
Task<std::string> LocalizationUtils::GetTranslationTask(std::string fromTable, std::string fromKey, Locale locale,
                                                        CancelToken token) {
  co_return co_await tables_.textWhenReady(fromTable, fromKey, locale.code).endedBy(token);
}

void LocalizationUtils::GetTranslationAsync(const Lifetime& asker, std::string fromTable, std::string fromKey,
                                            OnTranslated onComplete, std::optional<std::string> currentWorldId) {
  GetTranslationAsync(asker, std::move(fromTable), std::move(fromKey), GetCurrentLocale(), std::move(onComplete),
                      std::move(currentWorldId));
}

void LocalizationUtils::GetTranslationAsync(const Lifetime& asker, std::string fromTable, std::string fromKey,
                                            const Locale& locale, OnTranslated onComplete,
                                            std::optional<std::string> currentWorldId) {
  // The caller's locale is read here, before the call returns, so it need not outlive the wait.
  auto lookup = tables_.textWhenReady(std::move(fromTable), std::move(fromKey), locale.code);
  Deliver(std::move(lookup), asker.token(), std::move(currentWorldId), std::move(onComplete)).forget();
}

Task<> LocalizationUtils::Deliver(Task<std::string> lookup, CancelToken asker, std::optional<std::string> worldID,
                                  OnTranslated onComplete) {
  const bool isLate = !lookup.isDone();
  // Noted before the wait, since afterwards it would just be compared with itself. Asked in world
  // "a" with the player in "b" when the text comes, the text is dropped.
  if (isLate && !worldID) worldID = ActiveWorldID();
  std::string text = co_await std::move(lookup).endedBy(asker);
  // A lookup that was done at the call skips the world test, even for a named world. Without a
  // getter there is no active world to compare with, so a named one must not hold the text back.
  if (!isLate || !worldIDGetter_ || worldID == ActiveWorldID()) onComplete(text);
}

}  // namespace ladle::zeph::inline localization
