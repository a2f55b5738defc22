/*
 * Runs the container from binding to teardown: parameters are filled by their types, rules narrow
 * who may have a binding, existing objects are injected, and failures are read back as text. Many
 * of the classes append to one shared string that the tests compare whole, so the order of
 * injection, start, ticks and destruction is checked too. Injecting an existing object waits for
 * start(), or until that object is asked for, so the moment of start() matters to the expected
 * text.
 */
#include "kernel/injection/container.hpp"

#include <optional>
#include <string>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/injection/injectable.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::string told;  // what the objects of a test have done; each test clears it

// What does not derive from std::exception escapes to GoogleTest. A call that succeeds yields a
// text that none of the expected messages matches, so its test fails.
template <class Call>
std::string failure(Call call) {
  try {
    call();
  } catch (const std::exception& e) {
    return e.what();
  }
  return "no failure";
}

struct Containers : testing::Test {
  // The fixture is new for each test but the string is global; this also wipes what the previous
  // container's destructor appended after its test body.
  Containers() { told.clear(); }
  Container container;
};

// Being inline, the namespace lets the tests write plain ILog, and the expected messages name it
// without zeph as well.
inline namespace zeph {
struct ILog {
  virtual ~ILog() = default;
  virtual std::string name() const = 0;
};
}  // namespace zeph
struct Log : ILog {
  std::string name() const override { return "log"; }
};
struct Stove {
  int heat = 3;
};
struct Ladle {
  // The parameters have their own parentheses so that their commas do not split the macro's
  // arguments. A plain string is not looked up by type and must be given().
  INJECTED(Ladle, (Stove & stove, std::string size)) : stove(stove), size(std::move(size)) {}
  Stove& stove;
  std::string size;
};

// Stays incomplete, which is enough for pointers. Nothing binds it, so the pointers to it are
// expected to be null.
struct Fridge;
// The expectations sit in the constructor and count only if a Cook is really made, which the test
// proves by finding "cooking" afterwards.
struct Cook : IInitializable {
  INJECTED(Cook, (const Stove& stove, ILog* log, Fridge* none, std::vector<ILog*> logs, Owned<Ladle> own,
                  Lazy<ILog> lazy, Factory<Ladle, std::string> makeLadle, Container& home, Named<int, "Hours"> hours,
                  Named<const ILog*, "Other"> other, Named<std::string*, "Nickname"> nickname, std::string name,
                  Given<ILog&> given)) {
    // The factory call brings its own string, while the owned ladle has the one given to its
    // binding; both share the bound stove.
    auto big = makeLadle("big");
    EXPECT_EQ(stove.heat, 3);
    EXPECT_EQ(&own->stove, &big->stove);
    EXPECT_EQ(own->size + ", " + big->size + ", " + name + ", " + *nickname.value, "small, big, Maurice, Momo");
    EXPECT_THAT(logs, ElementsAre(log));
    EXPECT_EQ(&*lazy, log);
    EXPECT_EQ(&home.get<Stove>(), &stove);
    EXPECT_EQ(hours, 5);
    // A pointer makes a parameter optional. Other stays null although an ILog is bound, because
    // none is bound under that name.
    EXPECT_TRUE(!none && !other.value);
    EXPECT_NE(&static_cast<ILog&>(given), log);
  }
  void Initialize() override { told += "cooking"; }
};

TEST_F(Containers, GiveEachParameterWhatItsTypeAsksFor) {
  Log another;
  container.bind<Stove>();
  container.bind<Log>().asInterfaces();
  container.bind<Ladle>().given("small").anew();
  container.bindFactory<Ladle>();
  container.bindValue("Hours", 5);
  container.bindValue("Nickname", std::string("Momo"));
  // Given values find their parameters by type: the text becomes name, and another goes to the
  // Given<ILog&> parameter, which therefore differs from log.
  container.bind<Cook>().given("Maurice", another).asInterfaces();
  container.start();
  EXPECT_EQ(told, "cooking");
  // asInterfaces() offers a Cook as its interfaces alone, so it is initialized but cannot be found
  // as itself.
  EXPECT_FALSE(container.find<Cook>());
}

