/*
 * Finds, makes, injects, calls and destroys the objects of a container. A request goes through
 * find(), which looks from the nearest container outwards, to the Provider, which makes its object
 * on first use in the container where it was bound; Arguments gathers what a constructor or Inject
 * method needs and so starts further requests. The chain of Making entries tells who is asking,
 * for access rules and messages. What is made goes into things in the order of completion, and
 * disposal and destruction walk that list backwards. Installers bind first, then start() makes and
 * initializes, and after dispose() nothing new is made.
 */
#include "kernel/injection/container.hpp"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/injection/provider.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"

namespace ladle {

using detail::Ask;
using detail::Need;
using detail::Provider;
using detail::Recipe;
using detail::spoken;

namespace {

/// What is being made or injected, innermost first: to know who asks, and for messages. Each entry takes itself out.
struct Making {
  /// Without a type it is the installer that asks, and may have anything.
  explicit Making(std::string_view name, const std::type_info* type = nullptr)
      : name(name), type(type), outer(std::exchange(innermost, this)) {}
  ~Making() { innermost = outer; }
  Making(const Making&) = delete;
  Making& operator=(const Making&) = delete;

  std::string_view name;
  const std::type_info* type;
  Making* outer;
  static inline Making* innermost = nullptr;
};

std::string asker() {
  return Making::innermost ? spoken(Making::innermost->name) : "the container's owner";
}
std::string wanted(const Need& need) {
  std::string text = spoken(need.type->name);
  return need.id.empty() ? text : text + " \"" + std::string(need.id) + "\"";
}

// Starts one entry further out, because the text already names the innermost. If C lacks X while
// it is made for B, and B for A, this gives "nobody provides X for C, which is being made for B,
// for A".
[[noreturn]] void fail(std::string text) {
  const char* link = ", which is being made for ";
  for (Making* at = Making::innermost ? Making::innermost->outer : nullptr; at; at = at->outer)
    text += std::exchange(link, ", for ") + spoken(at->name);
  throw std::runtime_error(text);
}
// Walks outwards to the entry of the same type and puts each name in front. With A, B and C under
// way and C asking for A, it reads "A needs B, which needs C, which needs A".
[[noreturn]] void failCircle(std::string_view type) {
  std::string text;
  for (Making* at = Making::innermost; at && at->name != type; at = at->outer)
    text = " needs " + spoken(at->name) + ", which" + text;
  throw std::runtime_error("circle: " + spoken(type) + text + " needs " + spoken(type) +
                           "; a Lazy, a Factory or an INJECT method breaks it");
}

// For objects that are in no container's list, so that end() will not reach them.
void destroyNow(const Recipe& recipe, void* object) {
  if (Lifetime* lifetime = recipe.lifetime(object)) endLifetime(*lifetime);
  recipe.destroy(object);
}

/// Counts a call for as long as it lasts.
struct During {
  explicit During(int& count) : count(count) { ++count; }
  ~During() { --count; }
  During(const During&) = delete;
  During& operator=(const During&) = delete;
  int& count;
};

}  // namespace

struct Container::State {
  // The second field is the key that matched, which may be T where const T was asked for;
  // Provider::as() must be given this one to find the face.
  struct Found {
    Provider* provider;
    std::string_view as;
  };
  /// In the order in which they came: what the container made, and what it will only dispose.
  struct Thing {
    void* object;
    const Recipe* recipe;  // none where somebody else destroys it
    Provider* provider;    // none where nobody finds it
    Lifetime* lifetime() const { return recipe ? recipe->lifetime(object) : nullptr; }
  };
  /// Everything that a constructor or an Inject method asks for.
  class Arguments {
   public:
    // The given values are used up in the order of the parameters that ask for them, and a null
    // ends them. For (T&, int, std::string) the first value goes to the int and the second to the
    // string.
    Arguments(State& state, std::span<const Need> needs, void** given);
    ~Arguments();
    /// What was made for it alone belongs to whoever is called with these.
    void** handOver();

   private:
    Arguments() = default;  // whole from here on: the destructor runs also when a later need cannot be met
    void* provide(State& state, const Need& need);
    std::vector<void*> all_;
    std::vector<std::vector<void*>> lists_;
    std::vector<detail::Source> sources_;
    std::vector<std::pair<const Recipe*, void*>> own_;
  };
  using Turns = std::shared_ptr<const std::vector<Provider*>>;
  // While Installing, injections are queued; once Disposed, objects that exist can still be found
  // but none is made.
  enum class Stage { Installing, Running, Disposed };

