/*
 * Runs a game in a child process and talks to it through shared memory. This side writes a command
 * and raises `asked`; the game obeys, writes its answer and raises `answered`. Equal counters mean
 * that the answer is there and the game waits. The text is written before its counter is raised,
 * or the other side would read an old one. Receipts lie in the same memory, so they outlast a
 * power cut.
 */
#include "app/two_devices/played_device.hpp"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <stdexcept>

#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "app/two_devices/ledger.hpp"
#include "engine/assets/asset_folders.hpp"
#include "kernel/text.hpp"
#include "services/store/local_store.hpp"

namespace ladle {
namespace {

template <std::size_t size>
void put(char (&place)[size], const std::string& text) {
  // The closing zero needs a place too: a command of 500 places holds 499 characters.
  if (text.size() >= size) throw std::length_error("too long for the line: " + text.substr(0, 100));
  std::memcpy(place, text.c_str(), text.size() + 1);
}

}  // namespace

void PlayedDevice::live(Line& line, const std::filesystem::path& data, const std::filesystem::path& cloud,
                        const std::vector<std::string>& atStart, std::uint64_t seed) {
  Ledger ledger;
  Driver::Settings settings;
  settings.data = data;
  settings.sharedCloud = cloud;
  settings.content = assetFolders();
  settings.atStart = atStart;
  settings.seed = seed;
  // Done in every frame, because the power may go at any moment and the next start has to know
  // what was approved.
  settings.everyFrame = [&](Driver& driver) {
    ledger.keep(driver);
    for (const StoreReceipt& receipt : driver.host().container().get<LocalStore>().unfinished())
      if (const std::string id = receipt.transactionId + '\n'; !std::strstr(line.receipts, id.c_str()))
        put(line.receipts, line.receipts + id);
  };
  Driver driver(settings);
  // The first answer is for the start itself, which counts as question 1. After that the game
  // stands still until `asked` moves on, and then obeys the new command.
  for (std::string answer = R"({"ok": true})"; !driver.isOver(); answer = driver.answer(line.command)) {
    put(line.answer, answer);
    ++line.answered;
    while (line.asked == line.answered) sleepFor(0.0001);
  }
  // The command that ended the driver still awaits its answer.
  put(line.answer, R"({"ok": true})");
  ++line.answered;
  while (true) sleepFor(1);  // until it is taken away
}

void PlayedDevice::start(const std::vector<std::string>& atStart, std::uint64_t seed) {
  // Collects the receipts of the life before, which are wiped below.
  purchases();
  std::filesystem::create_directories(data_);
  line_->answered = 0;
  line_->asked = 1;
  line_->receipts[0] = 0;
  game_.emplace([&] {
    try {
      live(*line_, data_, cloud_, atStart, seed);
    } catch (const std::exception& failure) {
      // The counter is not raised, so this is not taken for an answer: whoever waits sees that the
      // process has ended, and throws with this text.
      put(line_->answer, failure.what());
    }
  });
  hear();
}

void PlayedDevice::give(const std::string& command) {
  put(line_->command, command);
  ++line_->asked;
}

JsonNode PlayedDevice::hear() {
  // Ten minutes of real time, whatever clock the game has.
  const auto longest = std::chrono::steady_clock::now() + std::chrono::minutes(10);
  while (line_->answered != line_->asked) {
    if (game_->hasEnded()) throw std::runtime_error("the game has ended: " + std::string(line_->answer).substr(0, 300));
    if (std::chrono::steady_clock::now() > longest) throw std::runtime_error("the game hangs");
    sleepFor(0.0001);
  }
  return JsonNode::parse(line_->answer);
}

JsonNode PlayedDevice::ask(const std::string& command) {
  give(command);
  return hear();
}

// Waits for no answer, so the command may have been obeyed in full, in part or not at all.
void PlayedDevice::askAndCut(const std::string& command, double seconds) {
  give(command);
  sleepFor(seconds);
  cut();
}

void PlayedDevice::replaceBy(std::filesystem::path data) {
  // The old game must be gone before the folder changes. The purchases stay, as they belong to the
  // player.
  cut();
  data_ = std::move(data);
}

void PlayedDevice::installAnew() {
  cut();
  const std::filesystem::path before = data_.string() + "-before";
  std::filesystem::rename(data_, before);
  // Renaming makes no folders, so the one for the store's file has to exist first.
  std::filesystem::create_directories(data_ / "cloud");
  for (const char* kept : {"driver-clock", "cloud/store.json"})
    if (std::filesystem::exists(before / kept)) std::filesystem::rename(before / kept, data_ / kept);
  std::filesystem::remove_all(before);
}

const std::set<std::string>& PlayedDevice::purchases() {
  // May be called at any time and repeatedly, as the set takes each receipt once.
  for (std::string_view receipt : split(line_->receipts, '\n'))
    if (!receipt.empty()) purchases_.emplace(receipt);
  return purchases_;
}

}  // namespace ladle
