/*
 * Checks the keys that name an unlockable thing and its kind, and the holder that puts its model
 * into the world. The holder is given an accessor and a place; it loads the prefab at once if the
 * thing is unlocked already, otherwise when the accessor's event fires. Prefab and bundle list are
 * small files in a temporary folder, and the model is a component that writes down what it is
 * told.
 */
#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "game/world_core/unlockable_holder.hpp"
#include "kernel/clock.hpp"
#include "support/loose_assets.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

TEST(UnlockKeys, NameAnItemAndItsKind) {
  std::string identifier;
  EXPECT_EQ(UnlockableEventKeyGenerator::Generate(UnlockType::Product, "bun"), "bun@1");
  EXPECT_EQ(UnlockableEventKeyGenerator::DecipherEventKey("bun@1", identifier), UnlockType::Product);
  EXPECT_EQ(identifier, "bun");
  // A key needs exactly one separator followed by a number. These lack it, have it twice, have a
  // word for the number, or are empty. The check merely says no, while deciphering throws.
  for (auto* wrong : {"bun", "bun@1@2", "bun@one", ""}) {
    EXPECT_FALSE(UnlockableEventKeyGenerator::IsValidUnlockableEventKey(wrong)) << wrong;
    EXPECT_THROW(UnlockableEventKeyGenerator::DecipherEventKey(wrong, identifier), std::invalid_argument) << wrong;
  }
}

// Both calls append to one text, so "bakery is new" proves that the identifier came before the
// news of the unlocking.
struct Oven final : Component, IUnlockable {
  Task<> SetId(std::string id) override {
    told += id;
    co_return;
  }
  void OnUnlocked() override { told += " is new"; }
  std::string told;
  DESCRIBED(Oven);
};

// The tests fire the event themselves and leave isUnlocked as it is, so the holder has to act on
// the callback and not on the flag.
struct OvenAccessor final : IUnlockableAccessor {
  const std::string& Identifier() const override { return identifier; }
  const std::string& PrefabAddress() const override { return address; }
  bool IsUnlocked() const override { return isUnlocked; }
  Subscription RegisterToUnlock(std::function<void()> callback) override { return unlocked.add(std::move(callback)); }
  std::string identifier = "bakery", address = "oven";
  bool isUnlocked = false;
  Event<> unlocked;
};

TEST(UnlockableHolder, PutsTheModelIntoTheWorldWhenItsTimeHasCome) {
  TemporaryFolder folder;
  folder.write("bundles.json", R"({"groups": {"World": {"models": {"prefabs/": ""}}}})");
  folder.write("prefabs/oven.json", R"({"components": {"Oven": {}}})");
  Loop loop(std::make_unique<VirtualClock>());
  Content content({folder.path()});
  Prefabs prefabs(content);
  Stage stage(loop, &content);
  Container container;
  container.bindInstance(content);
  container.bindInstance(prefabs);
  container.bindInstance(stage);
  installLooseAssets(container);
  Object& place = stage.open("World").add("Place");

  OvenAccessor old, fresh;
  old.isUnlocked = true;
  auto there = container.make<UnlockableHolder>(), later = container.make<UnlockableHolder>();
  there->SetData(old, place);
  later->SetData(fresh, place);
  // Loading needs the loop, so right after SetData() the model is still awaited. The locked holder
  // adds nothing yet, which leaves one oven at the place.
  EXPECT_TRUE(there->WaitForInstantiation());
  loop.run(0.1);
  EXPECT_FALSE(there->WaitForInstantiation());
  ASSERT_EQ(place.getAllBelow<Oven>().size(), 1u);
  EXPECT_EQ(place.getBelow<Oven>()->told, "bakery");

  fresh.unlocked();
  loop.run(0.1);
  ASSERT_EQ(place.getAllBelow<Oven>().size(), 2u);
  // The model that was there from the start was told its name alone; the one unlocked during play
  // also hears that it is new.
  EXPECT_EQ(place.getAllBelow<Oven>()[1]->told, "bakery is new");
}

}  // namespace

FIELDS(Oven)
