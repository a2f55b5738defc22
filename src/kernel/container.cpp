#include "kernel/container.hpp"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <unordered_map>

#include <cxxabi.h>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/injectable.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle {

using detail::Ask;
using detail::Need;
using detail::Provider;
using detail::Recipe;

namespace {

/// One type that something is found as, and how to get there from the object.
struct Face {
  std::string_view type;
  void* (*cast)(void* object) = nullptr;
  const std::type_info* base = nullptr;  // where the way is looked up instead
  void* seen = nullptr;                  // found that way before
};

void* same(void* object) {
  return object;
}

/// A class's name as typeKey has it.
std::string_view codeName(const std::type_info& type) {
  static std::unordered_map<const std::type_info*, std::string> names;  // grows with the classes met, no further
  std::string& name = names[&type];
  if (name.empty()) {
    std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                     &std::free);
    name = text ? text.get() : type.name();
  }
  return name;
}

/// As messages show it.
std::string spoken(std::string_view type) {
  return replaceAll(std::string(type), "ladle::", "");
}

bool isInterface(const Class& type) {
  return type.name.size() > 1 && type.name[0] == 'I' && type.name[1] >= 'A' && type.name[1] <= 'Z';
}

void addInterfaces(const Class& type, std::vector<Face>& faces) {
  for (const Class* base : type.bases) {
    std::string_view name = codeName(*base->type);
    bool isNew = std::none_of(faces.begin(), faces.end(), [name](const Face& face) { return face.type == name; });
    if (isInterface(*base) && isNew) faces.push_back({name, nullptr, base->type});
    addInterfaces(*base, faces);
  }
}

/// What is being made or injected, innermost first: to know who asks, and for messages. Each entry takes itself out.
struct Making {
  explicit Making(std::string_view name, const std::type_info* type = nullptr)
      : name(name), type(type), outer(std::exchange(innermost, this)) {}
  explicit Making(const Recipe& recipe) : Making(recipe.key->name, recipe.type) {}
  ~Making() { innermost = outer; }
  Making(const Making&) = delete;
  Making& operator=(const Making&) = delete;

  std::string_view name;
  const std::type_info* type;
  Making* outer;
  static inline Making* innermost = nullptr;
};

[[noreturn]] void fail(const std::string& what) {
  std::string text = what;
  const char* link = ", which is being made for ";
  for (Making* at = Making::innermost; at; at = at->outer) {
    if (at != Making::innermost) text += std::exchange(link, ", for ") + spoken(at->name);
  }
  throw std::runtime_error(text);
}
std::string asker() {
  return Making::innermost ? spoken(Making::innermost->name) : "the container's owner";
}

[[noreturn]] void failCircle(std::string_view type) {
  std::string text;
  for (Making* at = Making::innermost; at && at->name != type; at = at->outer)
    text = " needs " + spoken(at->name) + ", which" + text;
  throw std::runtime_error("circle: " + spoken(type) + text + " needs " + spoken(type) +
                           "; a Lazy, a Factory or an INJECT method breaks it");
}

std::string spoken(const Need& need) {
  std::string text = spoken(need.type->name);
  return need.id.empty() ? text : text + " \"" + std::string(need.id) + "\"";
}

void destroyNow(const Recipe& recipe, void* object) {
  if (Lifetime* lifetime = recipe.lifetime(object)) endLifetime(*lifetime);
  recipe.destroy(object);
}

}  // namespace

/// One binding, and the object it stands for.
struct detail::Provider {
  Container::State* home;
  std::string_view type;
  const std::type_info* info = nullptr;
  const Recipe* recipe = nullptr;
  std::function<void*(Container&, void** given)> maker;  // stands in for the constructor
  std::shared_ptr<void> keeper;                          // of bound or given values
  std::vector<void*> given;
  void* (*productCast)(void*) = same;

  std::vector<Face> faces;
  std::string name;
  AccessRule rule = nullptr;
  std::string_view installer;
  int order = 0;
  bool isOwned = true, isEager = false, isAnew = false, isFactory = false, isMaking = false, isInitialized = false;
  void* object = nullptr;

