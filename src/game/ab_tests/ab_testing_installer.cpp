/*
 * Changes data records by the overrides of the player's active tests. Each ApplyOverrides passes
 * its enum of override types and a name prefix to Apply, which picks the matching overrides out of
 * the importer's list and runs them one at a time through Try. The list is read anew at each call,
 * so the import should have ended before records are passed in.
 */
#include "game/ab_tests/ab_testing_installer.hpp"

#include "foundation/logging/logger.hpp"
#include "game/ab_tests/test_data_importer.hpp"
#include "services/config/remote_config.hpp"
#include "services/documents/document_store.hpp"

namespace ladle::inline ab_tests {
namespace {

class ABOverrideSystem final : public IABOverrideSystem {
 public:
  INJECTED(ABOverrideSystem, (ABTesting testing, const ITestDataImporter& importer, zeph::IZephLogger& logger))
      : testing_(testing), importer_(importer), logger_(logger) {}

  void ApplyOverrides(const std::string& worldId, EconomicData& data) override {
    Apply<EconomicOverrideType>(worldId, data, "Economic.", "EconomicData");
  }
  void ApplyOverrides(const std::string& worldId, MissionData& data) override {
    Apply<MissionOverrideType>(worldId, data, "Mission.", "MissionData");
  }
  void ApplyOverrides(const std::string& worldId, VisualData& data) override {
    Apply<VisualOverrideType>(worldId, data, "Visual.", "VisualData");
  }
  void ApplyOverrides(const std::string& worldId, PersistentStateData& data) override {
    Apply<PersistentStateOverrideType>(worldId, data, "Initial.", "InitialData");
  }
  void ApplyOverrides(UniverseData& data) override {
    // The universe record is reached by tests whose targeted world is the fixed word "Universe".
    Apply<UniverseDataOverrideType>("Universe", data, "UniverseData.", "UniverseData");
  }
  std::vector<ActiveTest> GetActiveTests() const override {
    // Off takes effect here alone: an empty list leaves Apply nothing to do.
    return testing_ == ABTesting::On ? importer_.GetTestData() : std::vector<ActiveTest>();
  }

 private:
  /// By type first, then in the order of the tests.
  template <class Type, class Record>
  void Apply(const std::string& world, Record& record, const std::string& prefix, const char* kind) {
    const std::vector<ActiveTest> tests = GetActiveTests();
    // Counts up from 0 until a value has no name, so the enumerators must be numbered from 0
    // without gaps; those after a gap would be passed over.
    for (int type = 0; !enumName(Type(type)).empty(); ++type) {
      const std::string name(enumName(Type(type)));
      // Of two overrides for one type, the one from the later test is applied last.
      for (const ActiveTest& test : tests)
        for (const TestOverride& one : test.overrides)
          if (test.targetedWorld == world && one.targetedType == prefix + name)
            Try([&] { return ApplyOverride(record, Type(type), one); }, test, one, kind, name);
    }
  }

  void Try(const std::function<bool()>& apply, const ActiveTest& test, const TestOverride& one, const char* kind,
           const std::string& type) {
    const std::string which = test.testIdentifier + ". type:" + one.targetedType +
                              "   identifier:" + one.targetedIdentifier + "  world:" + test.targetedWorld;
    // A false answer and a std::exception are both logged and go no further, so one bad override
    // does not keep the next from being applied.
    try {
      apply() ? logger_.I("Applied {0}", {which}) : logger_.E("Failed to apply {0}", {which});
    } catch (const std::exception& failure) {
      logger_.E(
          "<b>[150] Exception during ABOverride:</b> Exception at {0} ABOverride. Type: {1}, Value: {2}, Exception: "
          "{3}",
          {kind, type, one.overrideValue, failure.what()}, std::current_exception());
    }
  }

  ABTesting testing_;
  const ITestDataImporter& importer_;
  zeph::IZephLogger& logger_;
};

}  // namespace

void ABTestingInstaller::Install(Container& container) {
  container.bind<TestDataImporter>().as<ITestDataImporter>();
  container.bind<ABOverrideSystem>().given(testing_).as<IABOverrideSystem>();
}

}  // namespace ladle::inline ab_tests
