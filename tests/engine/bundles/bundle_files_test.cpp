#include "engine/bundles/bundle_files.hpp"

#include <gmock/gmock.h>

#include "engine/bundles/bundle_plan.hpp"
#include "engine/content/content.hpp"
#include "kernel/json.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::ElementsAre;

namespace {

struct BundleFiles : testing::Test {
  TemporaryFolder folder;
  Content content{{folder.path()}};
};

TEST_F(BundleFiles, ThePlanGivesEachFileItsBundleAndAddress) {
  for (auto file : {"prefabs/kitchen/stove.json", "prefabs/hall/chair.json", "meshes/a.json", "sounds/tap.wav",
                    "icons/us.json", "icons.json"})
    folder.write(file, "{}");
  auto plan = JsonNode::parse(R"({
    "World": {"hall": {"prefabs/": "", "meshes/": null}, "kitchen": {"prefabs/kitchen/": "kitchen/"}},
    "All": {"common": {"sounds/": "sounds/", "icons/us.json": "ShopIcons"}}
  })");
  std::string told;
  for (auto& one : planBundles(content, plan))
    told += one.group + ' ' + one.bundle + ' ' + one.file + " = " + one.address + '\n';
  EXPECT_EQ(told,
            "All common icons/us.json = ShopIcons\n"
            "World hall meshes/a.json = \n"
            "World hall prefabs/hall/chair.json = chair\n"
            "World kitchen prefabs/kitchen/stove.json = kitchen/stove\n"
            "All common sounds/tap.wav = sounds/tap\n");

  folder.write("prefabs/garden/chair.json", "{}");
  EXPECT_THROW(planBundles(content, plan), std::runtime_error) << "two chairs";
}

TEST_F(BundleFiles, ABundleUnpacksWholeOrNotAtAll) {
  folder.write("a.json", "one");
  folder.write("b/c.wav", std::string(100000, '\0'));
  packBundles(content, {{"G", "B", "a.json", "a"}, {"G", "B", "b/c.wav", ""}}, folder.path() / "out");
  BundleManifest manifest;
  ASSERT_EQ(fromJson(manifest, *content.text("out/manifest.json")), JsonProblems());
  ASSERT_EQ(manifest.bundles.size(), 1u);
  auto& bundle = manifest.bundles[0];
  EXPECT_EQ(bundle.hash, hashFile(folder.path() / "out/B.bundle"));
  EXPECT_THAT(bundle.addresses, ElementsAre(testing::Pair("a", "a.json")));

  unpackBundle(folder.path() / "out/B.bundle", folder.path() / "in");
  EXPECT_EQ(content.text("in/a.json"), "one");
  EXPECT_EQ(content.text("in/b/c.wav"), content.text("b/c.wav"));

  std::filesystem::resize_file(folder.path() / "out/B.bundle", 50000);
  EXPECT_THROW(unpackBundle(folder.path() / "out/B.bundle", folder.path() / "half"), std::runtime_error);
  EXPECT_FALSE(std::filesystem::exists(folder.path() / "half"));
  EXPECT_FALSE(std::filesystem::exists(folder.path() / "half.new"));
}

TEST_F(BundleFiles, NothingFromOutsideLeadsOutOfItsFolder) {
  for (const char* name : {"../evil", "/evil", "a/../../evil", ""}) {
    auto bundle = folder.write("evil.bundle", "{\"" + std::string(name) + "\": 1}\nx");
    EXPECT_THROW(unpackBundle(bundle, folder.path() / "in/side"), std::runtime_error) << name;
  }
  EXPECT_FALSE(std::filesystem::exists(folder.path() / "in/evil"));

  BundleManifest manifest;
  for (const char* name : {"..", "a/b", "a\\b", "/a", ""}) {
    manifest.bundles = {{name, "G", "a.bundle", 1, "0", {}}};
    EXPECT_FALSE(manifest.prepare().empty()) << name;
  }
}

}  // namespace
