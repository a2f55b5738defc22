#pragma once
#include "engine/forward.hpp"
#include "game/localisation/locale_font_table.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::inline localisation {

/// What the start needs of languages. Throws for a font table that has one twice.
class ProjectLocalizationInstaller final : public Installer {
 public:
  INJECTED(ProjectLocalizationInstaller, (Content & content));
  void Install(Container& container) override;

 private:
  LocaleFontTable table_;
};

/// Texts, times and fonts, for the universe.
class LocalizationInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::inline localisation
