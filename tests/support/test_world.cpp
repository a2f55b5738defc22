#include "support/test_world.hpp"

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/scene_installer.hpp"
#include "flow/state_machine/state_machine_installer.hpp"
#include "foundation/localisation/localization_utils.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "foundation/tasks/task_installer.hpp"
#include "game/world_core/events/universe_event_installer.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/save_porting.hpp"
#include "game/world_core/timelines/timeline_installers.hpp"

namespace ladle {

TestWorld::TestWorld() {
  economy.currencies = {"SC", "XP", "STAR"};
  economy.currencyDefinitionData = {"SC", "HC", "XP", "STAR", "BT", "DT"};
  economy.levelThresholds = {0, 40, 120, 300};
  economy.starLevelThresholds = {0, 10, 25};
  economy.customers.spawnPerMinByLevel = {12, 14, 16};
  universeData.currencies = {"HC", "BT"};
  for (auto* currency : {"SC", "XP", "STAR"}) state.persistentCurrencyData.Add({{currency, 0}});
  for (auto* currency : {"HC", "BT"}) universeState.persistentCurrencyData.Add({{currency, 0}});
  state.starLevel = 1;
}

void TestWorld::Start() {
  // The deleter does nothing, because the fields belong to this TestWorld. The pointers lead to
  // the fields themselves and not to copies, so what a test changes after Start() shows through
  // data too.
  auto keep = [](auto& object) {
    return std::shared_ptr<std::remove_reference_t<decltype(object)>>(&object, [](auto*) {});
  };
  data = {keep(universeData), keep(economy), keep(missions), keep(looks), keep(state), keep(universeState), initial};
  universe.bindInstance(loop.clock());
  universe.bindInstance<zeph::IZephLogger>(logger);
  universe.bindInstance<zeph::IZephDevelopLogger>(*developLogger);
  universe.bindInstance<zeph::IApplicationEventListener>(player);
  universe.bindInstance(preferences);
  universe.bindInstance(random);
  universe.bindInstance(texts);
  universe.bind<zeph::LocalizationUtils>();
  universe.bind<zeph::LocalizedTimeSpanToStringConverter>();
  universe.install<zeph::ZephTaskInstaller>();
  universe.install<zeph::ZephStateMachineInstaller>(zeph::StateMachineSettings());
  universe.install<world::UniversalTimersInstaller>();
  universe.bindInstance<CrashReporter>(crashes);
  universe.bindInstance<IUserDataAccess>(document);
  universe.bindInstance<zeph::IAnalyticsManager>(analytics.manager);
  universe.bindInstance<AnalyticsService>(analytics);
  universe.bindInstance<zeph::IAdManager>(*ads);
  universe.bindInstance<zeph::IAttributionManager>(attribution);
  universe.bindInstance<zeph::IAdDataGetter>(advertisements);
  universe.bindInstance<zeph::IAdMediationAdapter>(advertisements);
  universe.install<universe::UniverseEventInstaller>();
  container.bindInstance<universe::IWorldManager>(*this);
  container.bindInstance(*loaders);
  InstallRules();
  // Needs the rules installed, as it works with the container, and comes before start() so that
  // whatever starts finds the save mended. A save to be ported is mended even if isSaveMended is
  // false.
  if (isSaveMended || PortRequired()) universe::MendSave(container);
  container.start();
  // Nothing waits for the loaders here, so Start() may return before they are done.
  loaders->Run({}).forget();
  ticking = loop.on(Phase::Update, [this] { container.tick(); });
  // Hears only what is fired from here on; signals from the container's start are not in the list.
  hearing = container.signals().observe([this](const AnySignal& signal) {
    // Keeps what follows the last dot: in "a.b.Opened" it is at 3, so the name is cut from 4,
    // "Opened". Without a dot, npos + 1 wraps to 0 and the whole name stays.
    signals.push_back(std::string(signal.name().substr(signal.name().rfind('.') + 1)));
  });
}

void TestWorld::InstallRules() {
  Content content(assetFolders());
  Prefabs prefabs(content);
  // A member, so that the installers live on after this method, unlike content and prefabs.
  rules = std::make_shared<Scene>("Rules");
  prefabs.make("scenes/rules.json", *rules, nullptr, [](Object& root) { root.setActive(false); });
  for (SceneInstaller* installer : rules->getAll<SceneInstaller>()) container.install(*installer);
}

// The currency must have an entry in one of the two saves, as the result of the second search is
// not checked. "DT" is defined by the constructor but gets no entry there.
zeph::BigNum TestWorld::Balance(const std::string& currency) {
  auto found = state.persistentCurrencyData.Find(currency);
  return (found ? found : universeState.persistentCurrencyData.Find(currency))->Amount();
}

void TestWorld::SetBalance(const std::string& currency, zeph::BigNum amount) {
  auto found = state.persistentCurrencyData.Find(currency);
  (found ? found : universeState.persistentCurrencyData.Find(currency))->SetAmount(amount);
}

}  // namespace ladle
