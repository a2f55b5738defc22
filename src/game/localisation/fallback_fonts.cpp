/*
 * Adds the fonts of languages to the shared list of fallbacks and can move one to its front. A
 * font must be appended before it can be preferred. The destructor restores the list found at the
 * start, if anything was added.
 */
#include "game/localisation/fallback_fonts.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/paint/font_asset.hpp"
#include "engine/paint/fonts.hpp"
#include "foundation/assets/asset_provider.hpp"

namespace ladle::inline localisation {

FallbackFonts::FallbackFonts(Fonts& fonts, zeph::IAssetProvider& assets)
    : fonts_(fonts), assets_(assets), original_(fonts.fallbacks()) {}

FallbackFonts::~FallbackFonts() {
  if (!files_.empty()) fonts_.setFallbacks(original_);
}

void FallbackFonts::Append(const std::string& fontName) {
  if (Has(fontName)) return;
  auto font = assets_.Load<FontAsset>(fontName);
  assets_.ReleaseAsset(fontName);  // the typefaces hold the file from here on
  if (!font) throw std::runtime_error("there is no font " + fontName);

  auto names = fonts_.fallbacks();
  names.push_back(font->file.string());
  fonts_.setFallbacks(names);
  // Reads the list back to see whether the font was taken. Its name is noted only afterwards, so
  // Has stays false after a failure.
  if (fonts_.fallbacks() != names) throw std::runtime_error("the font " + fontName + " cannot be read");
  files_[fontName] = names.back();
}

void FallbackFonts::Prefer(const std::string& fontName) {
  auto names = fonts_.fallbacks();
  // Throws for a font that was never appended.
  auto place = std::ranges::find(names, files_.at(fontName));
  if (place == names.begin() || place == names.end()) return;
  // With a, b, c and c preferred, the order becomes c, b, a.
  std::swap(*place, names.front());
  fonts_.setFallbacks(names);
}

}  // namespace ladle::inline localisation
