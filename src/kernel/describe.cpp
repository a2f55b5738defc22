#include "kernel/describe.hpp"

#include <cstring>

#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle {

namespace {

using Kind = Description::Kind;

template <class T>
constexpr Description basic(Kind kind) {
  Description type = detail::whole<T>(kind);
  type.isSigned = std::is_signed_v<T>;
  return type;
}

template <class Stored>
void store(void* to, std::int64_t value) {
  auto stored = saturate<Stored>(value);
  std::memcpy(to, &stored, sizeof stored);
}

template <class Stored>
std::int64_t load(const void* from) {
  Stored stored;
  std::memcpy(&stored, from, sizeof stored);
  return static_cast<std::int64_t>(stored);
}

}  // namespace

#define LADLE_BASIC(T, kind)                             \
  template <>                                            \
  const Description& describe<T>() {                     \
    static constexpr Description table = basic<T>(kind); \
    return table;                                        \
  }
LADLE_BASIC(bool, Kind::Bool)
LADLE_BASIC(char, Kind::Integer)
LADLE_BASIC(signed char, Kind::Integer)
LADLE_BASIC(unsigned char, Kind::Integer)
LADLE_BASIC(short, Kind::Integer)
LADLE_BASIC(unsigned short, Kind::Integer)
LADLE_BASIC(int, Kind::Integer)
LADLE_BASIC(unsigned, Kind::Integer)
LADLE_BASIC(long, Kind::Integer)
LADLE_BASIC(unsigned long, Kind::Integer)
LADLE_BASIC(long long, Kind::Integer)
LADLE_BASIC(unsigned long long, Kind::Integer)
LADLE_BASIC(float, Kind::Decimal)
LADLE_BASIC(double, Kind::Decimal)
LADLE_BASIC(std::string, Kind::Text)
#undef LADLE_BASIC

#define LADLE_BASIC(T)                \
  template <>                         \
  const Description& describe<T>() {  \
    return detail::TableOf<T>::table; \
  }
LADLE_BASIC(std::vector<int>)
LADLE_BASIC(std::vector<float>)
LADLE_BASIC(std::vector<std::string>)
#undef LADLE_BASIC

const Field* Description::find(std::string_view name, void*& record) const {
  for (auto& field : fields)
    if (field.name == name) return &field;
  if (!base) return nullptr;
  if (record) record = toBase(record);
  return base().find(name, record);
}

bool Description::has(std::string_view field) const {
  void* none = nullptr;
  return find(field, none);
}

std::int64_t readInteger(const Description& type, const void* from) {
  switch (type.size) {
    case 1:
      return type.isSigned ? load<std::int8_t>(from) : load<std::uint8_t>(from);
    case 2:
      return type.isSigned ? load<std::int16_t>(from) : load<std::uint16_t>(from);
    case 4:
      return type.isSigned ? load<std::int32_t>(from) : load<std::uint32_t>(from);
    default:
      return load<std::int64_t>(from);
  }
}

void writeInteger(const Description& type, void* to, std::int64_t value) {
  switch (type.size) {
    case 1:
      return type.isSigned ? store<std::int8_t>(to, value) : store<std::uint8_t>(to, value);
    case 2:
      return type.isSigned ? store<std::int16_t>(to, value) : store<std::uint16_t>(to, value);
    case 4:
      return type.isSigned ? store<std::int32_t>(to, value) : store<std::uint32_t>(to, value);
    default:
      return store<std::int64_t>(to, type.isSigned ? value : std::max<std::int64_t>(value, 0));
  }
}

namespace {

/// Calls with each name and value in turn until one answers true.
template <class Visit>
bool eachMember(const Description& type, Visit visit) {
  auto value = static_cast<const std::byte*>(type.enumValues);
  for (std::string_view rest = type.enumNames; !rest.empty(); value += type.size) {
    auto end = std::min(rest.find(','), rest.size());
    if (visit(trim(rest.substr(0, end)), readInteger(type, value))) return true;
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return false;
}

}  // namespace

std::string_view enumName(const Description& type, std::int64_t wanted) {
  std::string_view found;
  eachMember(type, [&](std::string_view name, std::int64_t value) {
    if (value == wanted) found = name;
    return value == wanted;
  });
  return found;
}

std::optional<std::int64_t> parseEnum(const Description& type, std::string_view text) {
  if (auto number = fromText<std::int64_t>(text)) return number;
  std::int64_t sum = 0;
  for (auto part : split(text, ',')) {
    bool isKnown = eachMember(type, [&, wanted = trim(part)](std::string_view name, std::int64_t value) {
      if (name == wanted) sum |= value;
      return name == wanted;
    });
    if (!isKnown) return {};
  }
  return sum;
}

namespace {

void copyRecord(const Description& type, const void* from, void* to) {
  if (type.base) copyRecord(type.base(), type.toBase(const_cast<void*>(from)), type.toBase(to));
  for (auto& field : type.fields)
    copyFields(field.type(), static_cast<const std::byte*>(from) + field.offset,
               static_cast<std::byte*>(to) + field.offset);
}

void copyPointer(const Description::Pointer& pointer, const void* from, void* to) {
  const void* source = pointer.get(from);
  const void* target = pointer.get(to);
  if (!source) return pointer.clear(to);
  auto& type = pointer.lookBehind(source);
  // Others may hold on to the record that `to` has already, so it stays if it can.
  bool isAlike = target && &pointer.lookBehind(target) == &type && target != source;
  if (void* copied = isAlike ? const_cast<void*>(target) : pointer.renew(to, type)) copyFields(type, source, copied);
}

void copyList(const Description::List& list, const void* from, void* to) {
  std::size_t size = list.size(from);
  if (list.resize) list.resize(to, size);
  for (std::size_t i = 0; i < size; ++i) copyFields(list.item(), list.at(from, i), list.at(to, i));
}

void copyMap(const Description::Map& map, const void* from, void* to) {
  map.clear(to);
  std::pair context(&map, to);
  map.each(from, &context, [](void* context, const void* key, const void* item) {
    auto [map, to] = *static_cast<std::pair<const Description::Map*, void*>*>(context);
    void* added = map->add(to, key);
    if (item) copyFields(map->item(), item, added);
  });
}

}  // namespace

void copyFields(const Description& type, const void* from, void* to) {
  if (type.assign) return type.assign(to, from);
  switch (type.kind) {
    case Kind::Record:
      if (type.beforeWrite) type.beforeWrite(from);
      copyRecord(type, from, to);
      if (type.afterRead) type.afterRead(to);
      return;
    case Kind::List:
      return copyList(*type.list, from, to);
    case Kind::Set:
    case Kind::Map:
      return copyMap(*type.map, from, to);
    case Kind::Pointer:
      return copyPointer(*type.pointer, from, to);
    case Kind::Enum:
      std::memcpy(to, from, type.size);
      return;
    default:
      return;
  }
}

}  // namespace ladle