struct SavedState {
  int coins = 0;
};
struct ICurrency {
  virtual ~ICurrency() = default;
};
struct EconomyAccessor : ICurrency {};

bool writers(const Class& asker) {
  return containsAny(asker.name, {"Controller", "PurchaseUIView"});
}
bool readers(const Class& asker) {
  return containsAny(asker.name, {"Accessor", "System", "Controller"});
}
// The namespace is a second way in: Ribbon has no matching name but lives in World.BixWorld.UI.
bool contexts(const Class& asker) {
  return containsAny(asker.name, {"System", "View", "Accessor", "Node"}) ||
         containsAny(asker.space, {"UI", "BixWorld"});
}
// Asks for a base class rather than a piece of the name, which is how Splash gets in.
bool loadingScreens(const Class& asker) {
  return asker.is("ILoadingUISystem");
}

// Pointers turn a refusal into null instead of an exception, so had spells out what was admitted,
// in the order w, r, c, s.
struct Asker {
  INJECTED(Asker, (SavedState * writable, const SavedState* readable, ICurrency* context, Stove* screen))
      : had(std::string(writable ? "w" : "") + (readable ? "r" : "") + (context ? "c" : "") + (screen ? "s" : "")) {}
  std::string had;
};

}  // namespace

namespace bistro {
CLASS_SPACE("World.BixWorld.UI")
struct CurrencyController : Asker {
  using Asker::Asker;
};
struct DataSaveSystem : Asker {
  using Asker::Asker;
};
struct PurchaseUIView : Asker {
  using Asker::Asker;
};
struct Ribbon : Asker {
  using Asker::Asker;
};
}  // namespace bistro

