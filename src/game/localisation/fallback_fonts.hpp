#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline localisation {

/// The fonts of languages that have joined the fallbacks of the game's typeface. They stay there until the game ends.
class FallbackFonts final {
 public:
  INJECTED(FallbackFonts, (Fonts & fonts, zeph::IAssetProvider& assets));
  ~FallbackFonts();
  FallbackFonts(const FallbackFonts&) = delete;

  bool Has(const std::string& fontName) const { return files_.contains(fontName); }
  /// Behind the others, unless it is there. Its group must be loaded; throws when that has no such font.
  void Append(const std::string& fontName);
  /// Changes places with the first.
  void Prefer(const std::string& fontName);

 private:
  Fonts& fonts_;
  zeph::IAssetProvider& assets_;
  const std::vector<std::string> original_;
  std::map<std::string, std::string> files_;  // by name
};

}  // namespace ladle::inline localisation
