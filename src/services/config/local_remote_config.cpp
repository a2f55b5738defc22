/*
 * Keeps three layers of values: defaults_, what was fetched, and what is active. fetch() reads the
 * folders' files into fetched_ only; value() and keys() see nothing of it until activate() copies
 * it to active_ and saves it in the preferences. The constructor loads that saved copy, so the
 * last run's values are there before any fetch.
 */
#include "services/config/local_remote_config.hpp"

#include <fstream>
#include <ranges>
#include <set>

#include "engine/device/preferences.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle {
namespace {

// The constructor reads this preference and activate() writes it.
constexpr const char* activeKey = "RemoteConfig";

JsonNode readObject(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  // A file that cannot be opened counts as an empty object, so a folder need not have one.
  if (!stream) return JsonNode::object();
  JsonNode node = JsonNode::parse(std::string(std::istreambuf_iterator<char>(stream), {}), file.filename().string());
  if (node.kind() != JsonNode::Kind::Object) throw JsonError(node.place() + ": an object expected");
  return node;
}

// Members replace values of the same name and leave the others, so the object laid last wins. A
// text is taken as it is; the number 5 becomes "5".
void layOver(IRemoteConfig::Values& values, const JsonNode& object) {
  for (const JsonNode& member : object.items())
    values[member.name()] = member.kind() == JsonNode::Kind::Text ? member.written() : toJson(member);
}

}  // namespace

LocalRemoteConfig::LocalRemoteConfig(std::vector<std::filesystem::path> folders, Preferences& preferences,
                                     const Device& device, const Clock& clock)
    : folders_(std::move(folders)), preferences_(preferences), device_(device), clock_(clock) {
  // Saved values that do not parse cost a warning, not the start of the game.
  try {
    layOver(active_, JsonNode::parse(preferences_.text(activeKey, "{}")));
  } catch (const JsonError&) {
    console::warn("the remote configuration of the last run cannot be read");
  }
}

void LocalRemoteConfig::publish(std::string_view key, JsonNode value) {
  auto file = folders_.front() / fileName;
  // The whole object is read first, so the other members survive the rewriting. If the file is no
  // JSON object, this throws before anything is written.
  JsonNode all = readObject(file);
  if (value.isNull())
    all.remove(key);
  else
    all.set(key, std::move(value));
  std::filesystem::create_directories(folders_.front());
  if (!(std::ofstream(file) << toJson(all, JsonStyle::Pretty) << '\n').flush())
    throw std::runtime_error("cannot write " + file.string());
}

IRemoteConfig::Values LocalRemoteConfig::published() const {
  Values values;
  // Backwards, so that the first folder is laid last and wins.
  for (auto& folder : folders_ | std::views::reverse) layOver(values, readObject(folder / fileName));
  return values;
}

ConfigValue LocalRemoteConfig::value(std::string_view key) const {
  if (auto found = active_.find(key); found != active_.end()) return {found->second, ConfigValue::Source::Remote};
  if (auto found = defaults_.find(key); found != defaults_.end()) return {found->second, ConfigValue::Source::Default};
  return {};
}

std::vector<std::string> LocalRemoteConfig::keys(std::string_view prefix) const {
  // A set, because a key may be both active and a default; it also gives the sorted order.
  std::set<std::string> all;
  for (const Values* values : {&active_, &defaults_})
    for (auto& [key, text] : *values)
      if (key.starts_with(prefix)) all.insert(key);
  return {all.begin(), all.end()};
}

Task<> LocalRemoteConfig::setDefaults(Values defaults) {
  co_await nextFrame();
  for (auto& [key, text] : defaults) defaults_[key] = std::move(text);
}

Task<> LocalRemoteConfig::setSettings(Settings) {
  co_await nextFrame();
}

Task<> LocalRemoteConfig::fetch(std::chrono::seconds) {
  try {
    co_await cross(*this, line_, device_, "the remote configuration");
    // published() throws for a broken file, and then fetched_ and its time keep what the last good
    // fetch brought.
    fetched_ = published();
    fetchedAt_ = clock_.utc();
    lastFailure_.clear();
  } catch (const std::exception&) {
    lastFailure_ = "Error";
    // Passed on to the caller; lastFailure_ only keeps a word for later questions.
    throw;
  }
}

Task<bool> LocalRemoteConfig::activate() {
  co_await nextFrame();
  if (!fetched_) co_return false;
  // Set before the comparison: values that come back unchanged are still as fresh as the latest
  // fetch.
  activeFetchedAt_ = fetchedAt_;
  if (*fetched_ == active_) co_return false;
  // fetched_ stays filled, so activating again without a new fetch finds both equal and answers
  // false.
  active_ = *fetched_;
  JsonNode kept = JsonNode::object();
  for (auto& [key, text] : active_) kept.set(key, text);
  preferences_.set(activeKey, toJson(kept));
  co_return true;
}

}  // namespace ladle
