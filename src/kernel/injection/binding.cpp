/*
 * Fills in the Provider behind one line of an installer and answers under which types that
 * Provider is found. The calls of a line change fields and hand the Binding back, so nothing is
 * made here; the container reads the fields later. The central state is the list of faces: each is
 * a type key with the way that leads from the whole object to that type.
 */
#include "kernel/injection/binding.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/injection/provider.hpp"
#include "kernel/text.hpp"

namespace ladle {

namespace detail {

std::string spoken(std::string_view type) {
  return replaceAll(std::string(type), "ladle::", "");
}

bool Provider::isFoundAs(std::string_view wanted) const {
  return std::any_of(faces.begin(), faces.end(), [wanted](const Face& face) { return face.type == wanted; });
}

// A face without a base is reached by its convert function, or is the whole object itself. Null
// means that there is no such face.
void* Provider::as(std::string_view wanted, void* whole) {
  for (Face& face : faces) {
    if (face.type != wanted) continue;
    if (!face.base) return face.convert ? face.convert(whole) : whole;
    // Only the pointer for the shared object is remembered; objects made anew each have an address
    // of their own.
    if (whole != object) return castTo(whole, *info, *face.base);
    if (!face.seen) face.seen = castTo(whole, *info, *face.base);
    return face.seen;
  }
  return nullptr;
}

bool Provider::isWantedAtStart() const {
  if (isAnew || isFactory || isTakenBack) return false;
  return isEager || isFoundAs(typeKey<IInitializable>) || isFoundAs(typeKey<ITickable>) ||
         isFoundAs(typeKey<ILateTickable>) || isFoundAs(typeKey<IFixedTickable>) || isFoundAs(typeKey<IDisposable>);
}

}  // namespace detail

namespace {

// "IDisposable" counts as an interface, "Item" does not, since its second letter is small.
bool isInterface(const Class& type) {
  return type.name.size() > 1 && type.name[0] == 'I' && type.name[1] >= 'A' && type.name[1] <= 'Z';
}

// Goes up through classes that are no interfaces too, as theirs count as well; one reached by two
// ways is added once.
void addInterfaces(const Class& type, detail::Provider& provider) {
  for (const Class* base : type.bases) {
    std::string_view type = base->type->name();
    if (isInterface(*base) && !provider.isFoundAs(type)) provider.faces.push_back({type, nullptr, base->type});
    addInterfaces(*base, provider);
  }
}

}  // namespace

Binding& Binding::asInterfaces() {
  provider_->faces.clear();
  return andInterfaces();
}
Binding& Binding::andInterfaces() {
  std::size_t before = provider_->faces.size();
  if (provider_->info) addInterfaces(classOf(*provider_->info), *provider_);
  if (provider_->faces.size() == before)
    throw std::logic_error(detail::spoken(provider_->type) + " is bound to its interfaces but has none");
  return *this;
}
Binding& Binding::named(std::string name) {
  provider_->name = std::move(name);
  return *this;
}
Binding& Binding::onlyFor(AccessRule rule) {
  provider_->rule = rule;
  return *this;
}
Binding& Binding::atStart() {
  provider_->isEager = true;
  return *this;
}
Binding& Binding::anew() {
  provider_->isAnew = true;
  return *this;
}
Binding& Binding::order(int order) {
  provider_->order = order;
  return *this;
}

// Drops the face that add() gave for the class itself.
void Binding::findOnlyAs(const TypeKey& type, void* (*convert)(void*)) {
  provider_->faces.clear();
  findAlsoAs(type, convert);
}
void Binding::findAlsoAs(const TypeKey& type, void* (*convert)(void*)) {
  provider_->faces.push_back({type.code(), convert});
}
// The values are bare pointers into what keeper holds.
void Binding::give(std::shared_ptr<void> keeper, std::vector<void*> values) {
  provider_->keeper = std::move(keeper);
  provider_->given = std::move(values);
}
void Binding::makeBy(detail::Maker maker, bool isOwned) {
  provider_->maker = std::move(maker);
  provider_->isOwned = isOwned;
}

}  // namespace ladle
