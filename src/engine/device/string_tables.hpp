#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/text_key.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Content;

/// A language the game speaks.
struct Locale {
  std::string code;  // "de", "pt-BR"
  std::string name;  // in the language itself
  bool operator==(const Locale& other) const { return code == other.code; }
};

/// Puts the values into their places. Places without a value stay as they are, for whoever fills them later.
std::string fillText(std::string_view text, const TextArguments& arguments);

/// A text by the place it has in the tables, so that it can be shown in any language.
struct LocalisedText {
  std::string table, key;
  TextArguments arguments;
  DESCRIBED(LocalisedText);
};

/// Where the texts come from.
class TextSource {
 public:
  using Table = std::map<std::string, std::string, std::less<>>;

  virtual ~TextSource() = default;
  /// At least one; the first is the default.
  virtual std::vector<Locale> locales() = 0;
  /// Texts by key; none where there is no such table.
  virtual Table read(const std::string& table, const std::string& locale) = 0;
  /// When those who can wait get their answer; the others get it at once in any case.
  virtual Completion<> whenReady();
};

/// The texts that come with the game. "texts/locales.json" names the languages, the default one first, as in
/// {"en": "English"}; "texts/en/Menu.json" holds the texts of the table "Menu" by key, and each file in
/// "texts/en/Menu/" adds to them.
class ContentTexts final : public TextSource {
 public:
  explicit ContentTexts(Content& content) : content_(content) {}
  std::vector<Locale> locales() override;
  Table read(const std::string& table, const std::string& locale) override;

 private:
  Content& content_;
};

/// The game's texts by table and key, in the player's language.
///
/// A text that the language lacks is taken from the language without its country, then from the default one. A text
/// that none has shows as its key in brackets, and the console tells of it once. Tables are read when first needed.
class StringTables : public Lifetime {
 public:
  /// Starts with the locale closest to the one wished for: the same language first, else the default.
  StringTables(std::unique_ptr<TextSource> source, std::string_view wishedLocale);

  std::string text(std::string_view table, std::string_view key) const { return text(table, key, locale_->code); }
  std::string text(std::string_view table, std::string_view key, std::string_view locale) const;
  std::string text(const LocalisedText& text) const;
  /// Whether there is such a text in the player's language or in one that stands in for it.
  bool has(std::string_view table, std::string_view key) const { return findText(table, key, locale_->code); }
  /// The same in the time it takes. Without a locale it is the one selected now, not then.
  Task<std::string> textWhenReady(std::string table, std::string key, std::string locale = {});

  /// Shows the text now and again after each change of the locale, as long as the subscription lasts.
  Subscription follow(LocalisedText text, std::function<void(const std::string&)> show);

  const Locale& locale() const { return *locale_; }
  /// The selected locale, once the source is ready.
  Task<Locale> localeWhenReady();
  const std::vector<Locale>& locales() const { return locales_; }
  const Locale& defaultLocale() const { return locales_.front(); }
  /// None where the game does not speak it. The code must be the same.
  const Locale* find(std::string_view code) const;
  /// False where the game does not speak it. Nothing here remembers the choice for the next run.
  bool select(std::string_view code);
  /// As at the start.
  void selectClosest(std::string_view wished);
  /// Told after a change, with the new one.
  Event<const Locale&>& localeChanged() { return localeChanged_; }

 private:
  const std::string* findText(std::string_view table, std::string_view key, std::string_view locale) const;
  const std::string* look(std::string_view table, std::string_view key, std::string_view locale) const;

  std::unique_ptr<TextSource> source_;
  std::vector<Locale> locales_;
  const Locale* locale_;
  Event<const Locale&> localeChanged_;
  using Tables = std::map<std::string, TextSource::Table, std::less<>>;
  mutable std::map<std::string, Tables, std::less<>> tables_;  // by locale, then by name
  mutable std::set<std::string> missing_;                      // what the console was told of
};

}  // namespace ladle
