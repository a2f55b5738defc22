/*
 * Builds the list of tests the player takes part in, from the remote configuration, a file on the
 * device and the cloud's documents. ImportTestData reads the file first, fetches the active tests
 * it lacks, drops those no longer active, then saves and reports. activeTests_ holds the tests
 * themselves, while mediators_ keeps a line per key that decides whether the file is written and
 * what the report says. The order matters: removal needs the lines of all configured keys, and
 * saving needs the removal done.
 */
#include "game/ab_tests/test_data_importer.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "game/ab_tests/test_report.hpp"
#include "kernel/completion.hpp"
#include "kernel/replace_file.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/config/remote_config.hpp"
#include "services/documents/document_store.hpp"

namespace ladle::inline ab_tests {
namespace {

constexpr std::string_view TestPrefix = "TEST_";
constexpr const char* collection = "ab-testing";
constexpr double patience = 2;  // seconds for each question

struct ActiveTestList {
  std::vector<ActiveTest> activeTests;
  DESCRIBED(ActiveTestList);
};
FIELDS(ActiveTestList, activeTests)

std::string textOf(const DocumentSnapshot& document, const std::string& field) {
  if (document.fields[field].kind() != JsonNode::Kind::Text)
    throw std::runtime_error(document.id + " has no text \"" + field + '"');
  return std::string(document.fields[field].text());
}

/// A document may name several items, "a;b", each with its own value.
void addOverrides(ActiveTest& test, const std::string& variant, const DocumentSnapshot& document,
                  zeph::IZephLogger& logger) {
  // A missing text throws out to Fetch, so the whole test is left out, not just this document.
  const std::string type = textOf(document, "type"), identifier = textOf(document, "identifier"),
                    value = textOf(document, "value");
  // Without an identifier the value is kept whole, even with a ';' in it.
  if (identifier.empty()) return test.overrides.push_back({type, identifier, value});
  auto identifiers = split(identifier, ';'), values = split(value, ';');
  if (identifiers.size() != values.size())
    logger.W(
        "TestDataImporter: The test {2}'s variant called {3} is flawed. For document {4}, the amount of identifiers "
        "and amount of values do not match.Identifier has {0} entries while the override value has {1} entries. Will "
        "use the maximum amount possible.",
        {identifiers.size(), values.size(), test.testIdentifier, variant, document.id});
  // "a;b" with "1;2;3" gives a the 1 and b the 2; the 3 is dropped.
  for (std::size_t i = 0; i < std::min(identifiers.size(), values.size()); ++i)
    test.overrides.push_back({type, std::string(identifiers[i]), std::string(values[i])});
}

}  // namespace

TestDataImporter::TestDataImporter(const IRemoteConfig& config, DocumentStore& documents, const Device& device,
                                   zeph::IErrorHandler& errors, zeph::IZephLogger& logger,
                                   zeph::IAnalyticsManager& analytics)
    : config_(config),
      documents_(documents),
      errors_(errors),
      logger_(logger),
      analytics_(analytics),
      cache_(device.dataFolder() + "/ActiveTests/LatestFetchedTests.json") {}

Task<> TestDataImporter::ImportTestData() {
  // A second caller waits here for the first to end and then leaves on the next line, unless the
  // first ended before it was done.
  co_await when([this] { return !isImporting_; });
  if (isImported_) co_return;
  While importing(isImporting_);
  logger_.I("Getting Active Tests");
  mediators_.clear();
  ReadCache();

  using State = TestAnalyticsMediator::State;
  std::vector<Task<>> fetches;
  for (const std::string& key : config_.keys(TestPrefix)) {
    const std::string variant = config_.value(key).text;
    const bool isActive = variant != "ignore" && variant != "default";
    // The cached list is searched by key alone, so a cached test whose variant has changed is not
    // fetched again.
    const bool isNew = isActive && std::ranges::count(activeTests_, key, &ActiveTest::testIdentifier) == 0;
    mediators_.push_back({key, variant, isActive, isNew ? State::Start : State::Unchanged});
    if (isNew) fetches.push_back(Fetch(key, variant));
  }
  // Fetch catches and reports its own failures, so one lost test does not end the others.
  co_await whenAll(*this, std::move(fetches));
  RemoveExcessTests();
  if (std::ranges::any_of(mediators_, [](auto& one) { return one.state != State::Unchanged; })) WriteCache();
  Report();
  isImported_ = true;
}

// The cloud

Task<> TestDataImporter::Fetch(std::string key, std::string variant) {
  logger_.I("TestDataImporter: importing test {0} it was missing at cached tests", {key});
  const std::string id = key.substr(TestPrefix.size());
  const zeph::ErrorReport other{"Importing test: '" + key + "' failed", 145};
  zeph::ErrorReport failure;  // of the step that is under way
  try {
    failure = {"Failed to get test document : '" + id + "'", 119};
    const DocumentSnapshot document = co_await InTime(documents_.get(collection, id));
    failure = {"Document : '" + id + "' for test did not exist.", 120};
    if (!document.exists) throw std::runtime_error(failure.crashMessage);
    failure = other;
    ActiveTest test{key, textOf(document, "world"), {}};

    failure = {"Failed to get value reference: '" + variant + "' from test document : '" + id + "'", 146};
    // An empty name or one with a '/' would change the depth of the path asked for below.
    if (variant.empty() || variant.find('/') != std::string::npos)
      throw std::invalid_argument("it is no name of a collection");
    failure = {"Failed to get '" + id + "' document's variant collection", 121};
    // The brackets make a std::string first; collection + '/' would add the character's number,
    // 47, to a pointer.
    const auto groups = co_await InTime(documents_.list(collection + ('/' + id) + '/' + variant));
    failure = other;
    for (const DocumentSnapshot& group : groups) addOverrides(test, variant, group, logger_);
    // Added once all its overrides are read, so no half-read test gets into the list. New tests
    // stand in the order their fetches end, and their overrides are applied in that order.
    activeTests_.push_back(std::move(test));
  } catch (const std::exception&) {
    failure.worldId = "";
    errors_.FromException(std::current_exception(), failure);
  }
}

template <class T>
Task<T> TestDataImporter::InTime(Task<T> question) {
  CancelSource limit;
  // The limit holds for each question. Fetch asks two, one after the other, so its answers may
  // take about four seconds in all.
  limit.cancelAfter(patience, TimeKind::Real);
  std::optional<T> answer = co_await std::move(question).endedBy(limit.token()).quietly();
  if (!answer) throw std::runtime_error("no answer came in time");
  co_return std::move(*answer);
}

// The device

void TestDataImporter::ReadCache() {
  // A broken file leaves the list empty, so each active test counts as new and is fetched again.
  activeTests_.clear();
  try {
    const StoredFile file = readStored(cache_);
    if (file.state == StoredFile::State::Absent) return;
    if (!file.isWhole()) throw std::runtime_error(file.why);
    ActiveTestList cached;
    JsonProblems problems = fromJson(cached, file.content);
    if (!problems.empty()) throw std::runtime_error(problems.front());
    activeTests_ = std::move(cached.activeTests);
  } catch (const std::exception&) {
    logger_.E("From Json Exception at TestDataImporter.GetSavedData: ", {}, std::current_exception());
  }
  for (auto& test : activeTests_)
    logger_.I("TestDataImporter: fetched test {0} from cached tests.", {test.testIdentifier});
}

void TestDataImporter::WriteCache() {
  try {
    makeFolderOf(cache_);
    replaceFile(cache_, toJson(ActiveTestList{activeTests_}));
  } catch (const std::exception& failure) {
    // The tests stay usable in this run; what the file lacks is fetched again in the next.
    logger_.W("TestDataImporter: the tests cannot be cached: {0}", {failure.what()});
  }
}

void TestDataImporter::RemoveExcessTests() {
  // Runs from the back, because erase moves the later tests down and would make a forward loop
  // skip one.
  for (std::size_t i = activeTests_.size(); i-- > 0;) {
    const std::string key = activeTests_[i].testIdentifier;
    auto mediator = std::ranges::find(mediators_, key, &TestAnalyticsMediator::key);
    // A cached test whose key is gone from the configuration gets its line here. isActive is false
    // by default, so the test is removed below. The iterator is taken anew from insert, which may
    // move the whole vector.
    if (mediator == mediators_.end()) mediator = mediators_.insert(mediator, {key, "DELETED"});
    if (mediator->isActive) continue;
    mediator->state = TestAnalyticsMediator::State::End;
    logger_.I("TestDataImporter: Removing test {0} it was excess at cached tests", {key});
    activeTests_.erase(activeTests_.begin() + std::ptrdiff_t(i));
  }
}

void TestDataImporter::Report() {
  std::vector<std::string> lines;
  // The state goes out as its number, Start 0, Unchanged 1, End 2, so a new test reads
  // "TEST_menu-0-b"; reordering State would change the report. Inactive tests that were not cached
  // are left out.
  for (auto& [key, variant, isActive, state] : mediators_)
    if (isActive || state == TestAnalyticsMediator::State::End)
      lines.push_back(key + "-" + toText(int(state)) + "-" + variant);
  ReportTests(analytics_, lines);
}

}  // namespace ladle::inline ab_tests
