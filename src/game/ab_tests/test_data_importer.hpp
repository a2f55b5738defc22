#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/ab_override_system.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle {
class DocumentStore;
}  // namespace ladle

namespace ladle::inline ab_tests {

/// Finds out which tests the player takes part in.
class ITestDataImporter {
 public:
  virtual ~ITestDataImporter() = default;
  /// The list is final for this run when it ends. A test that cannot be had is reported and left out.
  virtual Task<> ImportTestData() = 0;
  virtual bool IsImported() const = 0;
  virtual const std::vector<ActiveTest>& GetTestData() const = 0;
};

/// The remote key "TEST_menu" names the player's variant of the test "ab-testing/menu" in the cloud's documents, and
/// the documents of the collection "ab-testing/menu/VARIANT" are its overrides. A test that was fetched once is kept on
/// the device for as long as its key names any variant.
class TestDataImporter final : public ITestDataImporter, public Lifetime {
 public:
  INJECTED(TestDataImporter,
           (const IRemoteConfig& config, DocumentStore& documents, const Device& device, zeph::IErrorHandler& errors,
            zeph::IZephLogger& logger, zeph::IAnalyticsManager& analytics));

  Task<> ImportTestData() override;
  bool IsImported() const override { return isImported_; }
  const std::vector<ActiveTest>& GetTestData() const override { return activeTests_; }

 private:
  /// A test's line in the report.
  struct TestAnalyticsMediator {
    enum class State { Start, Unchanged, End };
    std::string key, variant;
    bool isActive = false;
    State state = State::Unchanged;
  };

  void ReadCache();
  void WriteCache();
  Task<> Fetch(std::string key, std::string variant);
  template <class T>
  Task<T> InTime(Task<T> question);
  void RemoveExcessTests();
  void Report();

  const IRemoteConfig& config_;
  DocumentStore& documents_;
  zeph::IErrorHandler& errors_;
  zeph::IZephLogger& logger_;
  zeph::IAnalyticsManager& analytics_;
  const std::filesystem::path cache_;
  std::vector<ActiveTest> activeTests_;
  std::vector<TestAnalyticsMediator> mediators_;
  bool isImporting_ = false, isImported_ = false;
};

}  // namespace ladle::inline ab_tests
