/*
 * Compares the text tables of all languages with each other and checks the labels in prefabs
 * against them. The first locale serves as the original: keys are compared in both directions, and
 * placeholders for keys that both sides have. Labels may show icons and amounts directly, but
 * words have to come through a key, which is then looked up in its table or in those of the worlds
 * where the label can stand.
 */
#include <algorithm>
#include <set>

#include "app/checker/prefab_rules.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/paint/markup.hpp"
#include "kernel/text.hpp"
#include "kernel/utf8.hpp"

namespace ladle {
namespace {

/// "{0} {name}", each once and in order.
std::string placeholders(std::string_view text) {
  // The set sorts and drops repeats, so a translation may reorder or repeat its placeholders:
  // "{name}, {0} of {0}" gives "{0} {name}".
  std::set<std::string> found;
  // Each round cuts the text just behind the brace it found, so the loop ends, and a brace that is
  // never closed adds nothing.
  for (std::size_t open; (open = text.find('{')) != text.npos; text.remove_prefix(open + 1))
    if (std::size_t close = text.find('}', open); close != text.npos)
      found.emplace(text.substr(open, close - open + 1));
  return found.empty() ? "none" : join({found.begin(), found.end()}, " ");
}

void checkIcons(Rules& rules, const JsonNode& text) {
  // An icon that reads as a whole number is not looked up by name.
  for (const TextSpan& span : readMarkup(text.text()))
    if (!span.icon.empty() && !fromText<int>(span.icon)) rules.icon(span.icon, text);
}

/// Two letters in a row, unless they end an amount as in "1.5aa"; or any Japanese.
bool hasWords(std::string_view markup) {
  for (const TextSpan& span : readMarkup(markup)) {
    // Counted anew for each span, so letters on two sides of a markup boundary do not make a word.
    int letters = 0;
    bool endsAmount = false;
    for (std::size_t at = 0; at < span.text.size();) {
      const char32_t c = utf8::next(span.text, at);
      if (c >= U'ぁ' && c <= U'鿿') return true;
      // The signs for times and divided by lie in the middle of the accented letters' range.
      const bool isAccented = c >= U'À' && c <= U'ſ' && c != U'×' && c != U'÷';
      const bool isLetter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || isAccented;
      letters = isLetter ? letters + 1 : 0;
      // Set only by characters that are not letters, so it remembers what stood before the current
      // run. In "1.5aa" the 5 sets it and two letters pass; a third would make a word. In "5 aa"
      // the space clears it, and two letters are enough.
      if (!isLetter) endsAmount = c >= '0' && c <= '9';
      if (letters >= (endsAmount ? 3 : 2)) return true;
    }
  }
  return false;
}

/// Every language has the texts of the default one and no others, with the same places to fill.
const Rule languages([](Rules& rules) {
  const std::vector<Locale> locales = ContentTexts(rules.content()).locales();
  const std::string& first = locales.front().code;
  const Rules::Texts& originals = rules.texts(first);
  for (const Locale& locale : locales) {
    const Rules::Texts& texts = rules.texts(locale.code);
    // Finds keys that this language lacks; the loop after it finds those that the first language
    // lacks.
    for (auto& [key, original] : originals)
      rules.need(texts.contains(key), original, "texts/" + locale.code + " lacks \"" + key + "\"");
    for (auto& [key, text] : texts) {
      rules.need(text.kind() == JsonNode::Kind::Text, text, "\"" + key + "\" is no text");
      checkIcons(rules, text);
      auto original = originals.find(key);
      rules.need(original != originals.end(), text, "texts/" + first + " lacks \"" + key + "\"");
      // Without an original there are no placeholders to compare with.
      if (original == originals.end()) continue;
      const std::string own = placeholders(text.text()), wanted = placeholders(original->second.text());
      rules.need(own == wanted, text, "its placeholders are " + own + ", but in " + first + " " + wanted);
    }
  }
});

const ComponentRule labels("Label", [](Rules& rules, const WrittenComponent& label) {
  for (auto field : {"text", "fixed", "sample"}) checkIcons(rules, label.fields[field]);
  const JsonNode &text = label.fields["text"], &key = label.fields["key"];
  rules.need(!hasWords(text.text()), text,
             "words belong in the tables: give \"" + std::string(text.text()) +
                 "\" a \"key\", or write it as \"sample\" if code replaces it, as \"fixed\" if no language does");
  if (key.text().empty()) return;
  // A key with a table of its own is looked up once, as written. The alias stands for the table of
  // whichever world is shown, so it has to be resolved for each world in question.
  if (TextKey::parse(key.text()).table != WorldTable::alias) return rules.textKey(std::string(key.text()), key);
  // What is not one world's own may stand in any.
  for (auto& world : rules.worlds()) {
    // A label under worlds/ is held only to the world whose folder it lies in, while one elsewhere
    // needs its key in the table of every world.
    if (label.prefab.starts_with("worlds/") && !liesIn(label.prefab, world)) continue;
    rules.textKey(WorldTable::of(world).name + "/" + std::string(TextKey::parse(key.text()).key), key);
  }
});

}  // namespace
}  // namespace ladle
