// What the two devices obey besides the driver's own commands.
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "app/power_cuts/bad_disk.hpp"
#include "app/two_devices/ledger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/online/social/account_linking.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/injection/container.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/social/logins.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

// Lets the loop run for a moment after asking for prices, then starts the purchase without waiting
// for it. It goes on in whatever frames the caller runs next.
void order(Driver& driver, const std::string& pack) {
  Store& store = driver.container().get<Store>();
  const Subscription asking = store.whenPricesAreReady([] {});
  driver.host().loop().run(0.2);
  driver.container().get<world::StorePurchaseSystem>().Buy(pack, {pack, "", "", false, "0"}).forget();
}

void pay(Driver& driver, Words& words, JsonNode&) {
  order(driver, words.next("PACK"));
  driver.answer("run " + words.next("SECONDS"));
}

void claim(Driver& driver, Words&, JsonNode&) {
  auto& purchases = driver.container().get<world::StorePurchaseSystem>();
  // Held by value and not by reference, as a claim may change the pending list while the loop
  // walks it.
  const Records waiting = driver.world().Data().UniverseStateData->pendingPurchasedItemsData;
  for (const PersistentPendingPurchaseData& purchase : waiting) purchases.Claim(purchase.identifier);
}

// Leaves the account that is linked now, starts to connect, and then taps as the player would
// while that attempt is under way. Whether it worked is read from the current user and not from
// the attempt's outcome: "isIn" is true only if his Facebook identity is the wanted person.
void enter(Driver& driver, Words& words, JsonNode& answer) {
  driver.answer("tap Body/Button");  // what the game has told him may be in the way
  auto& accounts = driver.container().get<world::AccountLinking>();
  if (accounts.IsFacebookConnected()) accounts.UnlinkFacebook();
  driver.host().container().get<SocialLogin>().logOut();  // or one that was cut short would go on as somebody else
  // Has to be under way before the taps below, which answer what it shows.
  Task<world::LinkOutcome> attempt = accounts.ConnectFacebook();
  const std::string person = words.next("PERSON");
  driver.answer("run 0.6");
  driver.answer("tap " + person);
  // At most 120 times half a second, so a minute of the game's time. The question may come at any
  // point, so the tap is tried after every wait.
  for (int wait = 0; wait < 120 && !attempt.isDone(); ++wait) {
    driver.answer("run 0.5");
    if (!attempt.isDone())
      driver.answer("tap Panel/Body/Replace");  // he is asked whether that account may replace this one
  }
  std::move(attempt).forget();
  const AuthService::User* user = driver.host().container().get<AuthService>().currentUser();
  const zeph::ProviderEntry* identity = user ? user->FindProvider(zeph::FacebookProviderID) : nullptr;
  answer.set("isIn", identity && identity->userId == person);
}

/// The store approves before, while or after he changes accounts.
void enterWhilePaying(Driver& driver, Words& words, JsonNode& answer) {
  LocalStore& store = driver.host().container().get<LocalStore>();
  // Holds for this one order only. The usual value is back before the accounts change, so nothing
  // started from then on gets the other.
  const double usual = std::exchange(store.line().seconds, words.number("SECONDS"));
  order(driver, words.next("PACK"));
  store.line().seconds = usual;
  enter(driver, words, answer);
}

void look(Driver& driver, Words&, JsonNode& answer) {
  // Up to 3600 frames for the game to get ready. If that is not enough, the answer has "isPlaying"
  // as false and nothing else, as there may be no world to look into.
  for (int frame = 0; frame < 60 * 60 && !driver.host().isPlaying(); ++frame) driver.host().loop().frame();
  answer.set("isPlaying", driver.host().isPlaying());
  if (!driver.host().isPlaying()) return;
  // Comes before the universe is looked up, because it runs frames itself, and a reference taken
  // earlier might no longer be the current one.
  answer.set("sum", int(sumOfLedger(driver)));
  const PersistentUniverseStateData& universe = *driver.world().Data().UniverseStateData;
  answer.set("progress", universe.progressionCounter);
  JsonNode purchases = JsonNode::list();
  for (const PersistentPendingPurchaseData& purchase : universe.storePurchasesData)
    purchases.add(purchase.lastTransactionID);
  answer.set("purchases", std::move(purchases));
}

void disk(Driver&, Words& words, JsonNode&) {
  refuseOneIn(int(words.number("REFUSALS")));
}

void setClockBy(Driver& driver, Words& words, JsonNode&) {
  // Counts from the driver's present time and not from the real one, in whole hours.
  driver.setClock(driver.clock().utc() + std::chrono::hours(int(words.number("HOURS"))));
}

// The text in the middle names the words in the order in which the function takes them, so the two
// must change together. For "enter-while-paying" the first two are taken there, and PERSON is left
// for the entering.
const Commands commands{{"pay", "PACK SECONDS", pay},
                        {"claim", "", claim},
                        {"enter", "PERSON", enter},
                        {"enter-while-paying", "SECONDS PACK PERSON", enterWhilePaying},
                        {"disk", "REFUSALS", disk},
                        {"set-clock-by", "HOURS", setClockBy},
                        {"look", "", look}};

}  // namespace
}  // namespace ladle
