#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::inline ab_tests {

/// Off: tests are imported and reported all the same, but change nothing.
enum class ABTesting { On, Off };

/// Binds the ITestDataImporter and the IABOverrideSystem, in the container of the data loaders.
class ABTestingInstaller final : public Installer {
 public:
  INJECTED(ABTestingInstaller, (ABTesting testing)) : testing_(testing) {}
  void Install(Container& container) override;

 private:
  ABTesting testing_;
};

}  // namespace ladle::inline ab_tests
