/*
 * Checks how version strings are built, counted up, packed into a number and stripped of a suffix.
 * The settings describe a version as named numbers and a schema that puts them in order. Both are
 * validated apart from each other.
 */
#include <gtest/gtest.h>

#include "foundation/versioning/zeph_build_version.hpp"
#include "foundation/versioning/zeph_versioning.hpp"

namespace ladle::zeph {
namespace {

const ZephBuildVersioningSettings settings{
    {{.name = "major", .defaultValue = 1, .resetNextOnChange = true},
     {.name = "minor", .hasFixedLength = true, .fixedLength = 4, .defaultValue = 7}},
    "{major}.{minor}"};

TEST(BuildVersions, AreCountedUp) {
  const ZephBuildVersion versions(settings);
  EXPECT_EQ(versions.GetInitialVersion(), "1.0007");
  // Without a name the last number goes up. A full minor carries into major, and a reset gives
  // 0000 rather than the default 7. Unknown names and malformed versions, with a missing digit or
  // a leading zero, come back unchanged.
  const char* cases[][3] = {{"1.0007", "", "1.0008"},       {"1.9999", "minor", "2.0000"},
                            {"9.0007", "major", "10.0000"}, {"1.0007", "other", "1.0007"},
                            {"1.007", "", "1.007"},         {"01.0007", "", "01.0007"}};
  for (auto [from, number, to] : cases) EXPECT_EQ(versions.IncrementVersion(from, number), to) << from;
  // The fixed length gives minor four digits: 12 * 10000 + 34 = 120034.
  EXPECT_EQ(versions.CompressVersion("12.0034"), 120034);
  // 12345670001 doesn't fit into 32 bits, and the result is 0.
  EXPECT_EQ(versions.CompressVersion("1234567.0001"), 0);
  EXPECT_FALSE(versions.IsVersionValid("1.0007-beta"));
}

TEST(BuildVersions, NeedASchemaThatNamesEachNumberOnce) {
  auto changed = settings;
  EXPECT_TRUE(changed.ValidateDefinitions() && !changed.ValidateSchema());
  changed.schema = "{major}";
  // Only the missing number is listed.
  EXPECT_EQ(changed.ValidateSchema(), "The schema must contain the following:\n\t - {minor}\n");
  changed.definitions[1].name = "major";
  EXPECT_FALSE(changed.ValidateDefinitions());
}

TEST(BuildVersions, AreRawWithoutTheirSuffix) {
  HeadlessDevice device;
  // The suffix has a hyphen of its own, so the cut must be made at the first one.
  device.setAppVersion("1.0040-beta-2");
  EXPECT_EQ(ZephVersioning::GetCurrentRawBuildVersion(device), "1.0040");
}

}  // namespace
}  // namespace ladle::zeph
