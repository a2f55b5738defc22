#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "kernel/event.hpp"
#include "kernel/type_key.hpp"

namespace ladle {

struct Description;
class Value;

namespace detail {

using Listeners = Event<const void*>;

struct SignalKind;

/// A family that a signal belongs to, and how its listeners are told of the signal.
struct MarkerKind {
  const SignalKind* kind;
  void (*tell)(const void* signal, const Listeners& listeners);
};

struct SignalKind {
  const TypeKey* key;
  const std::type_info* type;
  std::span<const MarkerKind> markers;
  const Description& (*description)();  // none where it has no DESCRIBED
};

template <class Signal>
struct KindOf;

template <class Signal, class Marker>
void tellMarker(const void* signal, const Listeners& listeners) {
  const Signal& record = *static_cast<const Signal*>(signal);
  if constexpr (requires { static_cast<const Marker&>(record); }) {
    const Marker& seen = record;
    listeners(&seen);
  } else {
    static_assert(std::is_empty_v<Marker>, "the signal does not convert to its marker");
    Marker seen;
    listeners(&seen);
  }
}

template <class Signal, class List>
struct MarkersOf;
template <class Signal, class... Markers>
struct MarkersOf<Signal, Types<Markers...>> {
  static constexpr MarkerKind all[] = {{&KindOf<Markers>::kind, &tellMarker<Signal, Markers>}...};
};

template <class Signal>
struct KindOf {
  static constexpr std::span<const MarkerKind> markers() {
    if constexpr (requires { typename Signal::Markers; })
      return MarkersOf<Signal, typename Signal::Markers>::all;
    else
      return {};
  }
  static constexpr auto description() -> const Description& (*)() {
    if constexpr (requires { requires std::is_same_v<typename Signal::Described::Self, Signal>; })
      return &Signal::Described::table;
    else
      return nullptr;
  }
  static constexpr SignalKind kind{&typeKey<Signal>, &typeid(Signal), markers(), description()};
};

}  // namespace detail

/// A fired signal as those see it who know its type only by name: triggers, the driver's log. Its fields can be read
/// where the record is DESCRIBED.
class AnySignal {
 public:
  AnySignal(const detail::SignalKind& kind, const void* record) : kind_(&kind), record_(record) {}
  /// The full text name: "World.BixWorld.Events.LevelUpEvent".
  std::string_view name() const;
  /// Absent when it has no such field.
  std::optional<Value> field(std::string_view name) const;
  /// A copy that outlasts the call; no value where the record is not described.
  Value copy() const;
  /// All fields as a JSON object.
  std::string json() const;
  template <class Signal>
  const Signal* as() const {
    return kind_->key == &typeKey<Signal> ? static_cast<const Signal*>(record_) : nullptr;
  }

 private:
  const detail::SignalKind* kind_;
  const void* record_;
};

enum class Audience { Expected, Optional };

/// Carries signals: plain records that tell what has happened. Delivery is synchronous, in the order of subscription,
/// to those who listened when it began; a listener that throws is logged and stops nobody.
///
/// A signal lives on the bus that declares it. The buses below that one hear and fire it too; buses side by side do
/// not hear each other. To use a signal that nobody declared is an error.
///
/// A record may belong to families: `using Markers = Types<IDataChangeSignal, IPurchaseEvent>;` in it. Listeners of a
/// family hear what is fired with fireAbstract(). A marker with content is made by the record's conversion to it.
class SignalBus {
 public:
  explicit SignalBus(SignalBus* parent = nullptr);
  SignalBus(const SignalBus&) = delete;
  SignalBus& operator=(const SignalBus&) = delete;

  /// Declares the signals and their markers. Firing to nobody is worth a line in the log unless that is optional.
  template <class... Signals>
  void declare(Audience audience = Audience::Expected) {
    (declare(detail::KindOf<Signals>::kind, audience), ...);
  }

  /// Reaches listeners of exactly this type.
  template <class Signal>
  void fire(const Signal& signal) {
    fire(detail::KindOf<Signal>::kind, &signal, Reach::Type);
  }
  /// Reaches those, then the listeners of each marker in the order the record lists them.
  template <class Signal>
  void fireAbstract(const Signal& signal) {
    fire(detail::KindOf<Signal>::kind, &signal, Reach::Markers);
  }

  /// Fires, like fireAbstract(), a described signal named by its full text name. `fields` is a JSON object; those that
  /// it leaves out keep their first values. Throws std::invalid_argument, and fires nothing, when they do not fit.
  void fire(std::string_view name, std::string_view fields);

  /// Calls back, with or without the record, for as long as the subscription is held.
  template <class Signal, class Listener>
  Subscription on(Listener listener) {
    return listeners(typeKey<Signal>).add([listener = std::move(listener)](const void* signal) mutable {
      if constexpr (requires { listener(*static_cast<const Signal*>(signal)); })
        listener(*static_cast<const Signal*>(signal));
      else
        listener();
    });
  }
  /// Listens to a signal named by its full text name.
  Subscription on(std::string_view name, std::function<void(const AnySignal&)> listener);
  /// Sees every signal that is fired here or on a bus below, before its listeners do.
  Subscription observe(std::function<void(const AnySignal&)> observer);

 private:
  struct State;
  enum class Reach { Type, Markers };

  void declare(const detail::SignalKind& kind, Audience audience);
  void fire(const detail::SignalKind& kind, const void* signal, Reach reach);
  detail::Listeners& listeners(const TypeKey& type);

  std::shared_ptr<State> state_;
};

}  // namespace ladle
