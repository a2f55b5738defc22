#include "support/test_world.hpp"

#include "game/composition/world_installers.hpp"
#include "game/world_core/events/universe_events.hpp"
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
  universe.install<world::UniversalTimersInstaller>();
  universe.bindInstance<CrashReporter>(crashes);
  universe.bindInstance<IUserDataAccess>(document);
  universe.bindInstance<zeph::IAnalyticsManager>(analytics);
  universe.bindInstance<zeph::IAttributionManager>(attribution);
  universe.bindInstance<zeph::IAdDataGetter>(advertisements);
  universe.bindInstance<zeph::IAdMediationAdapter>(advertisements);
  universe.signals().declare<universe::RewardAppliedEvent, universe::RewardConsumedEvent>(Audience::Optional);
  container.bindInstance<universe::IWorldManager>(*this);
  container.install<world::DataInstaller>();
  container.install<world::AccessorInstaller>();
  container.install<world::ControllerInstaller>();
  container.install<world::SystemInstaller>();
  container.install<world::TimelineEventSystem::TimelineEventSystemInstaller>();
  container.install<world::PersistentTimelineEventSystemInstaller>();
  container.install<world::WorldEventInstaller>();
  container.start();
  ticking = loop.on(Phase::Update, [this] { container.tick(); });
  hearing = container.signals().observe([this](const AnySignal& signal) {
    signals.push_back(std::string(signal.name().substr(signal.name().rfind('.') + 1)));
  });
}

zeph::BigNum TestWorld::Balance(const std::string& currency) {
  auto found = state.persistentCurrencyData.Find(currency);
  return (found ? found : universeState.persistentCurrencyData.Find(currency))->Amount();
}

void TestWorld::SetBalance(const std::string& currency, zeph::BigNum amount) {
  auto found = state.persistentCurrencyData.Find(currency);
  (found ? found : universeState.persistentCurrencyData.Find(currency))->SetAmount(amount);
}

}  // namespace ladle