  bool isOne() const { return !isAnew && !isFactory; }
  bool admits() const {
    return !rule || !Making::innermost || !Making::innermost->type || rule(classOf(*Making::innermost->type));
  }
  /// The object as one of the types it is found as; null when it is not found as that.
  void* as(std::string_view wanted, void* whole) {
    for (Face& face : faces) {
      if (face.type != wanted) continue;
      if (face.cast) return face.cast(whole);
      if (whole != object) return castTo(whole, *info, *face.base);
      if (!face.seen) face.seen = castTo(whole, *info, *face.base);
      return face.seen;
    }
    return nullptr;
  }
  template <class T>
  T* as() {
    return object ? static_cast<T*>(as(typeKey<T>.name, object)) : nullptr;
  }
  bool hasTurn() const {
    return isFoundAs(typeKey<IInitializable>.name) || isFoundAs(typeKey<ITickable>.name) ||
           isFoundAs(typeKey<ILateTickable>.name) || isFoundAs(typeKey<IFixedTickable>.name) ||
           isFoundAs(typeKey<IDisposable>.name);
  }
  bool isFoundAs(std::string_view wanted) const {
    return std::any_of(faces.begin(), faces.end(), [wanted](const Face& face) { return face.type == wanted; });
  }
  void* get();
  void* make(void** values);
};

struct Container::State {
  struct Found {
    Provider* provider;
    std::string_view as;
  };
  /// In the order in which they came: what the container made, and what it will only dispose.
  struct Thing {
    void* object;
    const Recipe* recipe;  // none where somebody else destroys it
    Provider* provider;    // none where nobody finds it
  };
  /// Everything that a constructor or an Inject method asks for.
  class Arguments {
   public:
    Arguments(State& state, std::span<const Need> needs, void** given);
    ~Arguments();
    /// What was made for it alone belongs to whoever is called with these.
    void** handOver();

   private:
    void* provide(State& state, const Need& need);
    std::vector<void*> all_;
    std::vector<std::vector<void*>> lists_;
    std::vector<detail::Source> sources_;
    std::vector<std::pair<const Recipe*, void*>> own_;
  };
  enum class Stage { Installing, Running, Disposed };

  explicit State(Container& self, State* parent)
      : self(self), parent(parent), signals(parent ? &parent->signals : nullptr) {}

  Container& self;
  State* parent;
  SignalBus signals;
  Stage stage = Stage::Installing;
  std::vector<State*> children;  // null where one has gone
  std::vector<std::unique_ptr<Container>> nested;
  std::vector<std::function<void(Container&)>> handedDown;

  std::vector<std::unique_ptr<Provider>> providers;
  std::unordered_map<std::string_view, std::vector<Provider*>> index;
  std::size_t indexed = 0;  // bindings so far in the index; a line that is still being written is not yet
  std::string_view installer;

  std::vector<Thing> things;
  std::vector<void*> order;                        // of those who wait for their injection
  std::unordered_map<void*, Injectable*> waiting;  // by where the whole object begins
  std::shared_ptr<const std::vector<Provider*>> ticking, lateTicking, fixedTicking;
  int ticks = 0;  // under way

  const std::vector<Provider*>& boundAs(std::string_view type);
  Found find(const Need& need);
  void collect(const Need& need, std::vector<void*>& all);
  void mustLive(std::string_view type) const;
  void* construct(const Recipe& recipe, void** given);
  void* create(const Recipe& recipe, void** given);
  void inject(Injectable& object);
  void injectLevels(Injectable& object, const detail::InjectLevel* level);
  void injectIfWaiting(void* object);
  void initialize();
  template <class T>
  void call(std::shared_ptr<const std::vector<Provider*>> State::* list, void (T::*method)());
  void dispose();
  bool isBusy() const;
  void end();
};

// Asking

const std::vector<Provider*>& Container::State::boundAs(std::string_view type) {
  for (; indexed < providers.size(); ++indexed) {
    for (const Face& face : providers[indexed]->faces) index[face.type].push_back(providers[indexed].get());
  }
  static const std::vector<Provider*> none;
  auto found = index.find(type);
  return found == index.end() ? none : found->second;
}

/// The nearest container that has it for this asker decides; there a binding as `const T` comes before one as T.
Container::State::Found Container::State::find(const Need& need) {
  const Provider* refusing = nullptr;
  for (State* at = this; at; at = at->parent) {
    for (const TypeKey* type = need.type;; type = type->plain) {
      Provider* found = nullptr;
      for (Provider* provider : at->boundAs(type->name)) {
        if (provider->name != need.id) continue;
        if (!provider->admits()) {
          refusing = provider;
        } else if (found) {
          fail("there are several " + spoken(need) + " for " + asker() + ", from " + spoken(found->type) + " and " +
               spoken(provider->type));
        } else {
          found = provider;
        }
      }
      if (found) return {found, type->name};
      if (type == type->plain) break;
    }
  }
  if (need.isOptional) return {};
  if (!refusing) fail("nobody provides " + spoken(need) + " for " + asker());
  std::string by = refusing->installer.empty() ? "" : " by " + spoken(refusing->installer);
  fail(asker() + " may not have " + spoken(need) + ", which is bound" + by + " for others only");
}

