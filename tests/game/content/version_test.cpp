#include "game/content/versions/version.hpp"

#include <gmock/gmock.h>

#include "game/content/schemas/schemas.hpp"

namespace ladle::versions {
namespace {

TEST(Versions, AreReadAndOrderedByTheirGeneralPart) {
  for (const char* text : {"0.000000d0.0b0.0000", "1.000125d2.14b1.0040"})
    EXPECT_EQ(Version::Parse(text).value().ToString(), text);
  for (const char* text : {"", "..", "/etc", "b.d", "1.b2d", "d.b.", "01.000001d0.0b1.0000", "1.000001d0.00b1.0000",
                           "1.00001d0.0b1.0000", "1.000001d0.0b1.00001", "1.000001D0.0b1.0000",
                           "1.000001d99999999999.0b1.0000", "../../1.000001d0.0b1.0000", "1.000001d0.0b1.0000/.."})
    EXPECT_FALSE(Version::IsValid(text)) << text;

  EXPECT_TRUE(*Version::Parse("2.000000d0.0b1.0000") > *Version::Parse("1.999999d9.9b9.9999"));
  const Version a = *Version::Parse("1.000001d0.0b1.0000"), b = *Version::Parse("1.000001d7.3b2.0001");
  EXPECT_FALSE(a < b || a > b || a == b);
}

TEST(PublishedManifests, NameEachUnitWithAVersionThatStaysInItsFolder) {
  auto convert = [](const std::string& missions) {
    return WorldManifestConverter().Convert(
        R"({"worldIdentifier": "W", "manifestVersion": "7", "economicVersion": "3", "visualVersion": "2",
            "initialVersion": "1")" +
        missions + "}");
  };
  EXPECT_EQ(toJson(convert(R"(, "missionVersion": "5")")),
            R"({"blockIdentifier":"W","blockVersion":"7","dataIdentities":["ec","vi","in","mi"],)"
            R"("dataVersions":["3","2","1","5"]})");
  EXPECT_ANY_THROW(convert(""));
  for (std::string version : {R"("")", R"("..")", R"("a/b")", R"("a\\b")", R"("a\u0000")", "5"})
    EXPECT_ANY_THROW(convert(R"(, "missionVersion": )" + version)) << version;
}

}  // namespace
}  // namespace ladle::versions
