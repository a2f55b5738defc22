#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/string_tables.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline localization {

class ILocalizationWorldIDGetter {
 public:
  virtual ~ILocalizationWorldIDGetter() = default;
  virtual std::string GetActiveWorldID() = 0;
};

/// The player's language and the texts in it, for code. There is one for the universe and all its worlds. A Label
/// with a key needs none of this: it follows the language by itself.
class LocalizationUtils final : public Lifetime, public IDisposable {
 public:
  using OnTranslated = std::function<void(const std::string& text)>;

  /// Without a getter, no text is ever too late.
  INJECTED(LocalizationUtils, (StringTables & tables, ILocalizationWorldIDGetter* worldIDGetter))
      : tables_(tables), worldIDGetter_(worldIDGetter) {}
  void Dispose() override { disposal_.cancel(); }

  /// Called with the new locale after each change.
  Subscription SubscribeOnLocaleChanged(std::function<void(const Locale&)> subscriber);

  const Locale& GetCurrentLocale() const { return tables_.locale(); }
  /// Once the tables are ready; none if this is disposed before.
  Task<std::optional<Locale>> GetCurrentLocaleAsync();
  /// Throws where the game does not speak it, like all that takes an identifier.
  const Locale& GetLocale(std::string_view localeIdentifier) const;
  void SetCurrentLocale(const Locale& locale) { SetCurrentLocale(locale.code); }
  void SetCurrentLocale(std::string_view localeIdentifier);

  // At once. A text that no language has is its key in brackets.
  std::string GetTranslation(std::string_view fromTable, std::string_view fromKey) const;
  std::string GetTranslation(std::string_view fromTable, std::string_view fromKey, const Locale& locale) const;
  std::string GetTranslation(std::string_view fromTable, std::string_view fromKey,
                             std::string_view localeIdentifier) const;

  // When the tables are ready, which is mostly at once.
  Task<std::string> GetTranslationTask(std::string fromTable, std::string fromKey, CancelToken token = {});
  Task<std::string> GetTranslationTask(std::string fromTable, std::string fromKey, Locale locale,
                                       CancelToken token = {});
  /// A text that comes later is dropped when `asker` has ended, or when the player is no longer in the world that is
  /// named, or else was active.
  void GetTranslationAsync(const Lifetime& asker, std::string fromTable, std::string fromKey, OnTranslated onComplete,
                           std::optional<std::string> currentWorldId = {});
  void GetTranslationAsync(const Lifetime& asker, std::string fromTable, std::string fromKey, const Locale& locale,
                           OnTranslated onComplete, std::optional<std::string> currentWorldId = {});

 private:
  Task<> Deliver(Task<std::string> lookup, CancelToken asker, std::optional<std::string> worldID,
                 OnTranslated onComplete);
  std::string ActiveWorldID() const { return worldIDGetter_ ? worldIDGetter_->GetActiveWorldID() : ""; }

  StringTables& tables_;
  ILocalizationWorldIDGetter* worldIDGetter_;
  CancelSource disposal_;
};

}  // namespace ladle::zeph::inline localization