void Container::State::collect(const Need& need, std::vector<void*>& all) {
  if (parent) parent->collect(need, all);
  for (Provider* provider : std::vector(boundAs(need.type->name))) {
    if (provider->name == need.id && provider->isOne() && provider->admits())
      all.push_back(provider->as(need.type->name, provider->get()));
  }
}

Container::State::Arguments::Arguments(State& state, std::span<const Need> needs, void** given) {
  all_.reserve(needs.size());
  lists_.reserve(needs.size());  // so that nothing moves
  sources_.reserve(needs.size());
  for (const Need& need : needs) {
    if (need.ask != Ask::Given)
      all_.push_back(provide(state, need));
    else if (given && *given)
      all_.push_back(*given++);
    else
      fail(asker() + " needs a plain " + spoken(need) + ", which must be given() in its binding or to a factory");
  }
}

void* Container::State::Arguments::provide(State& state, const Need& need) {
  if (need.ask == Ask::All) {
    state.collect(need, lists_.emplace_back());
    return &lists_.back();
  }
  auto [provider, type] = state.find(need);
  if (!provider) return nullptr;
  if (need.ask == Ask::Later) return &sources_.emplace_back(detail::Source{provider, type});
  if (need.ask == Ask::One) return provider->as(type, provider->get());
  if (!provider->isAnew) fail(asker() + " wants a " + spoken(need) + " of its own, but there is one for all");
  void* made = provider->make(provider->given.data());
  own_.emplace_back(provider->recipe, made);
  return provider->as(type, made);
}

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

void* Container::State::construct(const Recipe& recipe, void** given) {
  mustLive(recipe.key->name);
  if (!recipe.make)
    fail(spoken(recipe.key->name) + " cannot be made: say from() where it comes, or declare its constructor INJECTED");
  Making making(recipe);
  return recipe.make(Arguments(*this, recipe.needs, given).handOver());
}

void Container::State::inject(Injectable& object) {
  Making making(codeName(typeid(object)), &typeid(object));
  injectLevels(object, object.injectLevel());
}

void Container::State::injectLevels(Injectable& object, const detail::InjectLevel* level) {
  if (!level) return;
  injectLevels(object, level->base);
  level->call(object, Arguments(*this, level->needs, nullptr).handOver());
}

/// Whoever gets an object that waits for its injection gets it injected.
void Container::State::injectIfWaiting(void* object) {
  auto found = waiting.find(object);
  if (found == waiting.end()) return;
  Injectable& injectable = *found->second;
  waiting.erase(found);
  inject(injectable);
}

/// A new object, ready for use.
void* Container::State::create(const Recipe& recipe, void** given) {
  void* made = construct(recipe, given);
  try {
    if (Injectable* injectable = recipe.injectable(made)) inject(*injectable);
  } catch (...) {
    destroyNow(recipe, made);
    throw;
  }
  return made;
}

void* Provider::make(void** values) {
  Container::State& state = *home;
  if (maker) {
    state.mustLive(type);
    Making making(type, info);
    return maker(state.self, values);
  }
  return state.create(*recipe, values);
}

/// The one object.
void* Provider::get() {
  Container::State& state = *home;
  if (object) {
    if (!state.waiting.empty()) state.injectIfWaiting(object);
    return object;
  }
  if (isAnew) fail(spoken(type) + " is made anew for each: " + asker() + " must ask for an Owned one");
  if (isMaking) failCircle(type);
  struct Mark {
    bool& isSet;
    explicit Mark(bool& mark) : isSet(mark) { isSet = true; }
    ~Mark() { isSet = false; }
  } mark(isMaking);
  if (maker) {
    object = make(given.data());
    state.things.push_back({object, isOwned ? recipe : nullptr, this});
  } else {
    object = state.construct(*recipe, given.data());
    state.things.push_back({object, recipe, this});
    if (Injectable* injectable = recipe->injectable(object)) state.inject(*injectable);
  }
  return object;
}

void* detail::Source::get() const {
  return provider->as(type, provider->get());
}
void* detail::Source::make(void** given) const {
  return provider->productCast(provider->make(given));
}