  State(Container& self, State* parent) : self(self), parent(parent), signals(parent ? &parent->signals : nullptr) {}

  const std::vector<Provider*>& boundAs(std::string_view type);
  Found find(const Need& need);
  void collect(const Need& need, std::vector<void*>& all);

  void mustLive(std::string_view type) const;
  void* construct(const Recipe& recipe, void** given);
  void* create(const Recipe& recipe, void** given);
  void inject(Injectable& object);
  void injectLevels(Injectable& object, const detail::InjectLevel* level);
  void injectIfWaiting(void* object);

  void start();
  Turns turnsOf(const TypeKey& type) const;
  template <class T>
  void call(Turns State::* turns, void (T::*method)());
  void dispose();
  bool isBusy() const;
  void end();

  Container& self;
  // Null for an outermost container, and again as soon as either of the two has ended.
  State* parent;
  SignalBus signals;
  Stage stage = Stage::Installing;
  int underWay = 0;              // calls into objects that come from here
  std::vector<State*> children;  // null where one has gone

  std::vector<std::unique_ptr<Provider>> providers;
  std::unordered_map<std::string_view, std::vector<Provider*>> index;
  std::size_t indexed = 0;  // bindings in the index so far; a line that is still being written comes later
  std::string_view installer;

  // An object is entered once its constructor has returned, thus after those that the constructor
  // asked for.
  std::vector<Thing> things;
  std::vector<void*> queue;                        // of those who wait for their injection
  std::unordered_map<void*, Injectable*> waiting;  // the same by where the whole object begins
  // Null until start() has run through; start() puts new lists in their place and leaves the old
  // ones unchanged.
  Turns ticking, lateTicking, fixedTicking;
};

// Asking

const std::vector<Provider*>& Container::State::boundAs(std::string_view type) {
  // Takes in only the bindings added since the last question; unbind() sets the count back to 0 to
  // have all of them read again.
  for (; indexed < providers.size(); ++indexed) {
    Provider& provider = *providers[indexed];
    if (provider.isTakenBack) continue;
    for (auto& face : provider.faces) index[face.type].push_back(&provider);
  }
  static const std::vector<Provider*> none;
  auto found = index.find(type);
  return found == index.end() ? none : found->second;
}

/// The nearest container that has it for this asker decides; there a binding as `const T` comes before one as T.
Container::State::Found Container::State::find(const Need& need) {
  const Provider* refusing = nullptr;
  for (State* at = this; at; at = at->parent) {
    // Tries the key as asked and then its plain form, which points to itself and so ends the loop.
    // For a const T& a plain T bound here comes before a const T bound in the parent.
    for (const TypeKey* type = need.type;; type = type->plain) {
      Provider* found = nullptr;
      for (Provider* provider : at->boundAs(type->code())) {
        if (provider->name != need.id) continue;
        // A refusal does not end the search, as another binding or a parent may still serve; it is
        // remembered to give the better message.
        if (!provider->admitsAsker()) {
          refusing = provider;
          continue;
        }
        // Two bindings clash only in the same container and under the same key; one further out is
        // simply hidden by the nearer one.
        if (found)
          fail("there are several " + wanted(need) + " for " + asker() + ", from " + spoken(found->type) + " and " +
               spoken(provider->type));
        found = provider;
      }
      if (found) return {found, type->code()};
      if (type == type->plain) break;
    }
  }
  // An optional need gets null both when nothing is bound and when the asker is refused.
  if (need.isOptional) return {};
  if (!refusing) fail("nobody provides " + wanted(need) + " for " + asker());
  std::string by = refusing->installer.empty() ? "" : " by " + spoken(refusing->installer);
  fail(asker() + " may not have " + wanted(need) + ", which is bound" + by + " for others only");
}

void Container::State::collect(const Need& need, std::vector<void*>& all) {
  // The parent's objects come first, so the list runs from the outermost container to this one.
  // Anew bindings are left out, having no shared object to point to.
  if (parent) parent->collect(need, all);
  auto bound = boundAs(need.type->code());  // a copy: making them may bind more
  for (Provider* provider : bound) {
    if (provider->name == need.id && !provider->isAnew && provider->admitsAsker())
      all.push_back(provider->as(need.type->code(), provider->get()));
  }
}

// Without an asker of known class the rule is not put: this covers the container's owner and the
// function of a from().
bool Provider::admitsAsker() const {
  return !rule || !Making::innermost || !Making::innermost->type || rule(classOf(*Making::innermost->type));
}

Container::State::Arguments::Arguments(State& state, std::span<const Need> needs, void** given) : Arguments() {
  all_.reserve(needs.size());
  for (const Need& need : needs) {
    if (need.ask != Ask::Given)
      all_.push_back(provide(state, need));
    else if (given && *given)
      all_.push_back(*given++);
    else
      fail(asker() + " needs a plain " + wanted(need) + ", which must be given() in its binding or to a factory");
  }
}

// Returns the address of what the parameter stands for: a vector, an object or a Source. Vectors
// and Sources live in this Arguments, so it must outlast the call that uses them.
void* Container::State::Arguments::provide(State& state, const Need& need) {
  std::size_t room = all_.capacity();  // lists and sources are pointed at, so they must not move
  if (need.ask == Ask::All) {
    lists_.reserve(room);
    state.collect(need, lists_.emplace_back());
    return &lists_.back();
  }
  auto [provider, type] = state.find(need);
  if (!provider) return nullptr;
  if (need.ask == Ask::One) return provider->as(type, provider->get());
  if (need.ask == Ask::Later) {
    sources_.reserve(room);
    return &sources_.emplace_back(detail::Source{provider, type});
  }
  if (!provider->isAnew) fail(asker() + " wants a " + wanted(need) + " of its own, but there is one for all");
  void* made = provider->make(provider->given.data());
  // Noted before the conversion below, since destroying it takes the pointer to the whole object.
  own_.emplace_back(provider->recipe, made);
  return provider->as(type, made);
}

// Does something only if handOver() was not reached, for example when the third need fails after
// an Owned one was made for the second.
Container::State::Arguments::~Arguments() {
  for (auto& [recipe, object] : own_) destroyNow(*recipe, object);
}

void** Container::State::Arguments::handOver() {
  own_.clear();
  return all_.data();
}

// Making

void Container::State::mustLive(std::string_view type) const {
  if (stage == Stage::Disposed) fail("the container has ended and makes no " + spoken(type));
}

// Leaves the Inject methods to the caller, because get() must store the object before they run.
void* Container::State::construct(const Recipe& recipe, void** given) {
  mustLive(recipe.key->name);
  if (!recipe.make)
    fail(spoken(recipe.key->name) + " cannot be made: say from() where it comes, or declare its constructor INJECTED");
  // Stands before the arguments are gathered, so that whatever they look up sees this class as the
  // asker.
  Making making(recipe.key->name, recipe.type);
  // The temporary lives to the end of this statement, which keeps its lists and sources in place
  // while the constructor runs.
  return recipe.make(Arguments(*this, recipe.needs, given).handOver());
}

void* Container::State::create(const Recipe& recipe, void** given) {
  void* made = construct(recipe, given);
  try {
    if (Injectable* injectable = recipe.injectable(made)) inject(*injectable);
  } catch (...) {
    // The object is not in things and nobody has received it yet, so a failed injection has to
    // destroy it here.
    destroyNow(recipe, made);
    throw;
  }
  return made;
}

void Container::State::inject(Injectable& object) {
  // Uses the object's actual class, so a base's Inject method is judged by the rules for the
  // derived class.
  Making making(classOf(object).name, &typeid(object));
  injectLevels(object, object.injectLevel());
}

void Container::State::injectLevels(Injectable& object, const detail::InjectLevel* level) {
  if (!level) return;
  injectLevels(object, level->base);
  // The needs of a level are met only when the base's Inject has returned. There are no given
  // values here, so a plain value among the parameters fails.
  level->call(object, Arguments(*this, level->needs, nullptr).handOver());
}

/// Whoever gets an object that waits for its injection gets it injected.
void Container::State::injectIfWaiting(void* object) {
  auto found = waiting.find(object);
  if (found == waiting.end()) return;
  Injectable& injectable = *found->second;
  // Erased before the injection: whoever asks for the same object in the course of it gets it as
  // it is, not a second injection.
  waiting.erase(found);
  inject(injectable);
}

// Works in the container that holds the binding, not in the one that asks: a parent's object has
// its needs met by the parent and never sees a child's bindings.
void* Provider::make(void** values) {
  if (!maker) return home->create(*recipe, values);
  home->mustLive(type);
  // Names no class, so access rules do not bind what the maker function asks for.
  Making making(type);
  if (void* made = maker(home->self, values)) return made;
  fail(spoken(type) + " is not where its binding looks for it");
}

// Gives the shared object and makes it if there is none. The count beingMade goes back also after
// an exception, so a failed attempt is not taken for a circle the next time.
void* Provider::get() {
  if (object) {
    if (!home->waiting.empty()) home->injectIfWaiting(object);
    return object;
  }
  if (isAnew) fail(spoken(type) + " is made anew for each: " + asker() + " must ask for an Owned one");
  if (beingMade) failCircle(type);
  During making(beingMade);
  if (maker) {
    object = make(given.data());
    // Without a recipe the entry is still disposed but not destroyed, as somebody else owns what
    // was found.
    home->things.push_back({object, isOwned ? recipe : nullptr, this});
  } else {
    // Stored before the injection, which lets an INJECT method close a circle: if A is made first
    // and its Inject asks for B, whose constructor wants A, B finds A already here.
    object = home->construct(*recipe, given.data());
    home->things.push_back({object, recipe, this});
    if (Injectable* injectable = recipe->injectable(object)) home->inject(*injectable);
  }
  return object;
}

void* detail::Source::get() const {
  return provider->as(type, provider->get());
}
void* detail::Source::make(void** given) const {
  void* made = provider->make(given);
  return provider->convertProduct ? provider->convertProduct(made) : made;
}

// The course of a container's life

void Container::State::start() {
  // Counts as under way, so a container that is destroyed by what it starts puts off its end.
  During starting(underWay);
  if (stage == Stage::Installing) stage = Stage::Running;
  // Some may have been injected already because somebody got them; they are no longer among the
  // waiting and are passed over.
  for (void* object : std::exchange(queue, {})) injectIfWaiting(object);
  for (std::size_t i = 0; i < providers.size(); ++i) {  // making some may bind more
    if (!providers[i]->isWantedAtStart()) continue;
    try {
      providers[i]->get();
    } catch (...) {
      std::throw_with_nested(std::runtime_error("the container cannot start without " + spoken(providers[i]->type)));
    }
  }
  // Taken when everything wanted at the start exists, so each Initialize() can rely on all of
  // these being constructed and injected.
  Turns initializing = turnsOf(typeKey<IInitializable>);
  for (Provider* provider : *initializing) {
    if (stage == Stage::Disposed) return;
    // Marked before the call, so a further start() initializes only what has come since, and one
    // that threw is not called again.
    if (std::exchange(provider->isInitialized, true)) continue;
    try {
      provider->as<IInitializable>()->Initialize();
    } catch (...) {
      std::throw_with_nested(std::runtime_error("the container cannot initialize " + spoken(provider->type)));
    }
  }
  ticking = turnsOf(typeKey<ITickable>);
  lateTicking = turnsOf(typeKey<ILateTickable>);
  fixedTicking = turnsOf(typeKey<IFixedTickable>);
}

Container::State::Turns Container::State::turnsOf(const TypeKey& type) const {
  std::vector<Provider*> turns;
  auto isLater = [](int order, const Provider* other) { return order < other->order; };
  for (auto& provider : providers) {
    // Objects that are not made yet get no turn; for them start() has to run again.
    if (provider->object && provider->isFoundAs(type))
      turns.insert(std::upper_bound(turns.begin(), turns.end(), provider->order, isLater), provider.get());
  }
  return std::make_shared<const std::vector<Provider*>>(std::move(turns));
}

template <class T>
void Container::State::call(Turns State::* turns, void (T::*method)()) {
  // The copy of the pointer keeps this list alive if a call runs start() and so replaces it.
  if (Turns now = this->*turns; now && !now->empty()) {
    During calling(underWay);
    for (Provider* provider : *now) {
      if (stage == Stage::Disposed) return;
      try {
        (provider->as<T>()->*method)();
      } catch (...) {
        // One that throws is reported and the others still get their turn.
        console::report(std::current_exception(), "ticking " + spoken(provider->type));
      }
    }
  }
  // By index, because a call may add a child or set one to null.
  for (std::size_t i = 0; i < children.size(); ++i) {
    if (children[i]) children[i]->call(turns, method);
  }
}

void Container::State::dispose() {
  if (std::exchange(stage, Stage::Disposed) == Stage::Disposed) return;
  // Children go first, as their objects may use those of this container.
  for (std::size_t i = children.size(); i-- > 0;) {
    if (children[i]) children[i]->dispose();
  }
  for (std::size_t i = things.size(); i-- > 0;) {
    Provider* provider = things[i].provider;
    IDisposable* disposable = provider ? provider->as<IDisposable>() : nullptr;
    if (!disposable) continue;
    try {
      disposable->Dispose();
    } catch (...) {
      console::report(std::current_exception(), "disposing " + spoken(provider->type));
    }
  }
}

// True while a call runs, a lifetime is busy or a child is busy; the destructor then leaves the
// objects alone for the moment.
bool Container::State::isBusy() const {
  return underWay ||
         std::any_of(things.begin(), things.end(),
                     [](const Thing& thing) { return thing.lifetime() && thing.lifetime()->isBusy(); }) ||
         std::any_of(children.begin(), children.end(), [](const State* child) { return child && child->isBusy(); });
}

/// Tasks end before anything is destroyed, since those who waited for them may still look at any of it.
void Container::State::end() {
  for (std::size_t i = children.size(); i-- > 0;) {
    if (!children[i]) continue;
    children[i]->end();
    // The child's Container may live on; without this its destructor would reach into a parent
    // that is gone. Its own end() then finds nothing left to destroy.
    children[i]->parent = nullptr;
  }
  children.clear();
  // Taken out first, so that a second end() has nothing to do.
  auto ending = std::exchange(things, {});
  // Three rounds: all lifetimes are marked before the first one ends, and all have ended before
  // the first object is destroyed.
  for (Thing& thing : ending) {
    if (Lifetime* lifetime = thing.lifetime()) markEnding(*lifetime);
  }
  std::reverse(ending.begin(), ending.end());
  for (Thing& thing : ending) {
    if (Lifetime* lifetime = thing.lifetime()) endLifetime(*lifetime);
  }
  for (Thing& thing : ending) {
    if (thing.recipe) thing.recipe->destroy(thing.object);
  }
  for (auto& provider : providers) provider->object = nullptr;
}

// What installers and owners do with it

Container::Container(Container* parent)
    : state_(std::make_shared<State>(*this, parent ? parent->state_.get() : nullptr)) {
  // Makes Container& and SignalBus& available like other bindings. As the nearest container
  // decides, a child's objects get the child's own.
  bindInstance(*this);
  bindInstance(state_->signals);
  if (!parent) return;
  // Last, so that an exception from the bindings above leaves no pointer to a lost State with the
  // parent.
  parent->state_->children.push_back(state_.get());
}

Container::~Container() {
  state_->dispose();
  if (State* parent = std::exchange(state_->parent, nullptr)) {
    auto& siblings = parent->children;  // somebody may be walking them
    // Replaced by null and not erased, so the indices of the others hold. If b leaves [a, b, c],
    // it becomes [a, null, c]; when c leaves as well, both empty places go and [a] remains.
    std::replace(siblings.begin(), siblings.end(), state_.get(), static_cast<State*>(nullptr));
    while (!siblings.empty() && !siblings.back()) siblings.pop_back();
  }
  if (state_->isBusy() && Loop::exists())
    Loop::current().atFrameEnd([state = state_] { state->end(); });
  else
    state_->end();
}

Provider& Container::add(const TypeKey& type, const std::type_info* info) {
  Provider& provider = *state_->providers.emplace_back(std::make_unique<Provider>());
  provider.home = state_.get();
  provider.type = type.name;
  provider.info = info;
  provider.installer = state_->installer;
  provider.faces.push_back({type.code()});
  return provider;
}
Provider& Container::add(const Recipe& recipe) {
  Provider& provider = add(*recipe.key, recipe.type);
  provider.recipe = &recipe;
  return provider;
}
Provider& Container::add(const TypeKey& type, const std::type_info& info, void* object, std::shared_ptr<void> keeper) {
  Provider& provider = add(type, &info);
  // The object is there from the beginning, so get() never makes it. Having no recipe, it is not
  // destroyed by end(); a keeper, if there is one, holds it as long as the binding exists.
  provider.object = object;
  provider.keeper = std::move(keeper);
  state_->things.push_back({object, nullptr, &provider});
  return provider;
}
Binding Container::addFactory(const TypeKey& type, const Recipe* recipe, void* (*convert)(void*), detail::Maker maker) {
  Provider& provider = add(type, nullptr);
  provider.recipe = recipe;
  provider.convertProduct = convert;
  provider.maker = std::move(maker);
  // Keeps it from being made at the start; its products come through Source::make(), by the maker
  // if there is one and otherwise by the recipe.
  provider.isFactory = true;
  return Binding(provider);
}

// Looks at the exact key only: access rules do not count, nor does the step from const T to T that
// find() takes.
bool Container::has(const TypeKey& type, std::string_view name) const {
  for (State* at = state_.get(); at; at = at->parent) {
    for (Provider* provider : at->boundAs(type.code())) {
      if (provider->name == name) return true;
    }
  }
  return false;
}
// Only marks the binding, because things may point to it; an object already made is still disposed
// and destroyed. A binding with several faces is gone for all of them, while those of a parent
// stay.
void Container::unbind(const TypeKey& type, std::string_view name) {
  for (auto& provider : state_->providers) {
    if (provider->name == name && provider->isFoundAs(type)) provider->isTakenBack = true;
  }
  state_->index.clear();
  state_->indexed = 0;
}

// Destroyed with the others in its turn, but neither found nor disposed, since it has no binding.
void Container::keep(const Recipe& recipe, void* object) {
  state_->things.push_back({object, &recipe, nullptr});
}
// The name goes into each binding made meanwhile, for messages; putting back the outer one allows
// an installer to run another.
void Container::run(Installer& installer, const TypeKey& type) {
  std::string_view outer = std::exchange(state_->installer, type.name);
  installer.Install(*this);
  state_->installer = outer;
}
void Container::start() {
  auto state = state_;  // what starts may end the container
  state->start();
}

void* Container::ask(const Need& need) {
  auto [provider, type] = state_->find(need);
  return provider ? provider->as(type, provider->get()) : nullptr;
}
// The new object is not entered in things, so destroying it is up to the caller.
void* Container::makeNow(const Recipe& recipe, void** given) {
  return state_->create(recipe, given);
}

// Meant to be called inside the function of a from(), whose own entry is innermost; the asker is
// one further out. Empty if that is no object of known class.
std::string Container::madeFor() {
  const Making* made = Making::innermost;  // what from() makes
  const Making* asking = made ? made->outer : nullptr;
  return asking && asking->type ? std::string(classOf(*asking->type).name) : std::string();
}

void Container::inject(Injectable& object) {
  if (!object.injectLevel()) return;
  if (state_->stage != State::Stage::Installing) return state_->inject(object);
  // The address of the most derived object, the same that a Provider holds, so that get() can find
  // it among the waiting.
  void* whole = dynamic_cast<void*>(&object);
  state_->queue.push_back(whole);
  state_->waiting[whole] = &object;
}
// Does not wait for start(). The address may stay in the queue, where it has no effect without its
// entry in waiting.
void Container::injectNow(Injectable& object) {
  state_->waiting.erase(dynamic_cast<void*>(&object));
  state_->inject(object);
}
SignalBus& Container::signals() {
  return state_->signals;
}

// Reaches the children too, so calling it on a child as well would give that child's objects two
// turns.
void Container::tick() {
  state_->call(&State::ticking, &ITickable::Tick);
}
void Container::lateTick() {
  state_->call(&State::lateTicking, &ILateTickable::LateTick);
}
void Container::fixedTick() {
  state_->call(&State::fixedTicking, &IFixedTickable::FixedTick);
}

// The objects stay in memory until the container is destroyed, but get no more turns.
void Container::dispose() {
  state_->dispose();
}

}  // namespace ladle
