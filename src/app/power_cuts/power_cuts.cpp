#include "app/power_cuts/power_cuts.hpp"

#include <chrono>
#include <csignal>
#include <cstring>
#include <new>
#include <numeric>
#include <stdexcept>
#include <thread>

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/driver/driver.hpp"
#include "app/driver/wanderer.hpp"
#include "app/host/host.hpp"
#include "app/power_cuts/journal.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/device/preferences.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/saves_under_way.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/universe/universe_manager.hpp"
#include "kernel/console.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

namespace fs = std::filesystem;

void sleep(double seconds) {
  std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

// The game

void note(Driver& driver, Journal& journal) {
  Container& project = driver.host().container();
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
  journal.note(belongingsOf(driver, journal.payments));
}

[[noreturn]] void play(const fs::path& data, std::uint64_t seed, Journal& journal) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  console::setEcho(console::Echo::Off);
  Driver::Settings settings;
  settings.data = data;
  settings.content = {packedFolder() / "carried"};
  settings.cloud = packedFolder() / "cloud";
  settings.seed = seed;
  settings.calendar = Calendar::On;
  settings.everyFrame = [&journal](Driver& driver) { note(driver, journal); };
  try {
    Driver driver(settings);
    for (Wanderer wanderer(driver, seed, Wanderer::Luck::Bad);; ++journal.steps) {
      const std::string command = wanderer.next();
      for (const std::string& fault : wanderer.obey(command)) journal.complain(command + ": " + fault);
    }
  } catch (const std::exception& failure) {
    journal.complain(std::string("the game has ended: ") + failure.what());
  }
  _exit(1);
}

// Those who cut its power

/// Seconds that a process has worked.
double workOf(pid_t process) {
  clockid_t clock;
  timespec time{};
  if (clock_getcpuclockid(process, &clock) == 0) clock_gettime(clock, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

/// A journal in memory that this process shares with those it starts.
class SharedJournal {
 public:
  SharedJournal() : place_(mmap(nullptr, sizeof(Journal), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) {
    if (place_ == MAP_FAILED) throw std::runtime_error("no memory to share");
    new (place_) Journal;
  }
  ~SharedJournal() { munmap(place_, sizeof(Journal)); }
  SharedJournal(const SharedJournal&) = delete;
  SharedJournal& operator=(const SharedJournal&) = delete;
  Journal* operator->() { return static_cast<Journal*>(place_); }
  Journal& operator*() { return *static_cast<Journal*>(place_); }

 private:
  void* place_;
};

/// All that the game writes, but for the bundles, which are checked at each start.
void copyFiles(const fs::path& from, const fs::path& to) {
  fs::create_directories(to);
  for (auto& entry : fs::directory_iterator(from))
    if (entry.path().filename() != "bundles")
      fs::copy(entry, to / entry.path().filename(), fs::copy_options::recursive);
}
void removeFiles(const fs::path& folder) {
  for (auto& entry : fs::directory_iterator(folder))
    if (entry.path().filename() != "bundles") fs::remove_all(entry);
}

class Torment {
 public:
  Torment(fs::path data, std::uint64_t seed, std::function<void(const std::string&)> faulty)
      : data_(std::move(data)), kept_(data_.string() + ".cut"), faulty_(std::move(faulty)), random_(seed) {}

  PowerCutFigures run(int cuts, std::uint64_t seed) {
    fs::create_directories(data_);
    for (int life = 0; life <= cuts; ++life) {
      journal_->hasCompared = false;
      game_ = fork();
      if (game_ < 0) throw std::runtime_error("no game could be started");
      if (game_ == 0) play(data_, seed * 100'000 + life, *journal_);
      if (life < cuts && random_.chance(0.1))
        waitFor(random_.between(0.f, 1.f), [] { return false; });  // maybe while it still starts
      else
        waitFor(60, [&] { return bool(journal_->hasCompared); });
      if (life < cuts) waitForTheMoment();
      cut();
      report(life);
    }
    figures_.cuts = cuts;  // the last start only looked
    figures_.steps = journal_->steps;
    figures_.purchases = journal_->payments.lastReceipt;
    figures_.strangers = journal_->strangers;
    figures_.mostLost = double(journal_->mostLost) / 60;
    return std::move(figures_);
  }

 private:
  /// False when the game has ended or the time is over: its own, so that a busy machine makes no difference.
  template <class Condition>
  bool waitFor(double seconds, Condition condition) {
    const auto longest = std::chrono::steady_clock::now() + std::chrono::minutes(30);
    const double end = workOf(game_) + seconds;
    while (!condition()) {
      if (hasEnded() || workOf(game_) > end || std::chrono::steady_clock::now() > longest) return false;
      sleep(0.0002);
    }
    return true;
  }
  bool hasEnded() {
    if (game_ && waitpid(game_, nullptr, WNOHANG) != 0) game_ = 0;
    return !game_;
  }

  void waitForTheMoment() {
    const Midst midst = Midst(random_.between(0, int(Midst::Count)));  // the last one: any
    if (midst == Midst::Count) {
      waitFor(random_.between(0.f, 1.f), [] { return false; });
      return;
    }
    const long wanted = journal_->midsts[int(midst)] + random_.between(1, 20);
    waitFor(2, [&] { return journal_->midsts[int(midst)] >= wanted; });
    sleep(random_.between(0.f, 0.01f));
  }

  /// The disk stays as it is at this moment. The game may still tell what it has done in this frame.
  void cut() {
    if (hasEnded()) return journal_->complain("the game has crashed");
    kill(game_, SIGSTOP);
    waitpid(game_, nullptr, WUNTRACED);
    fs::remove_all(kept_);
    copyFiles(data_, kept_);
    const Payments payments = journal_->payments;
    const long frame = journal_->frames;
    long midsts[int(Midst::Count)];
    for (int i = 0; i < int(Midst::Count); ++i) midsts[i] = journal_->midsts[i];
    kill(game_, SIGCONT);
    if (!waitFor(60, [&] { return journal_->frames > frame; }))
      journal_->complain(game_ ? "the game hangs" : "the game has crashed");
    if (game_) {
      kill(game_, SIGKILL);
      waitpid(game_, nullptr, 0);
    }
    journal_->payments = payments;
    int* counts[] = {&figures_.inPurchases, &figures_.inRewards, &figures_.inJourneys, &figures_.inAccounts,
                     &figures_.inSaves};
    for (int i = 0; i < int(Midst::Count); ++i) *counts[i] += journal_->midsts[i] > midsts[i];
    removeFiles(data_);
    copyFiles(kept_, data_);
  }

  void report(int life) {
    for (auto fault : split(journal_->faults, '\n'))
      if (!fault.empty()) faulty_(figures_.faults.emplace_back("life " + toText(life) + ": " + std::string(fault)));
    journal_->faults[0] = 0;
  }

  const fs::path data_, kept_;
  const std::function<void(const std::string&)> faulty_;
  Random random_;
  SharedJournal journal_;
  PowerCutFigures figures_;
  pid_t game_ = 0;
};

}  // namespace

PowerCutFigures cutPower(const fs::path& data, int cuts, std::uint64_t seed,
                         std::function<void(const std::string&)> faulty) {
  return Torment(data, seed, std::move(faulty)).run(cuts, seed);
}

}  // namespace ladle