// The course of a container's life

void Container::State::initialize() {
  auto fill = [this](std::string_view type) {
    std::vector<Provider*> all;
    for (auto& provider : providers) {
      if (!provider->object || !provider->isFoundAs(type)) continue;
      auto isLater = [](int order, const Provider* other) { return order < other->order; };
      all.insert(std::upper_bound(all.begin(), all.end(), provider->order, isLater), provider.get());
    }
    return std::make_shared<const std::vector<Provider*>>(std::move(all));
  };
  auto initializing = fill(typeKey<IInitializable>.name);
  for (Provider* provider : *initializing) {
    if (std::exchange(provider->isInitialized, true) || stage == Stage::Disposed) continue;
    try {
      provider->as<IInitializable>()->Initialize();
    } catch (...) {
      console::report(std::current_exception(), "initializing " + spoken(provider->type));
    }
  }
  ticking = fill(typeKey<ITickable>.name);
  lateTicking = fill(typeKey<ILateTickable>.name);
  fixedTicking = fill(typeKey<IFixedTickable>.name);
}

template <class T>
void Container::State::call(std::shared_ptr<const std::vector<Provider*>> State::* list, void (T::*method)()) {
  if (auto now = this->*list; now && !now->empty()) {
    ++ticks;
    for (Provider* provider : *now) {
      if (stage == Stage::Disposed) break;
      try {
        (provider->as<T>()->*method)();
      } catch (...) {
        console::report(std::current_exception(), "ticking " + spoken(provider->type));
      }
    }
    --ticks;
  }
  for (std::size_t i = 0; i < children.size(); ++i) {
    if (children[i]) children[i]->call(list, method);
  }
}

void Container::State::dispose() {
  if (std::exchange(stage, Stage::Disposed) == Stage::Disposed) return;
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
  signals.clear();
}

bool Container::State::isBusy() const {
  auto isBusyThing = [](const Thing& thing) {
    Lifetime* lifetime = thing.recipe ? thing.recipe->lifetime(thing.object) : nullptr;
    return lifetime && lifetime->isBusy();
  };
  return ticks || std::any_of(things.begin(), things.end(), isBusyThing) ||
         std::any_of(children.begin(), children.end(), [](const State* child) { return child && child->isBusy(); });
}

/// Tasks end before anything is destroyed, since those who waited for them may still look at any of it.
void Container::State::end() {
  for (std::size_t i = children.size(); i-- > 0;) {
    if (!children[i]) continue;
    children[i]->end();
    children[i]->parent = nullptr;
  }
  children.clear();
  auto ending = std::exchange(things, {});
  std::vector<Lifetime*> lifetimes;
  for (Thing& thing : ending) {
    if (Lifetime* lifetime = thing.recipe ? thing.recipe->lifetime(thing.object) : nullptr) {
      lifetimes.push_back(lifetime);
      markEnding(*lifetime);
    }
  }
  for (std::size_t i = lifetimes.size(); i-- > 0;) endLifetime(*lifetimes[i]);
  for (std::size_t i = ending.size(); i-- > 0;) {
    if (ending[i].recipe) ending[i].recipe->destroy(ending[i].object);
  }
  for (auto& provider : providers) provider->object = nullptr;
}

// What installers say

