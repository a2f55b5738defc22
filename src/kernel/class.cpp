/*
 * Keeps one Class for each type that is asked for, and finds described ones by name. Static
 * objects in the sources put themselves on plain lists before main(); Registry::open() reads what
 * is new on them under its lock, and the lookups then work on its maps. Names and spaces come from
 * the compiler's type names, bases and offsets from its run-time type information. castTo() uses
 * those offsets to move between an object and its bases, on which calling methods and making
 * objects by name depend.
 */
#include "kernel/class.hpp"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>

#include <cxxabi.h>

#include "kernel/text.hpp"

namespace ladle {

namespace {

// Filled by objects that sources define, so before main() begins. A plain pointer needs no constructor of its own.
constinit const detail::KnownClass* firstClass = nullptr;
constinit const detail::KnownSpace* firstSpace = nullptr;
constinit const detail::KnownName* firstName = nullptr;
constinit const detail::KnownMethods* firstMethods = nullptr;

/// As C++ writes it, without template arguments and what stands in the way of reading: "ladle::economy::Purse".
std::string writtenName(const std::type_info& type) {
  std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                   &std::free);
  // This has to come before the cut below, which would otherwise stop at the blank inside
  // "(anonymous namespace)".
  std::string name = replaceAll(text ? text.get() : type.name(), "(anonymous namespace)::", "");
  // A mark that is not found gives npos, the largest value, so the size is what remains:
  // "ladle::Box<int>" becomes "ladle::Box", and a name without marks stays whole.
  name.resize(std::min({name.find('<'), name.find('*'), name.find(' '), name.size()}));
  return name;
}

struct Basic {
  const Description& (*table)();
  std::string_view name;
};
// std::int64_t is `long` on some platforms and `long long` on others, hence both rows. Where they
// differ, writtenName() cuts both to "long", so their common name is not reported as a twin.
const Basic basics[] = {
    {&describe<bool>, "System.Boolean"},
    {&describe<int>, "System.Int32"},
    {&describe<unsigned>, "System.UInt32"},
    {&describe<std::int64_t>, "System.Int64"},
    {&describe<long long>, "System.Int64"},
    {&describe<std::uint64_t>, "System.UInt64"},
    {&describe<unsigned long long>, "System.UInt64"},
    {&describe<short>, "System.Int16"},
    {&describe<unsigned short>, "System.UInt16"},
    {&describe<signed char>, "System.SByte"},
    {&describe<unsigned char>, "System.Byte"},
    {&describe<char>, "System.Char"},
    {&describe<float>, "System.Single"},
    {&describe<double>, "System.Double"},
    {&describe<std::string>, "System.String"},
};

struct FoundBase {
  const std::type_info* type;
  std::ptrdiff_t offset;  // where a virtual one's real offset is found, from the object's table of virtual functions
  bool isVirtual;
};

/// What the compiler noted down for its own casts.
std::vector<FoundBase> publicBases(const std::type_info& type) {
  // The compiler uses this form for exactly one base that is public, not virtual and at offset 0,
  // so there is nothing more to read.
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) return {{single->__base_type, 0, false}};
  std::vector<FoundBase> bases;
  if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (unsigned i = 0; i < several->__base_count; ++i) {
      auto& base = several->__base_info[i];
      if (base.__is_public_p()) bases.push_back({base.__base_type, base.__offset(), base.__is_virtual_p()});
    }
  }
  return bases;
}

class Registry {
 public:
  static Registry& instance() {
    static auto* only = new Registry;  // never destroyed: logs at the program's end still ask for names
    return *only;
  }

  // Brings the maps up to date and returns the lock, which the caller holds while it uses them.
  // The mutex is not recursive, so nothing that runs under it may call classOf() or findClass().
  // Spaces are read before classes, because a class gets its name once, when it is made, and would
  // miss a space that came later.
  std::unique_lock<std::mutex> open() {
    std::unique_lock lock(mutex_);
    for (auto* known = firstSpace; known != placed_; known = known->next) {
      std::string inside = writtenName(known->inside);
      // Keeps the namespace and drops the marker's own name: "ladle::economy::SpaceOfThisFolder"
      // leaves "ladle::economy::".
      spaces_.emplace_back(inside.substr(0, inside.rfind("::") + 2), known->text);
    }
    placed_ = firstSpace;
    for (auto* known = firstClass; known != indexed_; known = known->next) fresh_.push_back(known);
    indexed_ = firstClass;
    while (!fresh_.empty()) {
      // The list runs from newest to oldest, so taking from the back indexes the oldest first.
      // That matters for two classes of one full name, where the first keeps the entry.
      auto* known = fresh_.back();
      fresh_.pop_back();
      index(known->table());
    }
    for (auto* known = firstMethods; known != listed_; known = known->next) find(known->type).methods = known->methods;
    listed_ = firstMethods;
    return lock;
  }

