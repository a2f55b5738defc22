/*
 * Turns a language code or a font name into a row of the font table, and the row's bundle into
 * calls on the asset provider. DownloadFont goes by way of the player: it builds a question, hands
 * it to the download UI and waits for the outcome. The Ensure methods go straight to the provider
 * without asking. disposal_ ends the waits for translations and for load trackers, whereas the
 * wait for the UI takes no token, so a caller who must break it off does so on the returned task.
 */
#include "game/localisation/locale_font_download_manager.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "foundation/logging/logger.hpp"
#include "game/localisation/download_ui.hpp"

namespace ladle::inline localisation {

bool LocaleFontDownloadManager::IsBundleDownloaded(const std::string& bundleIdentifier) const {
  return assets_.BundleGroupIsLoadedOrDownloaded(bundleIdentifier);
}

bool LocaleFontDownloadManager::IsLocaleDownloaded(const std::string& locale) const {
  const LocaleIdentifierFontPair* row = table_.Find(locale);
  return !row || IsBundleDownloaded(row->bundleName);
}

// The locale is taken by value because the coroutine still reads it after its first suspension,
// when a caller's temporary would be gone.
Task<bool> LocaleFontDownloadManager::DownloadFont(std::string locale, IsInitialDownload isInitialDownload) {
  const LocaleIdentifierFontPair* row = table_.Find(locale);
  if (!row) throw std::invalid_argument("there is no font to download for " + locale);
  std::string question = co_await GetQuestionLocalization(*row, localization_.GetCurrentLocale().code);
  // With "en" selected and "ja" to be fetched, the Japanese question stands first and the English
  // one follows on a new line at size 32.
  if (isInitialDownload == IsInitialDownload::Yes)  // he may read only the language that he is to get
    question = co_await GetQuestionLocalization(*row, locale) + "<br><size=32>" + question;
  downloadUI_.StartDownload({.bundleId = row->bundleName,
                             .isInitialDownload = isInitialDownload == IsInitialDownload::Yes,
                             .locale = locale,
                             .downloadSprite = row->flagSprite,
                             .questionLabelString = std::move(question)});
  co_return co_await downloadUI_.WaitUntilDownloadComplete();
}

Task<std::string> LocaleFontDownloadManager::GetQuestionLocalization(LocaleIdentifierFontPair fontInfo,
                                                                     std::string locale) {
  const CancelToken token = disposal_.token();
  const Locale reader = localization_.GetLocale(locale);
  std::string question =
      co_await localization_.GetTranslationTask("Universal UI Table", "DL_LangMessage", reader, token);
  // Looked up for the same reader as the sentence, so that the language's name fits the text it is
  // put into.
  std::string language = co_await localization_.GetTranslationTask("Universal Content Table",
                                                                   fontInfo.languageNameLocalizationKey, reader, token);
  co_return fillText(question, {{"LanguageName", language}});
}

Task<> LocaleFontDownloadManager::EnsureFontBundleSilent(std::string fontName) {
  try {
    auto& rows = table_.fontAddressesForLocales;
    // The first row with this font decides: if several languages share a font, the bundle of the
    // earliest row is the one loaded.
    auto row = std::ranges::find(rows, fontName, &LocaleIdentifierFontPair::fontName);
    if (row == rows.end()) throw std::invalid_argument("no language has the font " + fontName);
    if (!co_await Ensure(row->bundleName))
      throw std::runtime_error("Download Tracker of " + row->bundleName + " completed unsuccessful.");
  } catch (const std::exception& failure) {
    logger_.E(std::string("Exception at LocaleFontDownloadManager.DownloadBundle: ") + failure.what());
  }
}

Task<> LocaleFontDownloadManager::EnsureAllDownloadedFontBundlesExceptThis(std::string locale) {
  const LocaleIdentifierFontPair* excepted = table_.Find(locale);
  for (const LocaleIdentifierFontPair& row : table_.fontAddressesForLocales) {
    // Bundles are compared, not languages, so a row that shares the excepted row's bundle is
    // passed over as well. If Find has no row, excepted is null and no bundle is excepted. Bundles
    // not yet on the device are skipped, since loading them here would download them without a
    // question.
    if ((excepted && row.bundleName == excepted->bundleName) || !IsBundleDownloaded(row.bundleName)) continue;
    if (!co_await Ensure(row.bundleName))
      throw std::runtime_error("Exception while ensuring FontBundle: " + row.bundleName);
  }
}

Task<bool> LocaleFontDownloadManager::Ensure(std::string bundleIdentifier) {
  // A bundle that is merely on the device is not enough for this shortcut; it still goes through a
  // tracker to be loaded.
  if (assets_.BundleGroupIsFullyLoaded(bundleIdentifier)) co_return true;
  auto tracker = assets_.EnsureBundleGroupIsLoaded(bundleIdentifier, {});
  co_await tracker->GetAwaiter(disposal_.token());
  // The end of the wait says nothing about the result, since a tracker can also complete without
  // success.
  co_return tracker->Success();
}

}  // namespace ladle::inline localisation