Binding& Binding::asInterfaces() {
  serveNothing();
  return andInterfaces();
}
Binding& Binding::andInterfaces() {
  std::size_t before = provider_->faces.size();
  addInterfaces(classOf(*provider_->info), provider_->faces);
  if (provider_->faces.size() == before) fail(spoken(provider_->type) + " is bound to its interfaces but has none");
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
void Binding::serveNothing() {
  provider_->faces.clear();
}
void Binding::serveAs(const TypeKey& type, void* (*cast)(void*)) {
  provider_->faces.push_back({type.name, cast});
}
void Binding::give(std::shared_ptr<void> keeper, std::vector<void*> values) {
  provider_->keeper = std::move(keeper);
  provider_->given = std::move(values);
}
void Binding::makeWith(std::function<void*(Container&, void**)> maker, bool isOwned) {
  provider_->maker = std::move(maker);
  provider_->isOwned = isOwned;
}

Provider& Container::add(const TypeKey& type, const std::type_info* info) {
  Provider& provider = *state_->providers.emplace_back(std::make_unique<Provider>());
  provider.home = state_.get();
  provider.type = type.name;
  provider.info = info;
  provider.installer = state_->installer;
  provider.faces.push_back({type.name, same});
  return provider;
}
Provider& Container::add(const Recipe& recipe) {
  Provider& provider = add(*recipe.key, recipe.type);
  provider.recipe = &recipe;
  return provider;
}
Provider& Container::add(const TypeKey& type, const std::type_info& info, void* object, std::shared_ptr<void> keeper) {
  Provider& provider = add(type, &info);
  provider.object = object;
  provider.keeper = std::move(keeper);
  state_->things.push_back({object, nullptr, &provider});
  return provider;
}
Binding Container::addFactory(const TypeKey& type, const Recipe* recipe, void* (*cast)(void*)) {
  Provider& provider = add(type, nullptr);
  provider.recipe = recipe;
  provider.isFactory = true;
  if (cast) provider.productCast = cast;
  return Binding(provider);
}

bool Container::has(const TypeKey& type, std::string_view name) const {
  for (State* at = state_.get(); at; at = at->parent) {
    for (Provider* provider : at->boundAs(type.name)) {
      if (provider->name == name) return true;
    }
  }
  return false;
}
void Container::unbind(const TypeKey& type, std::string_view name) {
  for (auto& provider : state_->providers) {
    if (provider->name == name)
      std::erase_if(provider->faces, [&](const Face& face) { return face.type == type.name; });
  }
  state_->index.clear();
  state_->indexed = 0;
}

void Container::run(Installer& installer, const TypeKey& type) {
  std::string_view outer = std::exchange(state_->installer, type.name);
  installer.Install(*this);
  state_->installer = outer;
}
void Container::handDown(std::function<void(Container&)> bind) {
  state_->handedDown.push_back(std::move(bind));
}

// What its owner does with it

Container::Container(Container* parent)
    : state_(std::make_shared<State>(*this, parent ? parent->state_.get() : nullptr)) {
  bindInstance(*this);
  bindInstance(state_->signals);
  if (!parent) return;
  parent->state_->children.push_back(state_.get());
  for (auto& bind : std::exchange(parent->state_->handedDown, {})) bind(*this);
}

Container::~Container() {
  state_->dispose();
  if (State* parent = std::exchange(state_->parent, nullptr)) {
    auto& siblings = parent->children;  // somebody may be walking them
    std::replace(siblings.begin(), siblings.end(), state_.get(), static_cast<State*>(nullptr));
    while (!siblings.empty() && !siblings.back()) siblings.pop_back();
  }
  if (state_->isBusy() && Loop::exists())
    Loop::current().atFrameEnd([state = state_] { state->end(); });
  else
    state_->end();
}

void Container::start() {
  State& state = *state_;
  if (state.stage == State::Stage::Installing) state.stage = State::Stage::Running;
  for (void* object : std::exchange(state.order, {})) state.injectIfWaiting(object);
  for (std::size_t i = 0; i < state.providers.size(); ++i) {
    Provider& provider = *state.providers[i];
    if (provider.isOne() && (provider.isEager || provider.hasTurn())) provider.get();
  }
  state.initialize();
}

void* Container::ask(const Need& need) {
  auto [provider, type] = state_->find(need);
  return provider ? provider->as(type, provider->get()) : nullptr;
}
void* Container::makeNow(const Recipe& recipe, void** given) {
  return state_->create(recipe, given);
}
void Container::keep(const Recipe& recipe, void* object) {
  state_->things.push_back({object, &recipe, nullptr});
}

void Container::inject(Injectable& object) {
  if (!object.injectLevel()) return;
  if (state_->stage != State::Stage::Installing) return state_->inject(object);
  void* whole = dynamic_cast<void*>(&object);
  state_->order.push_back(whole);
  state_->waiting[whole] = &object;
}
void Container::injectNow(Injectable& object) {
  state_->inject(object);
}
SignalBus& Container::signals() {
  return state_->signals;
}

void Container::tick() {
  state_->call(&State::ticking, &ITickable::Tick);
}
void Container::lateTick() {
  state_->call(&State::lateTicking, &ILateTickable::LateTick);
}
void Container::fixedTick() {
  state_->call(&State::fixedTicking, &IFixedTickable::FixedTick);
}

Container& Container::nest() {
  auto forOthers = std::exchange(state_->handedDown, {});
  Container& inner = *state_->nested.emplace_back(std::make_unique<Container>(this));
  state_->handedDown = std::move(forOthers);
  return inner;
}
void Container::dispose() {
  state_->dispose();
}

}  // namespace ladle
