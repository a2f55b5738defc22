#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle {
class Dropdown;
}

namespace ladle::inline localisation {

class LocaleFontDownloadManager;
class LocaleFontHandlerSystem;

/// Lets the Dropdown beside it offer the game's languages. The game also starts in the chosen one from then on.
class TMPDropdownLocaleHelper final : public Component {
 public:
  /// Names all options in the player's language, and marks that one.
  void SetDropdownToCurrentLocale();
  /// Asks for its font first, where that is missing.
  void SelectLocale(int index);
  void SetAsCurrentLocale(const std::string& locale);
  void OnDownloadClicked(int index) { DownloadLocaleAsync(index).forget(); }
  bool ShouldIBeSelectable(int index) const;
  /// Throws where no option reads so.
  int GetMyIdx(const std::string& label) const;

 private:
  DESCRIBED(TMPDropdownLocaleHelper);
  void created() override;
  Task<> DownloadLocaleAsync(int index);
  void Choose(const std::string& locale);

  Ref<Dropdown> dropdown_;
  std::vector<std::string> mappedLocales_, tableKeys_;

  zeph::IZephLogger* logger_ = nullptr;
  zeph::LocalizationUtils* localization_ = nullptr;
  LocaleFontDownloadManager* downloads_ = nullptr;
  LocaleFontHandlerSystem* fonts_ = nullptr;
  Preferences* preferences_ = nullptr;
  Subscription following_;
  WANTS(TMPDropdownLocaleHelper, logger_, localization_, downloads_, fonts_, preferences_);
};

/// On each row of that list: shows a download button where the language's font is missing.
class SingleLocaleFontManager final : public Component {
 public:
  void SetSelectable(bool isSelectable);
  void OnDownloadClicked() { helper_->OnDownloadClicked(index_); }

 private:
  DESCRIBED(SingleLocaleFontManager);
  void created() override;

  Ref<Object> downloadPanel_;
  Ref<Label> labelText_;
  Ref<TMPDropdownLocaleHelper> helper_;
  int index_ = 0;
};

}  // namespace ladle::inline localisation
