#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/localisation/locale_font_table.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::inline localisation {

class IDownloadUI;

enum class IsInitialDownload : bool { No, Yes };

/// Brings the fonts of languages to the device, after a question, and loads those that are there without one. Languages
/// are named by their codes.
class LocaleFontDownloadManager final : public Lifetime, public IDisposable {
 public:
  INJECTED(LocaleFontDownloadManager,
           (const LocaleFontTable& table, zeph::IZephLogger& logger, zeph::IAssetProvider& assets,
            zeph::LocalizationUtils& localization, IDownloadUI& downloadUI))
      : table_(table), logger_(logger), assets_(assets), localization_(localization), downloadUI_(downloadUI) {}
  void Dispose() override { disposal_.cancel(); }

  /// Also without a network: what is on the device stays the player's.
  bool IsBundleDownloaded(const std::string& bundleIdentifier) const;
  /// True for a language that needs no font.
  bool IsLocaleDownloaded(const std::string& locale) const;

  /// Whether the font is there afterwards. Throws for a language that needs none.
  Task<bool> DownloadFont(std::string locale, IsInitialDownload isInitialDownload);
  Task<std::string> GetQuestionLocalization(LocaleIdentifierFontPair fontInfo, std::string locale);

  /// A failure is only logged.
  Task<> EnsureFontBundleSilent(std::string fontName);
  /// One after the other; throws at the first that fails.
  Task<> EnsureAllDownloadedFontBundles() { return EnsureAllDownloadedFontBundlesExceptThis(""); }
  Task<> EnsureAllDownloadedFontBundlesExceptThis(std::string locale);

 private:
  Task<bool> Ensure(std::string bundleIdentifier);

  const LocaleFontTable& table_;
  zeph::IZephLogger& logger_;
  zeph::IAssetProvider& assets_;
  zeph::LocalizationUtils& localization_;
  IDownloadUI& downloadUI_;
  CancelSource disposal_;
};

}  // namespace ladle::inline localisation
