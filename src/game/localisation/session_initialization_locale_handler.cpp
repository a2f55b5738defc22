/*
 * Lends the start the default language and gives the player's own back once its font is loaded.
 * The first step works out deviceLocale_ and selects the default if that language has a font row.
 * LoadDeviceLocaleIfDownloaded relies on this value and so must come later; it records in the
 * preferences whether the font is missing and, if it is on the device, starts loading it without
 * waiting.
 */
#include "game/localisation/session_initialization_locale_handler.hpp"

#include <stdexcept>

#include "engine/device/preferences.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/localisation/fallback_fonts.hpp"

namespace ladle::inline localisation {
namespace {

// Not thrown here, only wrapped for the logger so that the entry carries a code.
struct LocalizationHandleException : zeph::ComponentException {
  LocalizationHandleException(std::string_view text, int code)
      : ComponentException("One of localization handlers", text, code) {}
};

}  // namespace

SessionInitializationLocaleHandler::SessionInitializationLocaleHandler(const LocaleFontTable& table,
                                                                       StringTables& texts, FallbackFonts& fonts,
                                                                       Preferences& preferences,
                                                                       zeph::IAssetProvider& assets,
                                                                       zeph::IZephLogger& logger)
    : table_(table), texts_(texts), fonts_(fonts), preferences_(preferences), assets_(assets), logger_(logger) {}

Task<std::optional<Locale>> SessionInitializationLocaleHandler::GetCurrentLocaleAsync() {
  co_return co_await texts_.localeWhenReady().endedBy(disposal_.token()).quietly();
}

Task<> SessionInitializationLocaleHandler::SwitchToDefaultLocaleIfDeviceLocaleShouldBeLoaded() {
  try {
    auto locale = co_await GetCurrentLocaleAsync();
    if (!locale || isDefaultBorrowed_) co_return;  // a start that broke off has chosen this one, not the player
    const std::string chosen = preferences_.text(ChosenLocaleKey);
    // A stored choice counts only if the string tables know it. With "ja" chosen, "en" selected
    // and a row for "ja", deviceLocale_ becomes "ja" and the default counts as borrowed, yet
    // nothing is selected because "en" is spoken already.
    deviceLocale_ = texts_.find(chosen) ? chosen : locale->code;
    isDefaultBorrowed_ = table_.Find(deviceLocale_) != nullptr;
    const std::string& spoken = isDefaultBorrowed_ ? table_.defaultLocale : deviceLocale_;
    if (spoken != locale->code) SetCurrentLocale(spoken);
  } catch (const std::exception& failure) {
    const std::string text =
        "Exception at SessionInitializationLocaleHandler.SwitchToDefaultLocaleIfDeviceLocaleShouldBeLoaded: " +
        std::string(failure.what());
    logger_.E(text, {}, std::make_exception_ptr(LocalizationHandleException(text, 141)));
  }
}

void SessionInitializationLocaleHandler::LoadDeviceLocaleIfDownloaded() {
  isDefaultBorrowed_ = false;
  const LocaleIdentifierFontPair* row = table_.Find(deviceLocale_);
  // A language without a row is never missing, so it gets the marker too.
  const bool isMissing = row && !assets_.BundleGroupIsLoadedOrDownloaded(row->bundleName);
  // Written in both cases: the marker must replace a code left by an earlier start, or
  // LocaleFontHandlerSystem would try to fetch that font again.
  preferences_.set(DeviceLocaleKey, isMissing ? deviceLocale_ : DeviceLocaleExistsString);
  if (row && !isMissing) LoadDownloadedFont(*row).forget();
}

// Takes a copy of the row, as nobody awaits this task and it goes on after its caller has
// returned.
Task<> SessionInitializationLocaleHandler::LoadDownloadedFont(LocaleIdentifierFontPair row) {
  auto loading = assets_.EnsureBundleGroupIsLoaded(row.bundleName, {});
  co_await loading->GetAwaiter(disposal_.token());
  if (!loading->Success()) {
    logger_.I("Loading Locale Font Bundle: {0} failed. Falling back to default locale({1}).",
              {row.bundleName, table_.defaultLocale});
    co_return SetCurrentLocale(table_.defaultLocale);
  }
  // The font goes in front before the language is selected, so that texts renewed by the selection
  // already find their glyphs.
  fonts_.Append(row.fontName);
  fonts_.Prefer(row.fontName);
  SetCurrentLocale(row.locale);
}

}  // namespace ladle::inline localisation
