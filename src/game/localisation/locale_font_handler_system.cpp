/*
 * Settles the language when the session loads and afterwards puts the matching font in front at
 * each change. Load ensures the bundles already on the device, subscribes to locale changes, and
 * then either fetches the font named by the preference or treats the current language as newly
 * selected. OnLocaleChanged passes languages that have a font row on to AddFallbackFont. That
 * method selects languages itself and so leads back into OnLocaleChanged; currentLocale_ is what
 * ends this circle.
 */
#include "game/localisation/locale_font_handler_system.hpp"

#include <stdexcept>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "foundation/logging/logger.hpp"
#include "game/localisation/download_ui.hpp"
#include "game/localisation/fallback_fonts.hpp"
#include "game/localisation/locale_font_download_manager.hpp"
#include "kernel/waits.hpp"

namespace ladle::inline localisation {

LocaleFontHandlerSystem::LocaleFontHandlerSystem(const LocaleFontTable& table, FallbackFonts& fonts,
                                                 LocaleFontDownloadManager& downloads,
                                                 zeph::LocalizationUtils& localization, const Preferences& preferences,
                                                 const Device& device, zeph::IZephLogger& logger)
    : table_(table),
      fonts_(fonts),
      downloads_(downloads),
      localization_(localization),
      preferences_(preferences),
      device_(device),
      logger_(logger),
      currentLocale_(table.defaultLocale) {}

void LocaleFontHandlerSystem::Dispose() {
  disposal_.cancel();
  listening_.end();
}

Task<> LocaleFontHandlerSystem::Load() {
  if (listening_.isActive()) co_return;  // the player is asked once a session
  try {
    // Comes before the subscription, so if it throws, listening_ is still inactive and a later
    // Load begins again.
    co_await downloads_.EnsureAllDownloadedFontBundles();
    // Must be in place before BringFont, whose selection of the new language has to reach
    // OnLocaleChanged for the font to be put in front.
    listening_ = localization_.SubscribeOnLocaleChanged([this](const Locale& next) { OnLocaleChanged(next.code); });
    const std::string missing = preferences_.text(DeviceLocaleKey);
    // The preference holds a language code only while that language's font is missing; the marker
    // means that there is nothing to fetch.
    if (!missing.empty() && missing != DeviceLocaleExistsString)
      co_await BringFont(localization_.GetLocale(missing).code);
    else
      OnLocaleChanged(localization_.GetCurrentLocale().code);
  } catch (const std::exception& failure) {
    logger_.E(std::string("Exception at LocaleFontHandlerSystem.Initialize_Async: ") + failure.what());
  }
}

Task<> LocaleFontHandlerSystem::BringFont(std::string locale) {
  bool isThere = downloads_.IsLocaleDownloaded(locale);
  // Load catches this and logs it. No language is selected then, so the current one stays.
  if (!isThere && !device_.isOnline())
    throw IDownloadUI::FontException(IDownloadUI::FontExceptionCode::NoInternet, "Internet is not reachable");
  // DownloadFont may wait long for the player and has no token for that wait, so disposal is
  // attached here.
  if (!isThere) isThere = co_await downloads_.DownloadFont(locale, IsInitialDownload::Yes).endedBy(disposal_.token());
  localization_.SetCurrentLocale(isThere ? locale : table_.defaultLocale);
}

void LocaleFontHandlerSystem::OnLocaleChanged(const std::string& locale) {
  const LocaleIdentifierFontPair* row = table_.Find(locale);
  if (!row) {
    // Recorded although no font is involved: after "ja", then "fr" without a row, then "ja" again,
    // AddFallbackFont must see a change and not return early.
    currentLocale_ = locale;
    return;
  }
  if (!downloads_.IsLocaleDownloaded(locale)) {
    throw std::runtime_error("Trying to change locale while font bundle is not loaded: " +
                             localization_.GetLocale(locale).name);
  }
  AddFallbackFont(row->fontName, locale).forget();
}

/// Selects the default language and this one again, within one frame, so that whoever has measured a text does it anew.
Task<> LocaleFontHandlerSystem::AddFallbackFont(std::string fontName, std::string locale) {
  auto isSelected = [this](const std::string& code) { return localization_.GetCurrentLocale().code == code; };
  try {
    if (!fonts_.Has(fontName)) co_await downloads_.EnsureFontBundleSilent(fontName);
    fonts_.Append(fontName);
    // Asked only after the loading, during which the player may have selected something else. The
    // font has been appended by then and stays available as a fallback either way.
    if (currentLocale_ == locale || !isSelected(locale)) co_return;
    fonts_.Prefer(fontName);

    co_await endOfFrame(disposal_.token());  // all have heard of the change that led here
    // Asked again because the frame's end is another wait: a second run for the same language may
    // have finished meanwhile, or the selection may have moved on.
    if (currentLocale_ == locale || !isSelected(locale)) co_return;
    localization_.SetCurrentLocale(table_.defaultLocale);
    // Has to stand between the two selections. The first one makes OnLocaleChanged write the
    // default language here, and the second must find its own language already noted, or
    // AddFallbackFont would start another round.
    currentLocale_ = locale;
    localization_.SetCurrentLocale(locale);
  } catch (const std::exception& failure) {
    logger_.E(std::string("Exception at LocaleFontHandlerSystem.AddFallbackFont_Async: ") + failure.what());
  }
}

}  // namespace ladle::inline localisation
