#include "engine/content/content.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/console.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

TEST(Content, ADocumentAndEachObjectInItMayExtendAFile) {
  TemporaryFolder folder;
  folder.write("common.json", R"({"truck": {"hours": 2, "share": 1}, "levels": [1, 2], "old": 1})");
  folder.write("dish.json", R"({"levels": 50})");
  folder.write("own.json", R"({"$extends": "common.json", "truck": {"hours": 4}, "levels": [3], "old": null,
                               "dishes": [{"$extends": "dish.json", "id": "soup"}]})");
  Content content({folder.path()});
  EXPECT_EQ(toJson(*content.document("own.json")),
            R"({"truck":{"hours":4,"share":1},"levels":[3],"dishes":[{"levels":50,"id":"soup"}]})");
  EXPECT_EQ((*content.document("own.json"))["truck"]["share"].place(), "common.json:1");
}

TEST(Content, WhatCannotBeExtendedIsToldAndLeftOut) {
  TemporaryFolder folder;
  folder.write("hen.json", R"({"$extends": "egg.json", "legs": 2})");
  folder.write("egg.json", R"({"$extends": "hen.json", "shell": 1})");
  std::string logged;
  auto listening = console::listen([&](auto, std::string_view line) { logged += line; });
  Content content({folder.path()});
  EXPECT_EQ(toJson(*content.document("hen.json")), R"({"shell":1,"legs":2})");
  EXPECT_THAT(logged, testing::HasSubstr(R"(egg.json:1: cannot extend "hen.json")"));
}

}  // namespace
