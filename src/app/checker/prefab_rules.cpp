/*
 * Makes each prefab of the content in an empty scene and hands its written components to the rules
 * registered for their classes. A first pass over all prefabs notes which addresses are extended
 * or named by others. That decides whether a prefab is judged as a whole or as a part, and parts
 * are forgiven faults that only their surroundings could settle. Each rule sees the component's
 * text and the made object side by side.
 */
#include "app/checker/prefab_rules.hpp"

#include <algorithm>
#include <set>

#include "engine/prefab/prefabs.hpp"
#include "kernel/class.hpp"
#include "kernel/description.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

// Kept inside a function so that the list exists as soon as the first rule in any file adds
// itself, whatever order the files are initialised in.
std::vector<std::pair<std::string_view, ComponentRule::Check>>& componentRules() {
  static std::vector<std::pair<std::string_view, ComponentRule::Check>> all;
  return all;
}

// Looks at the type's own fields first and then up through its bases. Lists and pointers are
// peeled off layer by layer, so a list of texts counts as text; an unknown field does not.
bool holdsText(const Description& record, std::string_view field) {
  auto found = std::ranges::find(record.fields, field, &Field::name);
  if (found == record.fields.end()) return record.base && holdsText(record.base(), field);
  const Description* type = &found->type();
  while (type->list || type->pointer) type = type->list ? &type->list->item() : &type->pointer->item();
  return type->kind == Description::Kind::Text;
}

/// Makes every prefab once, without dependencies or hooks, since most things only work in their places.
class PrefabCheck {
 public:
  explicit PrefabCheck(Rules& rules) : rules_(rules), prefabs_(rules.content()) {}

  void run() {
    std::vector<std::string> all = rules_.content().list("");
    std::erase_if(all, [this](auto& address) { return !isPrefab(address); });
    // Has to be finished for all prefabs before the first check, because isPart() depends on what
    // any other prefab says.
    for (auto& address : all) noteUses(*rules_.content().document(address));
    // The content tells each fault once, so those that count for wholes alone must come up there first.
    for (auto& address : all)
      if (!isPart(address)) check(address, false);
    for (auto& address : all)
      if (isPart(address)) checkPart(address);
  }

 private:
  // A document counts by its shape or by its folder. Texts are ruled out first, as a table might
  // happen to have a key called "children".
  bool isPrefab(const std::string& address) {
    const JsonNode* text = rules_.content().document(address);
    if (!text || liesIn(address, "texts")) return false;
    return text->find("components") || text->find("children") || liesIn(address, "prefabs") ||
           liesIn(address, "screens") || liesIn(address, "scenes") || liesIn(address, "boot");
  }

  // Notes what this object and its children are built from: the prefab it extends and the whole
  // folder it takes children from.
  void noteUses(const JsonNode& object) {
    included_.emplace(object["extends"].text());
    if (auto* folder = object.find("childrenFrom"))
      for (auto& address : rules_.content().list(folder->text())) included_.insert(address);
    noteNames(object["components"]);
    for (auto& child : object["children"].items()) noteUses(child);
  }

  // Notes any text at any depth, without asking whether it is an address; isPart() later only
  // looks up real addresses among them.
  void noteNames(const JsonNode& fields) {
    named_.emplace(fields.text());
    for (auto& item : fields.items()) noteNames(item);
  }

  /// What is there to be built into others, unless a component makes it as it is.
  bool isPart(const std::string& address) const {
    // Being named by a component outweighs the rest: such a prefab is made as it stands and must
    // be whole.
    return !named_.contains(address) &&
           (included_.contains(address) || liesIn(address, "parts") || liesIn(address, "kit"));
  }

  /// Its references and calls may lead to what others add to it or around it: they are judged there.
  void checkPart(const std::string& address) {
    auto& faults = rules_.faults();
    // A count and not an iterator, because the check adds to this list and may move it. Faults
    // from before this mark belong to others and are left alone.
    const auto before = std::ssize(faults);
    check(address, true);
    auto leadsOutside = [](const std::string& fault) {
      return containsAny(fault, {" at \"", "the target of \"", "has a method \""});
    };
    faults.erase(std::remove_if(faults.begin() + before, faults.end(), leadsOutside), faults.end());
  }

  void check(const std::string& address, bool isInPart) {
    // A fresh scene for each prefab, so that none finds objects of another. The root is switched
    // off while it is being made.
    Owned<Scene> scene = makeOwned<Scene>("Check", &rules_.content());
    Object& made = prefabs_.make(address, *scene, nullptr, [](Object& root) { root.setActive(false); });
    // The resolved text includes what the prefab extends, so rules also see inherited fields.
    if (const JsonNode* text = prefabs_.resolved(address)) checkObject(JsonNode(*text), made, address, isInPart);
  }

  void checkObject(const JsonNode& text, Object& object, const std::string& address, bool isInPart) {
    for (auto& fields : text["components"].items()) {
      // Only the first word of the name is the class; what follows a space is not used here.
      const Class* type = findClass(split(fields.name(), ' ').front());
      if (!type || !type->description || fields.isNull()) continue;
      // A rule with an empty class name applies to every component, the others to their class and
      // those derived from it.
      for (auto [className, rule] : componentRules())
        if (className.empty() || type->is(className)) rule(rules_, {*type, fields, object, address, isInPart});
    }
    // Follows the objects that were really made and finds the text of each by its name.
    for (auto& child : object.children()) checkObject(text["children"][child->name()], *child, address, isInPart);
  }

  Rules& rules_;
  Prefabs prefabs_;
  // What others extend or take in as children, and every text written in a component.
  std::set<std::string> included_, named_;
};

const Rule prefabs([](Rules& rules) { PrefabCheck(rules).run(); });

}  // namespace

ComponentRule::ComponentRule(std::string_view className, Check check) {
  componentRules().emplace_back(className, check);
}

void WrittenComponent::eachText(const std::function<void(std::string_view, const JsonNode&)>& visit) const {
  for (auto& field : fields.items()) {
    // Numbers, flags and nested records are passed over by the type of the field, not by how the
    // value looks.
    if (!holdsText(*type.description, field.name())) continue;
    if (!field.text().empty()) visit(field.name(), field);
    for (auto& item : field.items())
      if (!item.text().empty()) visit(field.name(), item);
  }
}

}  // namespace ladle
