/*
 * Checks the static lookup that finds Registrator components by key and world. A key is registered
 * when its object starts up in a frame, can be changed later with SetKey(), and goes with its
 * object. An {id} in a key is filled in by a provider, either once through a task or afresh at
 * each lookup. The helpers Row and Slow stand for these two kinds of provider.
 */
#include "foundation/scenes/registrator.hpp"

#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/completion.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using zeph::Registrator;

namespace {

/// A row of a list that shows one food and then another.
struct Row final : Component, zeph::IDynamicRegistryIdentityProvider {
  std::string food = "5";
  std::string GetIdentifier() override { return food; }
};

/// Answers when the test lets it.
struct Slow final : Component, zeph::IRegistryIdentityProvider {
  Completion<std::string> answer;
  int asked = 0;
  Task<std::string> GetIdentifier(CancelToken token) override {
    ++asked;
    co_return co_await answer.endedBy(token);
  }
};

struct Registry : testing::Test {
  Registry() { console::setEcho(console::Echo::Off); }
  ~Registry() override {
    console::setEcho(console::Echo::All);
    // The active world is static and would otherwise leak into the next test.
    Registrator::ActiveGlobalIdentity.clear();
  }
  // Fields, world and provider are set while the object is being assembled, so they are in place
  // before the frame that registers the key.
  Registrator& add(const char* fields, const char* world = "", Object* provider = nullptr) {
    return scene
        .assemble(nullptr, "object",
                  [&](Object& object) {
                    auto& made = object.add<Registrator>();
                    EXPECT_EQ(fromJson(made, fields), JsonProblems());
                    made.ForceSetGlobalId(world);
                    if (provider) made.SetProvider(provider);
                  })
        .get<Registrator>()[0];
  }
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Scene& scene = stage.open("Room");
  int warnings = 0;
  // Counts only the messages about keys that weren't found.
  Subscription heard =
      console::listen([this](auto, std::string_view text) { warnings += text.starts_with("Key not"); });
};

TEST_F(Registry, EachWorldHasItsKeys) {
  auto& first = add(R"({"key": "k"})", "W1");
  auto& second = add(R"({"key": "k"})", "W2");
  auto& menu = add(R"({"key": "k"})");
  // Nothing is registered until the first frame has run the start-up.
  EXPECT_FALSE(Registrator::KeyExists("k"));
  loop.frame();
  EXPECT_EQ(Registrator::Get("k"), &menu);
  Registrator::ActiveGlobalIdentity = "W2";
  EXPECT_EQ(Registrator::Get("k"), &second);
  // A world given by the caller outranks the active one, which is still W2.
  EXPECT_EQ(Registrator::Get("k", "W1"), &first);
  EXPECT_EQ(warnings, 0);
  EXPECT_EQ(Registrator::Get("other"), nullptr);
  EXPECT_EQ(warnings, 1);
  EXPECT_FALSE(Registrator::KeyExists(""));
}

TEST_F(Registry, ADuplicateNeverTakesTheFirstOnesKeyAway) {
  auto& first = add(R"({"key": "k"})");
  loop.frame();
  auto& duplicate = add(R"({"key": "k"})");
  loop.frame();
  // The duplicate never owned "k", so moving it to another key must leave the first one's entry
  // alone. The same holds below when it asks for "k" again and is destroyed.
  duplicate.SetKey("other").forget();
  EXPECT_EQ(Registrator::Get("k"), &first);
  duplicate.SetKey("k").forget();
  duplicate.object().destroy();
  loop.frame();
  EXPECT_EQ(Registrator::Get("k"), &first);
  first.object().destroy();
  EXPECT_FALSE(Registrator::KeyExists("k")) << "already before the frame's end";
  auto& next = add(R"({"key": "k"})");
  loop.frame();
  EXPECT_EQ(Registrator::Get("k"), &next);
}

TEST_F(Registry, RecycledRowsAreFoundByWhatTheyShow) {
  constexpr auto fields = R"({"key": "food_{id}", "dynamicIdentity": true})";
  auto& show = scene.add("row").add<Row>();
  // Both registrators share one provider and so have the same key; the lookup gives the first that
  // isn't hidden.
  auto& row = add(fields, "W1", &show.object());
  auto& other = add(fields, "W1", &show.object());
  Registrator::ActiveGlobalIdentity = "W1";
  row.SetKey("early_{id}").forget();
  loop.frame();
  EXPECT_EQ(Registrator::Get("food_5"), &row) << "the start-up sets the authored key again";
  // No SetKey() is needed: the key is worked out at lookup, so food_5 turns into food_7 by itself.
  show.food = "7";
  EXPECT_EQ(Registrator::Get("food_5"), nullptr);
  EXPECT_EQ(Registrator::Get("food_7"), &row);
  row.SetDynamicRegistratorHidden(true);
  EXPECT_EQ(Registrator::Get("food_7"), &other);
  other.object().destroy();
  // The row still shows 7 but is hidden, and the other one is gone.
  EXPECT_EQ(Registrator::Get("food_7"), nullptr);
}

TEST_F(Registry, KeyChangesTakeTurns) {
  auto& slow = scene.add("slow").add<Slow>();
  auto& changing = add(R"({"key": "authored_{id}"})", "", &slow.object());
  auto first = changing.SetKey("a_{id}"), second = changing.SetKey("b_{id}"), third = changing.SetKey("c_{id}");
  // The third change takes the place of the second, which was still waiting behind the first, and
  // so the second ends at once.
  EXPECT_TRUE(second.isDone());
  loop.frame();
  EXPECT_FALSE(first.isDone() || third.isDone());
  slow.answer.set("1");
  loop.frame();
  EXPECT_TRUE(first.isDone() && third.isDone());
  // The provider is asked only twice, despite three changes and an authored key.
  EXPECT_EQ(slow.asked, 2);
  EXPECT_EQ(Registrator::Get("c_1"), &changing);
  EXPECT_FALSE(Registrator::KeyExists("a_1") || Registrator::KeyExists("b_1") || Registrator::KeyExists("authored_1"));
}

TEST_F(Registry, AFailedChangeKeepsTheOldKeyAndLetsLaterOnesRun) {
  auto& plain = add(R"({"key": "old"})");
  loop.frame();
  plain.SetProvider(&plain.object());  // which answers no such question
  // The change ends at once, without a key, as the provider can't fill in {id}. The old key must
  // stay registered until a new one is known.
  EXPECT_TRUE(plain.SetKey("new_{id}").isDone());
  EXPECT_EQ(Registrator::Get("old"), &plain);
  plain.SetProvider(nullptr);
  // This key has no {id} and needs no provider, so it takes effect immediately and frees "old".
  plain.SetKey("later").forget();
  EXPECT_EQ(Registrator::Get("later"), &plain);
  EXPECT_FALSE(Registrator::KeyExists("old"));
}

}  // namespace
