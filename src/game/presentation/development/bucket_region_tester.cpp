#include "foundation/region/bucket_region_provider.hpp"
#include "game/presentation/development/development_script.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"

namespace ladle::world::inline development {

/// Logs the address of the bucket that the game uses.
class BucketRegionTester final : public DevelopmentScript {
 public:
  void Test() { Ask().forget(); }

 private:
  DESCRIBED(BucketRegionTester);
  Task<> Ask() { console::info(co_await regions_->GetAsync(token())); }

  zeph::BucketRegionProvider* regions_ = nullptr;
  WANTS(BucketRegionTester, regions_);
};
FIELDS(BucketRegionTester)
METHODS(BucketRegionTester, Test)

}  // namespace ladle::world::inline development