  Class& find(const std::type_info& type) {
    auto& found = classes_[type];
    if (found) return *found;
    found = std::make_unique<Class>();
    // This refers to the Class on the heap, which stays where it is while the search for its bases
    // adds to the map.
    Class& made = *found;
    made.type = &type;
    name(made);
    for (auto& base : publicBases(type)) made.bases.push_back(&find(*base.type));
    return made;
  }

  const Class* find(std::string_view name) const {
    // A full name goes before a simple one. A simple name that two classes share finds neither,
    // since a choice between them would be arbitrary.
    if (auto full = byFullName_.find(name); full != byFullName_.end()) return full->second;
    auto [first, last] = byName_.equal_range(name);
    return first != last && std::next(first) == last ? first->second : nullptr;
  }

  std::vector<const Class*> all() const {
    std::vector<const Class*> classes;
    for (auto& [name, type] : byFullName_) classes.push_back(type);
    return classes;
  }
  const std::vector<std::string>& twins() const { return twins_; }

 private:
  Registry() {
    for (auto& basic : basics) index(basic.table());
  }

  void name(Class& type) {
    std::string written = writtenName(*type.type);
    std::string_view own = written, space;
    for (auto& basic : basics)
      if (*basic.table().type == *type.type) own = basic.name;
    for (auto& [inside, text] : spaces_) {
      // The part already cut off is `written` less `own`, so only a longer namespace replaces it,
      // and the longest wins in any order. For "ladle::economy::Purse", "ladle::" cuts 7
      // characters and "ladle::economy::" then cuts 16; the other way round, 7 is not more than 16
      // and is skipped.
      if (!written.starts_with(inside) || inside.size() <= written.size() - own.size()) continue;
      space = text;
      own = std::string_view(written).substr(inside.size());
    }
    if (own.starts_with("ladle::")) own.remove_prefix(7);
    type.fullName = space.empty() ? "" : std::string(space) + ".";
    type.fullName += replaceAll(std::string(own), "::", ".");
    // A name given by CLASS_NAME replaces the whole full name. `space` is emptied with it, so that
    // the space is taken anew from the last dot.
    for (auto* known = firstName; known; known = known->next)
      if (known->type == *type.type) type.fullName = known->text, space = {};

    // `name` and `space` are views into `fullName`, as are the keys of the maps, so it must not
    // change after this.
    std::string_view full = type.fullName;
    auto dot = full.rfind('.');
    type.name = full.substr(dot == full.npos ? 0 : dot + 1);
    // A known space is measured by its own length, since a nested class has more dots:
    // "World.Economy.Purse.Coin" has the name "Coin" but the space "World.Economy", not
    // "World.Economy.Purse".
    type.space = !space.empty() || dot == full.npos ? full.substr(0, space.size()) : full.substr(0, dot);
  }

  /// Enums have no object that makes them known, so they are found through the fields that use them.
  void index(const Description& table) {
    using Kind = Description::Kind;
    // Lists, pointers and maps get no entry here; only the types that they hold are followed.
    if (table.list) return index(table.list->item());
    if (table.pointer) return index(table.pointer->item());
    if (table.map) {
      index(table.map->key());
      return table.map->item ? index(table.map->item()) : void();
    }
    if (table.kind == Kind::Opaque || table.kind == Kind::Reference) return;
    Class& type = find(*table.type);
    // The table is noted before base and fields are visited, so a class that holds others of its
    // own kind ends the recursion here.
    if (type.description) return;
    type.description = &table;
    auto [other, isNew] = byFullName_.emplace(type.fullName, &type);
    if (isNew)
      byName_.emplace(type.name, &type);
    else if (writtenName(*other->second->type) != writtenName(*type.type))  // the same where one template made both
      twins_.push_back("Two classes have the name " + type.fullName);
    if (table.base) index(table.base());
    for (auto& field : table.fields) index(field.type());
  }

  std::mutex mutex_;
  // How far each list has been read; new entries stand in front.
  const detail::KnownSpace* placed_ = nullptr;
  const detail::KnownClass* indexed_ = nullptr;
  const detail::KnownMethods* listed_ = nullptr;
  std::vector<const detail::KnownClass*> fresh_;
  std::vector<std::pair<std::string, std::string_view>> spaces_;  // "ladle::economy::" and its text
  // Each Class is held by pointer, so the references given out stay valid when the map grows.
  std::unordered_map<std::type_index, std::unique_ptr<Class>> classes_;
  std::map<std::string_view, const Class*> byFullName_;
  std::multimap<std::string_view, const Class*> byName_;
  std::vector<std::string> twins_;
};

bool isDescribedBy(const Class& base, const Description* table) {
  for (; table; table = table->base ? &table->base() : nullptr)
    if (*table->type == *base.type) return true;
  return false;
}

