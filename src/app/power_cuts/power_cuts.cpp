/*
 * Lets a child process play the game at random over one data folder, kills it, and leaves the
 * folder as the disk would have had it at that moment; the next child starts from there. Parent
 * and child share a journal and a table of synced files. The child notes its state in the journal
 * on each frame, and the parent reads the counters there to choose when to cut. Faults are
 * collected once the child is dead.
 */
#include "app/power_cuts/power_cuts.hpp"

#include <chrono>
#include <optional>
#include <stdexcept>

#include "app/driver/driver.hpp"
#include "app/driver/wanderer.hpp"
#include "app/host/host.hpp"
#include "app/power_cuts/journal.hpp"
#include "app/power_cuts/synced_files.hpp"
#include "app/power_cuts/victim.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/device/preferences.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/saves_under_way.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/universe/universe_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

namespace fs = std::filesystem;

// The game

void note(Driver& driver, Journal& journal) {
  Container& project = driver.host().container();
  // Counts frames rather than events: a world that loads for 30 frames adds 30, and the parent
  // sees from a growing count that it is still under way.
  auto countIf = [&](bool is, Midst midst) { journal.midsts[int(midst)] += is; };
  auto& store = project.get<LocalStore>();
  bool isBuying = !store.unanswered().empty() || !store.unfinished().empty();
  if (auto* world = driver.host().activeWorld()) {
    isBuying |= !world->Data().UniverseStateData->pendingPurchasedItemsData.empty();
    countIf(world->World().get<universe::UniverseManager>().IsLoadingAWorld(), Midst::Journey);
  }
  countIf(isBuying, Midst::Purchase);
  countIf(project.get<Preferences>().has(zeph::AccountSwitch::LeavingKey), Midst::Account);
  countIf(project.get<SavesUnderWay>().isAny(), Midst::Save);
  // play() gives this to the next life as its starting time, so the calendar goes on across a cut.
  journal.clock = driver.host().loop().clock().utc().time_since_epoch().count();
  journal.note(belongingsOf(driver, journal.payments));
}

/// Now and then he does something for the moment in which the power will be cut.
std::string next(Wanderer& wanderer, Midst wanted, long step) {
  // Steps are counted across lives. A life bent on a journey that begins at step 47 takes ordinary
  // steps until 60; one bent on another account works towards it from 47 to 51 and again from 60
  // to 71.
  if (wanted == Midst::Journey && step % 20 == 0) return wanderer.towardsAnotherWorld();
  if (wanted == Midst::Account && step % 20 < 12) return wanderer.towardsAnotherAccount();
  return wanderer.next();
}

/// Only a change of accounts that was cut short may keep him out, until the cloud answers.
void mustBeIn(Driver& driver, Journal& journal) {
  if (driver.host().activeWorld()) return;
  const std::string dialog(JsonNode::parse(driver.answer("text Body/Code"))["text"].text());
  if (dialog.find("142") == dialog.npos) journal.complain("the start leads into no restaurant: " + dialog);
}

/// Copies of what the program has are not forced to the disk. One that is damaged is told, and the program's own is
/// read.
bool isOfCut(const std::string& fault) {
  return fault.find("while loading local unit data: ") != fault.npos ||
         fault.find("while loading local manifest.") != fault.npos;
}

// Runs in the child and has no way out but an exception, which becomes a complaint; the process
// then ends, and the parent finds it gone.
void play(const fs::path& data, std::uint64_t seed, Midst wanted, bool isOffline, Journal& journal) {
  Driver::Settings settings;
  settings.data = data;
  settings.content = {packedFolder() / "carried"};
  settings.cloud = packedFolder() / "cloud";
  settings.seed = seed;
  settings.calendar = Calendar::On;
  if (journal.clock > 0) settings.now = Utc(Utc::duration(journal.clock));
  if (isOffline) settings.atStart = {"network off"};
  settings.everyFrame = [&journal](Driver& driver) { note(driver, journal); };
  try {
    Driver driver(settings);
    mustBeIn(driver, journal);
    // Only now, after mustBeIn() has judged the start, which therefore had to do without a
    // network.
    if (isOffline) driver.answer("network wifi");
    for (Wanderer wanderer(driver, seed, Wanderer::Luck::Bad);; ++journal.steps) {
      const std::string command = next(wanderer, wanted, journal.steps);
      for (const std::string& fault : wanderer.obey(command))
        if (!isOfCut(fault)) journal.complain(command + ": " + fault);
    }
  } catch (const std::exception& failure) {
    journal.complain(std::string("the game has ended: ") + failure.what());
  }
}

// Those who cut its power

class Torment {
 public:
  Torment(fs::path data, std::uint64_t seed, std::function<void(const std::string&)> faulty)
      : data_(std::move(data)), kept_(data_.string() + ".cut"), faulty_(std::move(faulty)), random_(seed) {}

