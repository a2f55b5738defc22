/*
 * Finds the channel for a signal and calls those who listen there. Buses form a chain through
 * their shared states: a lookup starts at the bus itself and climbs to its parents, so a signal
 * fired below reaches the listeners on the bus that declared it. Firing first tells the observers
 * on the way up, then the channel's listeners, then those of the markers if asked to.
 */
#include "kernel/signals.hpp"

#include <stdexcept>
#include <string>
#include <unordered_map>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/value.hpp"

namespace ladle {
namespace {

struct Channel {
  const detail::SignalKind* kind;
  Audience audience;
  detail::Listeners listeners;
};

}  // namespace

// A bus below holds its parent's state, so the channels it looks up there stay alive even if the
// parent bus goes first.
struct SignalBus::State {
  std::shared_ptr<State> parent;
  std::unordered_map<const TypeKey*, Channel> channels;  // nodes stay where they are
  Event<const AnySignal&> observers;

  // The nearest declaration wins: where a bus and its parent both declare a type, each has
  // listeners of its own.
  Channel& channel(const TypeKey& type) {
    for (State* at = this; at; at = at->parent.get()) {
      auto found = at->channels.find(&type);
      if (found != at->channels.end()) return found->second;
    }
    throw std::logic_error("the signal " + std::string(type.name) + " is declared neither on this bus nor above it");
  }
  // Compares the name of each channel in turn, so it is slower than the lookup by key.
  Channel& channel(std::string_view name) {
    for (State* at = this; at; at = at->parent.get()) {
      for (auto& [key, channel] : at->channels)
        if (classOf(*channel.kind->type).fullName == name) return channel;
    }
    throw std::logic_error("no signal is declared under the name " + std::string(name));
  }
};

std::string_view AnySignal::name() const {
  return classOf(*kind_->type).fullName;
}
std::optional<Value> AnySignal::field(std::string_view name) const {
  return kind_->description ? getField(kind_->description(), record_, name) : std::nullopt;
}
Value AnySignal::copy() const {
  return kind_->description ? Value::copyOf(kind_->description(), record_) : Value();
}
std::string AnySignal::json() const {
  if (!kind_->description) return "{}";
  return toJson(kind_->description(), record_, JsonStyle::Compact, JsonEnums::Names);
}

SignalBus::SignalBus(SignalBus* parent) : state_(std::make_shared<State>()) {
  if (parent) state_->parent = parent->state_;
}

void SignalBus::declare(const detail::SignalKind& kind, Audience audience) {
  // A second declaration changes nothing: the first audience and the listeners stay.
  state_->channels.try_emplace(kind.key, &kind, audience);
  // Markers may have markers, which are declared too. Firing to no listener of a family is not
  // worth a warning.
  for (const detail::MarkerKind& marker : kind.markers) declare(*marker.kind, Audience::Optional);
}

void SignalBus::fire(const detail::SignalKind& kind, const void* signal, Reach reach) {
  Channel& channel = state_->channel(*kind.key);
  // Observers are told even where the signal has no listeners, and do not count as such for the
  // warning below.
  for (State* at = state_.get(); at; at = at->parent.get()) {
    if (!at->observers.isEmpty()) at->observers(AnySignal(kind, signal));
  }
  if (channel.audience == Audience::Expected && channel.listeners.isEmpty()) {
    channel.audience = Audience::Optional;  // said once
    console::warn("nobody listens to the signal " + std::string(kind.key->name));
  }
  if (reach == Reach::Type) return channel.listeners(signal);

  auto state = state_;  // a listener may end the bus
  channel.listeners(signal);
  // Only the record's own markers are told, not the markers of those. Each is looked up from the
  // bus that fired.
  for (const detail::MarkerKind& marker : kind.markers) {
    marker.tell(signal, state->channel(*marker.kind->key).listeners);
  }
}

void SignalBus::fire(std::string_view name, std::string_view fields) {
  const detail::SignalKind& kind = *state_->channel(name).kind;
  const Description* type = kind.description ? &kind.description() : nullptr;
  if (!type || !type->make) throw std::invalid_argument(std::string(name) + " cannot be made from its fields");
  // The description's own destroy() frees the record, also when the fields do not fit and this
  // throws.
  std::unique_ptr<void, void (*)(void*)> signal(type->make(), type->destroy);
  JsonProblems problems = fromJson(*type, signal.get(), fields, name, {JsonReading::Unknown::Report, {}});
  if (!problems.empty()) throw std::invalid_argument(problems.front());
  fire(kind, signal.get(), Reach::Markers);
}

detail::Listeners& SignalBus::listeners(const TypeKey& type) {
  return state_->channel(type).listeners;
}

Subscription SignalBus::on(std::string_view name, std::function<void(const AnySignal&)> listener) {
  Channel& channel = state_->channel(name);
  // The listener gets a view of the record that is good only during the call; to keep the content
  // it must copy().
  return channel.listeners.add([kind = channel.kind, listener = std::move(listener)](const void* signal) {
    listener(AnySignal(*kind, signal));
  });
}

Subscription SignalBus::observe(std::function<void(const AnySignal&)> observer) {
  return state_->observers.add(std::move(observer));
}

}  // namespace ladle