// `type` remains the class under test while `above` climbs its bases. A base counts as forgotten
// when it has fields but is not on the chain of tables that starts at `type`. Above a reported
// base the search stops, so one omission is not repeated for that base's own bases.
void findForgotten(const Class& type, const Class& above, std::vector<std::string>& faults) {
  for (auto* base : above.bases) {
    bool hasFields = base->description && !base->description->fields.empty();
    if (hasFields && !isDescribedBy(*base, type.description))
      faults.push_back("The fields of " + type.fullName + " leave out those of its base " + base->fullName);
    else
      findForgotten(type, *base, faults);
  }
}

}  // namespace

namespace detail {

// Keeps the object's address in the list and takes no lock. The object must therefore last as long
// as the registry may read the list.
KnownClass::KnownClass(const Description& (*table)()) : table(table), next(firstClass) {
  firstClass = this;
}
KnownSpace::KnownSpace(const std::type_info& inside, std::string_view text)
    : inside(inside), text(text), next(firstSpace) {
  firstSpace = this;
}
KnownName::KnownName(const std::type_info& type, std::string_view text) : type(type), text(text), next(firstName) {
  firstName = this;
}

KnownMethods::KnownMethods(const std::type_info& type, std::span<const Method> methods)
    : type(type), methods(methods), next(firstMethods) {
  firstMethods = this;
}

}  // namespace detail

const Description& Description::Pointer::lookBehind(const void*& object) const {
  if (!dynamic) return item();
  const void* whole = object;
  // Object and table must fit each other, so `object` moves to the whole only once its class
  // proves to have a table. Otherwise it stays as it was and goes with the declared item's table.
  auto* table = classOf(dynamic(whole)).description;
  if (!table) return item();
  object = whole;
  return *table;
}

void Description::Pointer::clear(void* pointer) const {
  if (change)
    change(pointer, false);
  else if (own)
    own(pointer, nullptr);
  else
    accept(pointer, nullptr);
}

void* Description::Pointer::renew(void* pointer, const Description& type) const {
  if (change) return change(pointer, true);
  if (!type.make) return nullptr;
  void* made = type.make();
  // The owner holds the part that the pointer declares, which may begin further inside the object.
  // The shared owner still destroys the whole through `type.destroy`, while the caller gets the
  // whole, which fits `type`.
  void* seen = castTo(made, *type.type, *item().type);
  if (own)
    own(pointer, seen);
  else
    accept(pointer, std::shared_ptr<void>(std::shared_ptr<void>(made, type.destroy), seen));
  return made;
}

bool Class::is(std::string_view wanted) const {
  if (wanted == name || wanted == fullName) return true;
  return std::any_of(bases.begin(), bases.end(), [wanted](const Class* base) { return base->is(wanted); });
}

bool Class::is(const Class& other) const {
  // Comparing addresses is enough, since the registry makes one Class for each type.
  if (this == &other) return true;
  return std::any_of(bases.begin(), bases.end(), [&other](const Class* base) { return base->is(other); });
}

const Class& classOf(const std::type_info& type) {
  auto lock = Registry::instance().open();
  return Registry::instance().find(type);
}

BoundMethod findMethod(void* object, const Class& type, std::string_view name) {
  for (auto& method : type.methods)
    if (method.name == name) return {object, &method};
  // Own methods go first, so they hide inherited ones; then bases are searched in depth, in their
  // declared order. The object is moved to the base's part each time, because a method's `call`
  // casts the bare pointer straight to the class that lists it.
  for (auto* base : type.bases)
    if (auto found = findMethod(castTo(object, *type.type, *base->type), *base, name)) return found;
  return {};
}

const Class* findClass(std::string_view name) {
  auto lock = Registry::instance().open();
  return Registry::instance().find(name);
}

void* detail::makeNamed(std::string_view name, const std::type_info& base) {
  auto* found = findClass(name);
  // findClass() finds only classes that were indexed, so `description` is set here. It has also
  // released the lock again, which classOf() needs.
  if (!found || !found->is(classOf(base)) || !found->description->make) return nullptr;
  return castTo(found->description->make(), *found->type, base);
}

std::vector<std::string> classFaults() {
  std::vector<std::string> faults;
  auto lock = Registry::instance().open();
  faults = Registry::instance().twins();
  for (auto* type : Registry::instance().all())
    if (type->description->kind == Description::Kind::Record) findForgotten(*type, *type, faults);
  return faults;
}

void* castTo(void* object, const std::type_info& from, const std::type_info& to) {
  if (!object || from == to) return object;
  for (auto& base : publicBases(from)) {
    // For a virtual base this is a place in the table of virtual functions, whose address stands
    // at the object's start; the real distance is read from there. Distances add up on the way: a
    // base at 16 that has its own at 8 leads 24 bytes in.
    auto offset = base.offset;
    if (base.isVirtual)
      offset = *reinterpret_cast<const std::ptrdiff_t*>(*static_cast<const char* const*>(object) + offset);
    if (void* found = castTo(static_cast<char*>(object) + offset, *base.type, to)) return found;
  }
  return nullptr;
}

}  // namespace ladle
