/*
 * Gives the console a command that switches the game to a named language, fetching that language's
 * font first if it is missing.
 */
#include "foundation/localisation/localization_utils.hpp"
#include "game/localisation/locale_font_download_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

Task<> Choose(zeph::LocalizationUtils& localization, Ref<LocaleFontDownloadManager> fonts, Locale locale) {
  // A font that is already here skips the download. If the download yields false, the present
  // language stays, so no text is set in a font that is missing.
  if (fonts->IsLocaleDownloaded(locale.code) || co_await fonts->DownloadFont(locale.code, IsInitialDownload::No))
    localization.SetCurrentLocale(locale);
}

const GameConsole::Operations operations{
    {"set-locale", "LANGUAGE",
     [](Container& world, GameConsole::Words& words) {
       auto& localization = world.get<zeph::LocalizationUtils>();
       const Locale& locale = localization.GetLocale(words.Text("LANGUAGE"));
       Choose(localization, world.get<LocaleFontDownloadManager>(), locale).forget();
     }},
};

}  // namespace
}  // namespace ladle::world