namespace {

struct ILoadingUISystem {};
struct Splash : Asker, ILoadingUISystem {
  using Asker::Asker;
};

TEST_F(Containers, KeepBindingsForThoseWhomTheirRuleAdmits) {
  SavedState state;
  Stove screen;
  container.bindInstance(state).onlyFor(writers);
  container.bindInstance<const SavedState>(state).onlyFor(readers);
  container.bind<EconomyAccessor>().asInterfaces().onlyFor(contexts);
  container.bindInstance(screen).onlyFor(loadingScreens);
  // The name passes writers and readers, and the namespace passes contexts. DataSaveSystem below
  // is no writer, so it lacks the w.
  EXPECT_EQ(container.make<bistro::CurrencyController>()->had, "wrc");
  EXPECT_EQ(container.make<bistro::DataSaveSystem>()->had, "rc");
  EXPECT_EQ(container.make<bistro::PurchaseUIView>()->had, "wrc") << "whoever may write may read";
  EXPECT_EQ(container.make<bistro::Ribbon>()->had, "c") << "by its namespace";
  EXPECT_EQ(container.make<Asker>()->had, "");
  EXPECT_EQ(container.make<Splash>()->had, "s");
}

struct Guest : Injectable {
  // Runs on an object that already exists. A derived class's INJECT adds a level and does not
  // replace this one.
  INJECT(Guest, (SavedState & state)) { told += std::to_string(state.coins); }
};
struct GuestController : Guest {};
struct VipController final : GuestController {
  INJECT(VipController, (const Stove& stove)) { told += "+" + std::to_string(stove.heat); }
};

TEST_F(Containers, InjectExistingObjectsLevelByLevelAndJudgeTheirOwnClass) {
  SavedState state{7};
  container.bindInstance(state).onlyFor(writers);
  container.bind<Stove>();
  // Both are injected before start() and so have to wait. Only early is also bound, which lets
  // get() ask for it ahead of time.
  VipController waiting, early;
  container.inject(waiting);
  container.inject(early);
  container.bindInstance(early);
  EXPECT_EQ(told, "") << "installing is still under way";
  container.get<VipController>();
  EXPECT_EQ(told, "7+3") << "whoever is asked for is injected before";
  container.start();
  // The earlier "7+3" came from early; start() adds the same for waiting and does not inject early
  // again.
  EXPECT_EQ(told, "7+37+3");
  Guest guest;
  // The object's own class is judged: VipController has "Controller" in its name and may have the
  // state, a bare Guest may not.
  EXPECT_THAT(failure([&] { container.inject(guest); }), HasSubstr("Guest may not have"));
}

class HostController final : public Guest {
 public:
  const Stove* stove = nullptr;
  Fridge* fridge = nullptr;
  Owned<Ladle> ladle;
  std::vector<ILog*> logs;
  // Lists the members to fill by type. Without maybe() a missing binding is a failure, as stove
  // shows in the test; with it the pointer stays null.
  WANTS(HostController, stove, maybe(fridge), ladle, logs);
};

TEST_F(Containers, FillTheMembersThatAClassWants) {
  SavedState state{7};
  container.bindInstance(state).onlyFor(writers);
  container.bind<Ladle>().given("small").anew();
  container.bind<Log>().asInterfaces();
  container.start();
  HostController host;
  EXPECT_THAT(failure([&] { container.inject(host); }), HasSubstr("Stove for HostController"));
  container.bind<Stove>();
  container.inject(host);
  EXPECT_EQ(host.stove, &container.get<Stove>());
  EXPECT_EQ(host.fridge, nullptr);
  EXPECT_EQ(host.ladle->size, "small");
  EXPECT_THAT(host.logs, ElementsAre(&container.get<ILog>()));
  // The failed attempt had already injected the Guest level and is not undone, so the second
  // attempt adds another 7.
  EXPECT_EQ(told, "77") << "the base comes first";
}

struct Apron {
  ~Apron() { told += "~apron"; }
};
struct Helper {
  // The apron is already made when the missing Stove stops the construction, so it must be
  // destroyed on the way out.
  INJECTED(Helper, (Owned<Apron>, Stove&)) {}
};

TEST_F(Containers, FreeWhatWasMadeForOneWhoCannotBeMade) {
  container.bind<Apron>().anew();
  container.bind<Helper>();
  container.start();
  EXPECT_THAT(failure([&] { container.get<Helper>(); }), HasSubstr("Stove"));
  EXPECT_EQ(told, "~apron");
}

template <int id>
struct Worker final : IInitializable, ITickable, IDisposable {
  ~Worker() override { told += "~" + std::to_string(id); }
  void Initialize() override { told += "i" + std::to_string(id); }
  void Tick() override { told += "t" + std::to_string(id); }
  void Dispose() override { told += "d" + std::to_string(id); }
};

TEST_F(Containers, StartInOrderAndEndInReverseWithChildrenFirst) {
  std::optional<Container> universe(std::in_place);
  Worker<9> guest;
  universe->bind<Worker<1>>().andInterfaces();
  universe->bind<Worker<2>>().andInterfaces();
  // The negative order moves this one ahead of 1 and 2 when initializing and ticking, though it is
  // bound after them.
  universe->bind<Worker<3>>().asInterfaces().order(-5);
  universe->bind<Worker<4>>().atStart();  // found as itself only, so nobody initializes or disposes it
  universe->start();
  EXPECT_EQ(std::exchange(told, ""), "i3i1i2");
  Container world(&*universe);
  world.bindInstance(guest).asInterfaces();
  world.bind<Worker<5>>().asInterfaces();
  world.start();
  universe->tick();
  // Ticking the parent ticks its own objects first and then those of its child, where 9 was bound
  // before 5.
  EXPECT_EQ(std::exchange(told, ""), "i9i5t3t1t2t9t5");
  universe->dispose();
  universe->tick();
  // Children are disposed first. Within the universe the result is the reverse of the binding
  // order, not of i3i1i2, and the tick after dispose() adds nothing.
  EXPECT_EQ(std::exchange(told, ""), "d5d9d3d2d1");
  universe.reset();
  // The parent's end also frees 5, which the child made. Worker 9 belongs to the test and is left
  // alone, while 4 is destroyed though never disposed.
  EXPECT_EQ(std::exchange(told, ""), "~5~4~3~2~1");
}

struct Baker final : Lifetime {
  ~Baker() { told += "~"; }
  Task<> bake() {
    // Its destructor reveals when the suspended coroutine's locals are destroyed.
    struct Oven {
      ~Oven() { told += "off "; }
    } oven;
    co_await nextFrame();
    told += "never";
  }
  Task<> closeShop(std::optional<Container>& shop) {
    co_await nextFrame();
    // Destroys the container that made this Baker while its own method runs. The Baker has to
    // survive until the task finishes, or the next line would touch a dead object.
    shop.reset();
    told += "last words ";
  }
};

TEST_F(Containers, EndTheTasksOfWhatTheyMadeAndOutliveTheOneThatRuns) {
  Loop loop(std::make_unique<VirtualClock>());
  std::optional<Container> shop(std::in_place);
  shop->bind<Baker>();
  auto baking = shop->get<Baker>().bake();
  shop.reset();
  // The task ends before its Baker does, so the locals of bake() never outlive the object they may
  // use.
  EXPECT_EQ(std::exchange(told, ""), "off ~");
  shop.emplace().bind<Baker>();
  auto closing = shop->get<Baker>().closeShop(shop);
  loop.frame();
  EXPECT_EQ(told, "last words ~");
}

TEST_F(Containers, ReplaceWhatIsTakenBack) {
  Container world(&container);
  Log mine;
  world.bind<Log>();
  world.unbind<Log>();
  world.bindInstance(mine);
  EXPECT_EQ(&world.get<Log>(), &mine);
  // Makes a Log but hands it out through Factory<ILog>, the type that Writer asks for.
  world.bindFactory<Log, ILog>();
  struct Writer {
    INJECTED(Writer, (Factory<ILog> make)) { told = make()->name(); }
  };
  world.make<Writer>();
  EXPECT_EQ(told, "log");
}

// A and B need each other, so neither can be made first. Menu enters from outside and is left out
// of the reported circle.
struct B;
struct A {
  INJECTED(A, (B&)) {}
};
struct B {
  INJECTED(B, (A&)) {}
};
struct Menu {
  INJECTED(Menu, (A&)) {}
};
struct Shy {
  INJECTED(Shy, (ILog&)) {}
};
struct Panel {
  INJECTED(Panel, (Shy&)) {}
};
struct Desk {};
// Shy matches no name in writers, so its ILog exists but is refused. The message names this
// installer as the one that bound it.
struct PanelInstaller : Installer {
  void Install(Container& container) override {
    container.bind<Log>().asInterfaces().onlyFor(writers);
    container.bind<Panel>();
    container.bind<Shy>();
  }
};

TEST_F(Containers, TellInOneLineWhatIsMissingAndForWhom) {
  container.bind<Panel>();
  container.bind<Shy>();
  container.bind<A>();
  container.bind<B>();
  container.bind<Menu>();
  container.bind<Ladle>();
  container.bind<Stove>();
  container.bind<Desk>().from([](Container&) -> Desk* { return nullptr; });
  std::pair<std::function<void()>, std::string> cases[] = {
      {[&] { container.get<ILog>(); }, "nobody provides ILog for the container's owner"},
      {[&] { container.get<Panel>(); }, "nobody provides ILog for Shy, which is being made for Panel"},
      {[&] { container.get<Menu>(); }, "circle: A needs B, which needs A"},
      {[&] { container.get<Desk>(); }, "Desk is not where its binding looks for it"},
      {[&] { container.get<Ladle>(); }, "Ladle needs a plain std::basic_string<char>, which must be given()"},
      {[&] {
         // A container of its own keeps these bindings away from the outer one, where the first
         // cases rely on ILog being unbound.
         Container inner(&container);
         inner.install<PanelInstaller>();
         inner.get<Panel>();
       },
       "Shy may not have ILog, which is bound by PanelInstaller for others only"},
      {[&] {
         Container inner(&container);
         inner.bind<Log>().asInterfaces();
         inner.bind<Log>().asInterfaces();
         inner.get<ILog>();
       },
       "there are several ILog"},
  };
  // Compilers put the anonymous namespace into type names; stripping it lets the expected messages
  // stay short.
  for (auto& [call, message] : cases)
    EXPECT_THAT(replaceAll(failure(call), "(anonymous namespace)::", ""), HasSubstr(message));
}

}  // namespace