  // Starts cuts + 1 lives: with cuts = 3 these are 0 to 3, of which 1 and 3 are offline. Works
  // once for each Torment, since the figures are moved out at the end.
  PowerCutFigures run(int cuts, std::uint64_t seed, std::optional<Midst> midst) {
    fs::create_directories(data_);
    for (int life = 0; life <= cuts; ++life) {
      journal_->hasCompared = false;
      const Midst drawn = Midst(random_.between(0, int(Midst::Count)));  // the last one: any
      const Midst wanted = midst.value_or(drawn);
      // The last cut put copies in place of the files, so their keys are new. Whatever lies there
      // at the start counts as forced to the disk.
      synced_->forget();
      synced_->noteAll(data_);
      const bool isOffline = life % 2 == 1;
      figures_.offline += isOffline;
      game_.emplace([&] {
        noteSyncs(*synced_, data_);
        play(data_, seed * 100'000 + life, wanted, isOffline, *journal_);
      });
      if (life < cuts && random_.chance(0.1))
        waitFor(random_.between(0.f, 1.f), [] { return false; });  // maybe while it still starts
      else
        waitFor(60, [&] { return bool(journal_->hasCompared); });
      if (life < cuts) waitForTheMoment(wanted);
      cut();
      report(life);
    }
    figures_.cuts = cuts;  // the last start only looked
    figures_.steps = journal_->steps;
    figures_.purchases = journal_->payments.count;
    figures_.strangers = journal_->strangers;
    figures_.mostLost = double(journal_->mostLost) / 60;
    return std::move(figures_);
  }

 private:
  /// False when the game has ended or the time is over: its own, so that a busy machine makes no difference.
  template <class Condition>
  bool waitFor(double seconds, Condition condition) {
    // A child that is blocked uses hardly any processor time, so its own clock alone might never
    // end the wait.
    const auto longest = std::chrono::steady_clock::now() + std::chrono::minutes(30);
    const double end = game_->work() + seconds;
    while (!condition()) {
      if (game_->hasEnded() || game_->work() > end || std::chrono::steady_clock::now() > longest) return false;
      sleepFor(0.0002);
    }
    return true;
  }

  void waitForTheMoment(Midst midst) {
    if (midst == Midst::Count) {
      waitFor(random_.between(0.f, 1.f), [] { return false; });
      return;
    }
    // At a count of 40 and a draw of 5 this waits for 45, the fifth frame of that kind from now.
    // If it does not come within four seconds of work, the cut falls anyway.
    const long wanted = journal_->midsts[int(midst)] + random_.between(1, 20);
    waitFor(4, [&] { return journal_->midsts[int(midst)] >= wanted; });
    sleepFor(random_.between(0.f, 0.01f));
  }

  /// What the disk has at this moment stays. The game may still tell what it has done in this frame.
  void cut() {
    if (game_->hasEnded()) return journal_->complain("the game has crashed");
    // The child must stand still while its files are copied and compared with the table, or the
    // two would show different moments.
    game_->stop();
    fs::remove_all(kept_);
    fs::copy(data_, kept_, fs::copy_options::recursive);
    figures_.lostFiles += synced_->loseTheRest(data_, kept_);
    const Payments payments = journal_->payments;
    const long frame = journal_->frames;
    long midsts[int(Midst::Count)];
    for (int i = 0; i < int(Midst::Count); ++i) midsts[i] = journal_->midsts[i];
    // The frame that was stopped halfway gets to its end, so that its complaints and counts still
    // arrive. What it writes to the files is thrown away below.
    game_->goOn();
    if (!waitFor(60, [&] { return journal_->frames > frame; }))
      journal_->complain(game_->hasEnded() ? "the game has crashed" : "the game hangs");
    game_->cut();
    // Payments noted after the copy belong to a time that the next life will not know.
    journal_->payments = payments;
    // In the order of Midst, as one index serves both. A cut may count for several kinds at once.
    int* counts[] = {&figures_.inPurchases, &figures_.inRewards, &figures_.inJourneys, &figures_.inAccounts,
                     &figures_.inSaves};
    for (int i = 0; i < int(Midst::Count); ++i) *counts[i] += journal_->midsts[i] > midsts[i];
    fs::remove_all(data_);
    fs::rename(kept_, data_);
  }

  void report(int life) {
    for (auto fault : split(journal_->faults, '\n'))
      if (!fault.empty()) faulty_(figures_.faults.emplace_back("life " + toText(life) + ": " + std::string(fault)));
    journal_->faults[0] = 0;
  }

  // data_ comes first because the constructor makes the name of kept_ from it.
  const fs::path data_, kept_;
  const std::function<void(const std::string&)> faulty_;
  Random random_;
  Shared<Journal> journal_;
  Shared<SyncedFiles> synced_;
  PowerCutFigures figures_;
  std::optional<Victim> game_;
};

}  // namespace

PowerCutFigures cutPower(const fs::path& data, int cuts, std::uint64_t seed, std::optional<Midst> midst,
                         std::function<void(const std::string&)> faulty) {
  return Torment(data, seed, std::move(faulty)).run(cuts, seed, midst);
}

}  // namespace ladle
