#include "engine/device/string_tables.hpp"

#include <algorithm>

#include "engine/content/content.hpp"
#include "engine/content/spread.hpp"
#include "kernel/console.hpp"

namespace ladle {

FIELDS(LocalisedText, table, key, arguments)

namespace {

std::string_view languageOf(std::string_view code) {
  return code.substr(0, code.find('-'));
}

const Locale& closest(const std::vector<Locale>& locales, std::string_view wished) {
  for (auto& locale : locales)
    if (locale.code == wished) return locale;
  for (auto& locale : locales)
    if (languageOf(locale.code) == languageOf(wished)) return locale;
  return locales.front();
}

}  // namespace

std::string fillText(std::string_view text, const TextArguments& arguments) {
  std::string result;
  while (!text.empty()) {
    size_t open = std::min(text.find('{'), text.size());
    result += text.substr(0, open);
    text.remove_prefix(open);
    size_t close = text.find('}');
    if (close == text.npos) return result.append(text);
    auto name = text.substr(1, close - 1);
    auto given = std::find_if(arguments.begin(), arguments.end(), [name](auto& each) { return each.first == name; });
    size_t used = given == arguments.end() ? 1 : close + 1;
    result += given == arguments.end() ? text.substr(0, used) : given->second;
    text.remove_prefix(used);
  }
  return result;
}

Completion<> TextSource::whenReady() {
  Completion<> now;
  now.set();
  return now;
}

std::vector<Locale> ContentTexts::locales() {
  std::vector<Locale> locales;
  if (auto* document = content_.document("texts/locales.json"))
    for (auto& locale : document->items()) locales.push_back({locale.name(), std::string(locale.text())});
  if (locales.empty()) locales.push_back({"en", "English"});
  return locales;
}

TextSource::Table ContentTexts::read(const std::string& table, const std::string& locale) {
  std::string address = "texts/" + locale + "/" + table;
  Table texts;
  for (auto& problem : fromJson(texts, gather(content_, address + ".json", address + "/"))) content_.complain(problem);
  return texts;
}

StringTables::StringTables(std::unique_ptr<TextSource> source, std::string_view wishedLocale)
    : source_(std::move(source)), locales_(source_->locales()), locale_(&closest(locales_, wishedLocale)) {}

const std::string* StringTables::findText(std::string_view table, std::string_view key, std::string_view locale) const {
  for (auto code : {locale, languageOf(locale), std::string_view(defaultLocale().code)})
    if (auto* found = look(table, key, code)) return found;
  return nullptr;
}

std::string StringTables::text(std::string_view table, std::string_view key, std::string_view locale) const {
  if (auto* found = findText(table, key, locale)) return *found;
  std::string name = "[" + std::string(key) + "]";
  if (missing_.insert(name + std::string(table)).second)
    console::warn("no text " + name + " in the table \"" + std::string(table) + "\"");
  return name;
}

std::string StringTables::text(const LocalisedText& wanted) const {
  return fillText(text(wanted.table, wanted.key), wanted.arguments);
}

const std::string* StringTables::look(std::string_view name, std::string_view key, std::string_view locale) const {
  auto tables = tables_.find(locale);
  if (tables == tables_.end()) tables = tables_.emplace(locale, Tables()).first;
  auto table = tables->second.find(name);
  if (table == tables->second.end())
    table = tables->second.emplace(name, source_->read(std::string(name), std::string(locale))).first;
  auto text = table->second.find(key);
  return text == table->second.end() ? nullptr : &text->second;
}

Task<std::string> StringTables::textWhenReady(std::string table, std::string key, std::string locale) {
  if (locale.empty()) locale = locale_->code;
  co_await source_->whenReady();
  co_return text(table, key, locale);
}

Subscription StringTables::follow(LocalisedText wanted, std::function<void(const std::string&)> show) {
  show(text(wanted));
  return localeChanged_.add([this, wanted, show](const Locale&) { show(text(wanted)); });
}

Task<Locale> StringTables::localeWhenReady() {
  co_await source_->whenReady();
  co_return *locale_;
}

const Locale* StringTables::find(std::string_view code) const {
  auto place = std::find_if(locales_.begin(), locales_.end(), [code](auto& each) { return each.code == code; });
  return place == locales_.end() ? nullptr : &*place;
}

bool StringTables::select(std::string_view code) {
  const Locale* locale = find(code);
  if (!locale) return false;
  if (std::exchange(locale_, locale) != locale) localeChanged_(*locale);
  return true;
}

void StringTables::selectClosest(std::string_view wished) {
  select(closest(locales_, wished).code);
}

}  // namespace ladle
