/*
 * Keeps the books on gems and adds them up. In the watched phases of a frame the gems are compared
 * with those before; a gain is noted in the universe's save and a loss in the world's. The sum is
 * the gems there are, less the noted gains, plus what was spent in every world. Who starts with
 * 10, wins 5 and spends 3 has 12, and 12 - 5 + 3 is 10 again. Gems from purchases are left out on
 * both sides.
 */
#include "app/two_devices/ledger.hpp"

#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "app/power_cuts/belongings.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/universe/universe_manager.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

// Both saves keep the variables of graphs, whatever their names.

int noted(const IPersistentData& save) {
  // A save without the entry, or with one that is no number, counts as 0.
  const PersistentDataStoreObject* entry = save.flowGraphDictionary.Find("ledger");
  return entry ? fromText<int>(entry->value).value_or(0) : 0;
}
void note(IPersistentData& save, long change) {
  save.flowGraphDictionary.Set("ledger", {"System.Int32", toText(noted(save) + int(change))});
}

/// Not counting those that came with purchases.
long gemsOf(universe::WorldManager& world) {
  const PersistentUniverseStateData& universe = *world.Data().UniverseStateData;
  long sum = gemsIn(world.World(), universe);
  for (const PersistentPendingPurchaseData& purchase : universe.storePurchasesData)
    sum -= gemsIn(world.World(), purchase);
  return sum;
}

// Keeps the result outside the coroutine, which returns nothing. Without a save it stays 0.
struct Reader final : Lifetime {
  int spent = 0;
  Task<> read(Owned<PersistentWorldDataLoader> saves) {
    const auto state = co_await saves->LoadPersistentDataAsync({}, WithOverrides::No);
    if (state) spent = noted(*state);
  }
};

/// Of a world that is not alive, from its save.
int spentIn(Driver& driver, const std::string& world) {
  universe::WorldManager& here = driver.world();
  const SavedWithUniverse isSaved = IsSavedWith(*here.Data().UniverseStateData, world);
  auto reader = makeOwned<Reader>();
  // Loading needs frames to go on, so the game runs here until it is done.
  const Task<> reading = reader->read(
      here.World().make<PersistentWorldDataLoader>(UserDataIdentifier{here.UserIdentifier(), world, isSaved}));
  while (!reading.isDone()) driver.host().loop().frame();
  return reader->spent;
}

}  // namespace

void Ledger::keep(Driver& driver) {
  if (std::exchange(host_, &driver.host()) == host_) return;
  noting_.clear();
  // The listeners hold on to this ledger and to the driver, so both must be there as long as
  // frames run.
  for (Phase phase : {Phase::Input, Phase::LateUpdate})
    noting_ += host_->loop().on(phase, [this, &driver] { note(driver); });
}

void Ledger::note(Driver& driver) {
  universe::WorldManager* world = driver.host().activeWorld();
  // While a world loads nothing is compared, and the old count stays for later.
  if (!world || !world->LoadingComplete()) return;
  const long gems = gemsOf(*world), change = gems - std::exchange(gems_, gems);
  const auto& universe = world->Data().UniverseStateData;
  // Another universe with 30 gems instead of 100 is no loss of 70. The count has already been
  // replaced above, so the next comparison starts from the new one.
  if (std::exchange(universe_, universe) != universe) return;
  if (change > 0) ladle::note(*universe, change);
  // Noted as a positive number: from 50 to 45 adds 5 to what was spent in this world.
  if (change < 0) ladle::note(*world->Data().StateData, -change);
}

long sumOfLedger(Driver& driver) {
  Loop& loop = driver.host().loop();
  auto isTravelling = [&] {
    const universe::WorldManager* here = driver.host().activeWorld();
    return !here || !here->LoadingComplete() ||
           driver.container().get<universe::UniverseManager>().GetLoadedWorldCount() > 1;
  };
  for (int frame = 0; frame < 60 * 60 && isTravelling(); ++frame) loop.frame();

  // Asked for only after the frames above, since a journey may have ended in another world. Its
  // own spending is added from the live data at the end, so the loop has to leave it out.
  const std::string here = driver.world().WorldIdentifier();
  long spentElsewhere = 0;
  for (const std::string& world : WorldsWithSaves(*driver.world().Data().UniverseStateData))
    if (world != here) spentElsewhere += spentIn(driver, world);
  loop.frame();  // the last change may have come too late to be noted in its own
  const auto& data = driver.world().Data();
  return gemsOf(driver.world()) - noted(*data.UniverseStateData) + noted(*data.StateData) + spentElsewhere;
}

}  // namespace ladle
